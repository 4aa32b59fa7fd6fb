/*
 * Keeps a sorted list of touching pairs and tells the objects on both sides when a contact begins,
 * lasts or ends. Each step gathers the pairs of now, merges them with the list of the step before,
 * tells the ends and then the rest. Trigger pairs are searched for here, while solid ones come
 * from the simulation and are told only their beginning. Forget may end entries between steps or
 * from within a hook, so an ended entry is just marked and stays until the next merge.
 */
#include "engine/physics/Contacts.h"

#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"

namespace engine {

namespace {

// None when the collider's own object carries the body.
Object* BodyObjectOf(const Collider& collider) {
    const BodyParts* const body = PhysicsWorld::HullOf(collider)->body;
    Object* const object = body ? &body->owner.GetObject() : nullptr;
    return object == &collider.GetObject() ? nullptr : object;
}

}

// Lower number first, so a pair has one key whichever side found it: hulls 7 and 3 give {3, 7}
// both times.
Contacts::Entry Contacts::Make(const Hull& a, const Hull& b, bool isTrigger) {
    const Hull& first = a.number < b.number ? a : b;
    const Hull& second = a.number < b.number ? b : a;
    return {{first.number, second.number, isTrigger}, &first.collider, &second.collider, {}};
}

const Contacts::Entry* Contacts::Find(const Key& key) const {
    const auto found = std::ranges::lower_bound(m_entries, key, {}, &Entry::key);
    return found != m_entries.end() && found->key == key && !found->isOver ? &*found : nullptr;
}

// What stood still on both sides is as it was, which spares most of the measuring in a scene full of scenery.
bool Contacts::IsInside(const Hull& trigger, const Hull& other) const {
    // A change since the last step carries the number of this one and so fails the comparison.
    // After MeasureAll at step 4 the mark is 5, and step 5 measures everything.
    if (trigger.changedAt < m_step && other.changedAt < m_step && m_measuresAllAt < m_step)
        return Find(Make(trigger, other, true).key) != nullptr;
    return DoTouch(trigger.shape.At(), other.shape.At());
}

std::vector<Contacts::Entry> Contacts::FindAll(const PhysicsWorld& world, const std::vector<Pair>& touches) const {
    std::vector<Entry> found;
    for (const auto& [number, trigger] : world.Triggers()) {
        if (!trigger->leaf)
            continue;
        const Figure& figure = trigger->shape.At();
        world.EachNear(figure.low, figure.high, [&, trigger = trigger](Hull& other) {
            // Of two triggers the first one finds both.
            const bool isMine = !other.isTrigger || trigger->number < other.number;
            if (isMine && world.DoMeet(*trigger, other) && IsInside(*trigger, other))
                found.push_back(Make(*trigger, other, true));
        });
    }
    for (const auto& [a, b] : touches)
        found.push_back(Make(*a, *b, false));
    // Compare needs this order, and a pair that was reported twice must become one entry.
    std::ranges::sort(found, {}, &Entry::key);
    const auto doubles = std::ranges::unique(found, {}, &Entry::key);
    found.erase(doubles.begin(), doubles.end());
    return found;
}

// Merges two sorted lists. With 1, 3, 5 known and 3, 4 found, 1 and 5 become missing, 3 keeps its
// record of who was told, and 4 is new.
void Contacts::Compare(std::vector<Entry> found) {
    std::erase_if(m_entries, [](const Entry& entry) { return entry.isOver; });
    std::vector<Entry> all;
    all.reserve(m_entries.size() + found.size());
    auto known = m_entries.begin();
    const auto takeMissing = [&](const Key* before) {
        for (; known != m_entries.end() && (!before || known->key < *before); ++known) {
            all.push_back(std::move(*known));
            all.back().isMissing = true;
        }
    };
    for (Entry& entry : found) {
        takeMissing(&entry.key);
        const bool isKnown = known != m_entries.end() && known->key == entry.key;
        all.push_back(std::move(isKnown ? *known++ : entry));
    }
    takeMissing(nullptr);
    m_entries = std::move(all);
}

void Contacts::Tell(const Entry& entry, std::size_t receiver, Object* object, Contact contact) {
    // Receivers 0 and 1 stand on the side of `a` and hear of `b`; 2 and 3 hear of `a`.
    if (object && object->IsActiveInScene())
        ObjectWorld::TellContact(*object, contact, receiver < 2 ? *entry.b : *entry.a);
}

void Contacts::TellPresent(Entry& entry) {
    const std::array<Object*, 4> receivers{&entry.a->GetObject(), BodyObjectOf(*entry.a), &entry.b->GetObject(),
                                           BodyObjectOf(*entry.b)};
    // Whoever hears of it may end it.
    for (std::size_t i = 0; i < receivers.size() && !entry.isOver; ++i) {
        const Ref<Object> told = entry.told[i];
        const bool isNew = told.Get() != receivers[i];
        // Noted before the telling, so that a hook that ends the contact makes this receiver hear
        // Left as well.
        if (isNew)
            entry.told[i] = receivers[i];
        if (!entry.key.isTrigger) {
            if (isNew)
                Tell(entry, i, receivers[i], Contact::Touched);
            continue;
        }
        // The collider went to another body.
        if (isNew)
            Tell(entry, i, told.Get(), Contact::Left);
        if (!entry.isOver)
            Tell(entry, i, receivers[i], isNew ? Contact::Entered : Contact::Stayed);
    }
}

void Contacts::TellOver(Entry& entry) {
    // Marked first, so a hook that comes back here through Forget tells nobody twice. Solid
    // contacts end silently.
    if (std::exchange(entry.isOver, true) || !entry.key.isTrigger)
        return;
    const auto told = std::exchange(entry.told, {});
    for (std::size_t i = 0; i < told.size(); ++i)
        Tell(entry, i, told[i].Get(), Contact::Left);
}

void Contacts::Step(const PhysicsWorld& world, const std::vector<Pair>& touches) {
    ++m_step;
    // FindAll looks up the old entries through IsInside, so it has to finish before Compare
    // replaces them.
    Compare(FindAll(world, touches));
    for (Entry& entry : m_entries) {
        if (entry.isMissing)
            TellOver(entry);
    }
    // Ends were told first: whoever goes from one trigger into another hears Left before Entered.
    for (Entry& entry : m_entries) {
        if (!entry.isOver)
            TellPresent(entry);
    }
}

void Contacts::Forget(const Collider& collider) {
    for (Entry& entry : m_entries) {
        if (entry.a == &collider || entry.b == &collider)
            TellOver(entry);
    }
}

}

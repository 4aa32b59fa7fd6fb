/*
 * Drives components through the phases of a frame and ends what was destroyed. Working lists live
 * in one State, whose PhaseStep members tie the functions here to the phases. A component waits in
 * the start queue until its Started hook has run, and only then do the step walks call it. Since
 * hooks may add or remove components at any point, the lists are walked by index and leavers are
 * blanked, not erased. Destroyed things are first doomed, then buried, and their memory goes at
 * the end of the frame.
 */
#include "engine/object/ObjectWorld.h"

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"

namespace engine {

namespace {

// Indexed by the number of a StepKind, so the entries must follow the order of its values.
constexpr struct {
    void (Component::*hook)();
    std::string_view name;
} StepHooks[StepKindCount] = {{&Component::EachFrame, "EachFrame"},
                              {&Component::LateInFrame, "LateInFrame"},
                              {&Component::FixedStep, "FixedStep"}};

// Places of components that left stay empty until the walk is over.
struct StepList {
    std::vector<Component*> components;
    std::size_t emptyPlaces = 0;
};

// Most hooks are short, and their components seldom in the cache. Fetching them some hooks ahead saves a third of the
// time.
void FetchAhead(const std::vector<Component*>& components, std::size_t current) {
    constexpr std::size_t Distance = 16, CacheLine = 64;
    // Near the end of the list, or at an empty place, nothing is fetched. With 20 components,
    // index 3 fetches number 19 and index 4 nothing.
    const Component* const later = current + Distance < components.size() ? components[current + Distance] : nullptr;
    if (!later)
        return;
    const auto* const memory = reinterpret_cast<const char*>(later);
    __builtin_prefetch(memory);
    __builtin_prefetch(memory + CacheLine);
}

}

struct ObjectWorld::State {
    // Keyed by the order of the component type; the map is sorted, so lower orders run first.
    std::map<int, StepList> steps[StepKindCount];
    std::vector<Component*> toStart;
    std::vector<Transform*> roots;
    std::vector<Ref<Mortal>> doomed;
    // Their memory stays until the end of the frame, since a thing may end itself from its own hook.
    std::vector<std::unique_ptr<Mortal>> buried;

    ~State() {
        // Quitting is told while everything still stands. Only then is new work barred and the
        // roots destroyed; the loop relies on DestroyNow taking the root out of the list.
        TellQuit();
        s_isEnding = true;
        while (!roots.empty())
            roots.back()->GetObject().DestroyNow();
        s_isEnding = false;
    }

    // Declared after the lists, so these are destroyed before the lists they work on.
    PhaseStep started{Phase::Started, RunStarts};
    PhaseStep fixedStep{Phase::FixedStep, [] { RunSteps(StepKind::Fixed); }};
    PhaseStep eachFrame{Phase::EachFrame, [] { RunSteps(StepKind::EachFrame); }};
    PhaseStep startedLate{Phase::StartedLate, RunStarts};
    PhaseStep late{Phase::Late, [] { RunSteps(StepKind::Late); }};
    PhaseStep destruction{Phase::Destruction, EndFrame};
};

ObjectWorld::State& ObjectWorld::Now() {
    return Service<State>::Get();
}

std::vector<Transform*>& ObjectWorld::Roots() {
    return Now().roots;
}

void ObjectWorld::AddSteps(Component& component) {
    for (int kind = 0; kind < StepKindCount; ++kind) {
        if (!component.m_type->hasStep[kind])
            continue;
        auto& components = Now().steps[kind][component.m_type->order].components;
        // The slot remembers the place in the list, so that leaving needs no search.
        component.m_slots[kind] = static_cast<int>(components.size());
        components.push_back(&component);
    }
}

// Blanks the place instead of erasing it, since a walk may be under way and the slots of the
// others must stay valid. A second call finds NoSlot and does nothing.
void ObjectWorld::RemoveSteps(Component& component) {
    for (int kind = 0; kind < StepKindCount; ++kind) {
        const int slot = std::exchange(component.m_slots[kind], Component::NoSlot);
        if (slot == Component::NoSlot)
            continue;
        StepList& list = Now().steps[kind][component.m_type->order];
        list.components[static_cast<std::size_t>(slot)] = nullptr;
        ++list.emptyPlaces;
    }
}

void ObjectWorld::RunSteps(StepKind kind) {
    const auto [hook, name] = StepHooks[static_cast<int>(kind)];
    for (auto& [order, list] : Now().steps[static_cast<int>(kind)]) {
        // What appears during the walk has not started yet and waits for the next one.
        const std::size_t count = list.components.size();
        for (std::size_t i = 0; i < count; ++i) {
            FetchAhead(list.components, i);
            // Read anew from the list each time, because a hook that adds a component may make the
            // vector move its memory.
            Component* const component = list.components[i];
            if (component && component->m_isStarted)
                component->RunHook(hook, name);
        }
        if (std::exchange(list.emptyPlaces, 0) == 0)
            continue;
        // Closing the gaps shifts components, so their slots are written anew: from {A, empty, C}
        // comes {A, C}, and the slot of C changes from 2 to 1.
        std::erase(list.components, nullptr);
        for (std::size_t i = 0; i < list.components.size(); ++i)
            list.components[i]->m_slots[static_cast<int>(kind)] = static_cast<int>(i);
    }
}

void ObjectWorld::QueueStart(Component& component) {
    if (component.m_startSlot != Component::NoSlot)
        return;
    component.m_startSlot = static_cast<int>(Now().toStart.size());
    Now().toStart.push_back(&component);
}

void ObjectWorld::ForgetStart(Component& component) {
    const int slot = std::exchange(component.m_startSlot, Component::NoSlot);
    if (slot != Component::NoSlot)
        Now().toStart[static_cast<std::size_t>(slot)] = nullptr;
}

// Called from the start queue and ahead of a contact, whichever comes first. The flag is set
// before the hook runs, so a call from within the hook does not start it twice.
void ObjectWorld::Start(Component& component) {
    if (!component.m_isWorking || component.m_isStarted)
        return;
    component.m_isStarted = true;
    component.RunHook(&Component::Started, "Started");
}

void ObjectWorld::RunStarts() {
    auto& waiting = Now().toStart;
    // What a hook adds is started in the same walk.
    for (std::size_t i = 0; i < waiting.size(); ++i) {
        Component* const component = waiting[i];
        if (!component)
            continue;
        // Frees the slot first, so that the component can be queued again from its own hook.
        ForgetStart(*component);
        Start(*component);
    }
    // Every place is empty by now, so no component keeps a slot into the cleared list.
    waiting.clear();
}

void ObjectWorld::Doom(Ref<Mortal> thing) {
    Now().doomed.push_back(std::move(thing));
}

void ObjectWorld::Bury(std::unique_ptr<Mortal> dead) {
    Now().buried.push_back(std::move(dead));
}

void ObjectWorld::EndFrame() {
    State& now = Now();
    // A hook that runs here may doom more.
    for (std::size_t i = 0; i < now.doomed.size(); ++i) {
        // Reads null when the thing ended earlier in the frame, for instance together with its
        // parent. Both casts then give null and it is skipped.
        Mortal* const thing = now.doomed[i].Get();
        if (auto* const object = dynamic_cast<Object*>(thing))
            object->DestroyNow();
        else if (auto* const component = dynamic_cast<Component*>(thing))
            component->DestroyNow();
    }
    now.doomed.clear();
    // Destructors may bury more. The list is swapped out before it is cleared, so newcomers land
    // in a fresh one and the loop takes them next.
    while (!now.buried.empty())
        std::exchange(now.buried, {}).clear();
}

void ObjectWorld::ClearScene() {
    // Enough for those that make others, and an end for those that always make themselves anew.
    constexpr int MostRounds = 8;
    bool isClear = false;
    for (int round = 0; round < MostRounds && !isClear; ++round) {
        isClear = true;
        // Walks a list of Refs, so a root that fell with an earlier one reads absent. If a hook
        // makes one new root, round 1 destroys the old, round 2 the new, and round 3 finds nothing
        // and ends the loop.
        for (const Ref<Object>& root : Object::Roots()) {
            if (!root || root->IsPersistent())
                continue;
            root->DestroyNow();
            isClear = false;
        }
    }
}

void ObjectWorld::TellAll(const std::function<void(Component&)>& tell) {
    for (const Ref<Component>& component : Object::FindComponents<Component>()) {
        // Who heard of it before may have ended this one.
        if (component)
            Guarded(component->Describe(), [&] { tell(*component); });
    }
}

void ObjectWorld::TellFocus(bool hasFocus) {
    TellAll([=](Component& component) { component.FocusChanged(hasFocus); });
}

void ObjectWorld::TellPause(bool isPaused) {
    TellAll([=](Component& component) { component.PauseChanged(isPaused); });
}

void ObjectWorld::TellQuit() {
    TellAll([](Component& component) { component.Quitting(); });
}

void ObjectWorld::TellContact(Object& receiver, Contact contact, Collider& other) {
    // Indexed by Contact, so both must keep the same order: Contact::Left is 2 and picks
    // TriggerLeft.
    static constexpr void (Component::*hooks[])(Collider&) = {&Component::TriggerEntered, &Component::TriggerStayed,
                                                              &Component::TriggerLeft, &Component::BodyTouched};
    receiver.Visit([&](Component& component) {
        if (!component.m_type->hearsContacts)
            return true;
        // A contact can come before the start queue has run. The queue later sees that the
        // component is started and passes it over.
        Start(component);
        try {
            // Asked after Start, as the Started hook may have switched the component off. Errors
            // are caught per component, so the others still hear of the contact.
            if (component.m_isWorking)
                (component.*hooks[static_cast<int>(contact)])(other);
        } catch (...) {
            LogError("{0}, contact: {1}", component.Describe(), CurrentErrorText());
        }
        return true;
    });
}

}

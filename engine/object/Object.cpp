/*
 * Runs the life of scene objects: making them with their components, waking and putting them to
 * sleep, searching them and ending them. The tree is held by the transforms, and each object's
 * transform is the first of its components. An object works in the scene only if its own flag and
 * those of its parents allow it, and SetActiveInScene carries a change down the tree. Ending goes
 * in order: sleep, Kill, then Bury, which unlinks the object and gives it to ObjectWorld. Hooks
 * may change the tree at nearly any step, so many steps test the flags again.
 */
#include "engine/object/Object.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/object/ObjectWorld.h"

namespace engine {

namespace {

// A snapshot that owns nothing: callers can walk it while the component list itself grows or has
// entries replaced.
std::vector<Component*> PointersOf(const std::vector<std::unique_ptr<Component>>& components) {
    std::vector<Component*> pointers(components.size());
    std::ranges::transform(components, pointers.begin(), [](const auto& owned) { return owned.get(); });
    return pointers;
}

}

Object::Object(std::string name, const TypeInfo& transformType) : m_name(std::move(name)) {
    ++s_count;
    // The cast is unchecked, so `transformType` has to make a Transform or an extension of it. The
    // object is not linked into the tree until EnterScene.
    m_transform = static_cast<Transform*>(&Adopt(MakeComponent(transformType), transformType));
}

Object::~Object() {
    // An object that was killed still counts until its memory is released.
    --s_count;
}

std::unique_ptr<Component> Object::MakeComponent(const TypeInfo& type) {
    // Tested before anything is made, because the cast below is valid only for components.
    if (!type.make || !type.isComponent)
        throw std::runtime_error(type.fullName + " is no component that can be added");
    return std::unique_ptr<Component>(static_cast<Component*>(type.make().release()));
}

// Sets the owner and type but wakes nothing; that is left to the caller. The returned reference
// survives later additions, since the list holds pointers.
Component& Object::Adopt(std::unique_ptr<Component> component, const TypeInfo& type) {
    component->m_type = &type;
    component->m_object = this;
    // The transform remembers that some component wants to hear of moves, so SetLayer can skip the
    // walk in TellMoved when none does. During construction there is no transform yet.
    if (m_transform)
        m_transform->m_isFollowed |= type.hearsMoves;
    m_components.push_back(std::move(component));
    return *m_components.back();
}

Ref<Object> Object::Create(std::string name, Transform* parent) {
    return Create(std::move(name), TypeOf<Transform>(), parent);
}

Ref<Object> Object::Create(std::string name, const TypeInfo& transformType, Transform* parent) {
    // Has to come from `new`: Bury later wraps this same pointer in a unique_ptr.
    auto* const object = new Object(std::move(name), transformType);
    object->EnterScene(parent);
    return object;
}

void Object::EnterScene(Transform* parent) {
    m_isOutside = false;
    // Linked as the last sibling before activation, so that the hooks that wake already find the
    // object in its place.
    m_transform->Link(parent, parent ? parent->m_children.size() : ObjectWorld::Roots().size());
    SetActiveInScene(m_isActive && (!parent || parent->GetObject().m_isActiveInScene));
}

Ref<Component> Object::AddComponent(const TypeInfo& type) {
    if (m_isDead)
        throw std::runtime_error("cannot add " + type.shortName + " to the destroyed " + Describe());
    std::unique_ptr<Component> made = MakeComponent(type);
    if (dynamic_cast<Transform*>(made.get())) {
        ReplaceTransform(std::move(made), type);
        return m_transform;
    }
    Component& component = Adopt(std::move(made), type);
    // Taken before Wake, since a hook may destroy the component at once. On an object that is not
    // active, waking waits for SetActiveInScene.
    const Ref<Component> ref = component;
    if (m_isActiveInScene)
        component.Wake();
    return ref;
}

// An extension of Transform takes the place of the plain one: same parent, children and place.
void Object::ReplaceTransform(std::unique_ptr<Component> made, const TypeInfo& type) {
    Transform& old = *m_transform;
    auto& transform = static_cast<Transform&>(*made);
    transform.m_type = &type;
    transform.m_object = this;
    // What lies below has to hear of the next move, too.
    transform.m_isOutdated = old.m_isOutdated;
    transform.m_moveCount = old.m_moveCount;
    transform.m_isFollowed = old.m_isFollowed;
    // These are read before Unlink, which takes the old transform out of its place.
    const bool isLinked = IsLinked();
    const int index = old.SiblingIndex();
    Transform* const parent = old.m_parent;
    transform.m_children = std::exchange(old.m_children, {});
    for (Transform* const child : transform.m_children)
        child->m_parent = &transform;
    if (isLinked)
        old.Unlink();
    m_transform = &transform;
    // From here `made` owns the old transform, and `old` stays valid until Bury below. The front
    // slot is kept for the transform.
    std::swap(m_components.front(), made);
    if (isLinked)
        transform.Link(parent, static_cast<std::size_t>(index));
    transform.SetLocalPlace(old.m_position, old.m_rotation, old.m_scale);
    old.Kill();
    ObjectWorld::Bury(std::move(made));
    if (m_isActiveInScene)
        transform.Wake();
}

void Object::SetActive(bool isActive) {
    m_isActive = isActive;
    const Transform* const parent = m_transform->m_parent;
    // A root counts as having an active parent once it has entered the scene. Under an inactive
    // parent the flag is only remembered: the object wakes when the parent does.
    const bool isParentActive = parent ? parent->GetObject().m_isActiveInScene : !m_isOutside;
    SetActiveInScene(isActive && isParentActive && !m_isDead);
}

void Object::SetActiveInScene(bool isActive) {
    // Once the world is ending nothing wakes any more, while going to sleep still works.
    isActive &= !ObjectWorld::s_isEnding;
    if (std::exchange(m_isActiveInScene, isActive) == isActive)
        return;
    // The lists are copied: a hook may add, destroy and move what it likes, and may switch this very object back.
    for (Component* const component : PointersOf(m_components)) {
        if (component->m_isDead)
            continue;
        if (isActive) {
            component->Wake();
        } else {
            component->Sleep();
            component->StopTasks();
        }
        // A hook has switched the object back, and that nested call has already dealt with the
        // components and children. Going on would undo its work.
        if (m_isActiveInScene != isActive)
            return;
    }
    if (!isActive)
        StopTasks(*this);
    std::vector<Object*> children;
    for (const Transform* const child : m_transform->m_children)
        children.push_back(&child->GetObject());
    for (Object* const child : children) {
        // Children that are switched off themselves stay asleep. One that a hook has killed or
        // moved to another parent since the copy is left alone.
        if (child->m_isActive && !child->m_isDead && child->m_transform->m_parent == m_transform)
            child->SetActiveInScene(isActive);
        if (m_isActiveInScene != isActive)
            return;
    }
}

void Object::TellMoved() {
    for (const auto& component : m_components) {
        if (component->m_type->hearsMoves && component->m_isWorking)
            component->PlaceChanged();
    }
}

void Object::SetLayer(int layer) {
    // The number of an unknown name, mostly.
    if (layer < 0 || layer > 31)
        return LogWarning("{0} stays on its layer: there is none with the number {1}", Describe(), layer);
    // Components that follow moves are told of a new layer through the same PlaceChanged, but only
    // when the number really changes.
    const int before = std::exchange(m_layer, layer);
    if (m_layer != before && m_transform->m_isFollowed)
        TellMoved();
}

void Object::SetLayerOfTree(int layer) {
    SetLayer(layer);
    for (Transform* const child : m_transform->m_children)
        child->GetObject().SetLayerOfTree(layer);
}

// Climbs to the root and joins the names on the way back, as in "House/Hall/Door".
std::string Object::Path() const {
    const Transform* const parent = m_transform->m_parent;
    return parent ? parent->GetObject().Path() + "/" + m_name : m_name;
}

void Object::Persist() {
    // The mark is kept on the root and so holds for the whole tree. An object moved under another
    // root takes on that root's answer.
    m_transform->Root().GetObject().m_isPersistent = true;
}

bool Object::IsPersistent() const {
    return m_transform->Root().GetObject().m_isPersistent;
}

void Object::Destroy() {
    // Repeated calls doom the object only once. The actual end is left to ObjectWorld; DestroyNow
    // does it on the spot.
    if (!std::exchange(m_isDoomed, true))
        ObjectWorld::Doom(Ref<Mortal>(this));
}

void Object::DestroyNow() {
    if (m_isDead)
        return;
    // Sleep comes first, so its hooks run while the components and children are still there. One
    // of them may have killed the object already, hence the second test.
    SetActiveInScene(false);
    if (!m_isDead)
        Kill();
    Bury();
}

// Hooks that run on the way may end it, too: whoever comes first takes it out of the tree.
void Object::Bury() {
    if (std::exchange(m_isBuried, true))
        return;
    if (IsLinked())
        m_transform->Unlink();
    // Gives up ownership of `this`, so the object must not be touched afterwards.
    ObjectWorld::Bury(std::unique_ptr<Mortal>(this));
}

void Object::Kill() {
    // Set before any hook runs: a nested DestroyNow then returns at once, and SetActive can no
    // longer wake the object.
    m_isDead = m_isDoomed = true;
    for (Component* const component : PointersOf(m_components))
        component->Kill();
    // By index from the back: a "destroyed" hook may take children away.
    while (!m_transform->m_children.empty()) {
        Object& child = m_transform->m_children.back()->GetObject();
        if (!child.m_isDead)
            child.Kill();
        // Unlinks the child, which shortens the list and lets the loop end. A child that is
        // already dead skips Kill but still has to leave.
        child.Bury();
    }
    Die();
}

bool Object::Send(std::string_view operation, const Json& value) {
    bool isKnown = false;
    Visit([&](Component& component) {
        // Each component is called even after one has known the operation; the result tells
        // whether at least one did.
        isKnown |= component.Call(operation, value);
        return true;
    });
    return isKnown;
}

void Object::Visit(const Visitor& visitor) const {
    for (Component* const component : PointersOf(m_components)) {
        // Tested at each turn, so a component that an earlier visit doomed is skipped.
        if (!component->m_isDoomed && !visitor(*component))
            return;
    }
}

// Goes depth first, parents before children, and a false from the visitor stops the whole walk. It
// uses the live lists, unlike Visit, so the visitor must not add or remove components or children.
// Whether this object itself is active is for the caller to test.
bool Object::VisitTree(const Visitor& visitor, Search search) const {
    for (const auto& component : m_components) {
        if (!component->m_isDoomed && !visitor(*component))
            return false;
    }
    for (const Transform* const child : m_transform->m_children) {
        const Object& object = child->GetObject();
        const bool isEntered = !object.IsPassedOver() && (search == Search::WithInactive || object.m_isActive);
        if (isEntered && !object.VisitTree(visitor, search))
            return false;
    }
    return true;
}

void Object::VisitParents(const Visitor& visitor, Search search) const {
    for (const Transform* at = m_transform; at; at = at->m_parent) {
        const Object& object = at->GetObject();
        // An inactive object is skipped, but the climb goes on to its parents. The first one
        // looked at is the object itself.
        if (search == Search::ActiveOnly && !object.m_isActive)
            continue;
        for (const auto& component : object.m_components) {
            if (!component->m_isDoomed && !visitor(*component))
                return;
        }
    }
}

void Object::VisitScene(const Visitor& visitor) {
    for (const Transform* const root : ObjectWorld::Roots()) {
        const Object& object = root->GetObject();
        if (object.m_isActive && !object.IsPassedOver() && !object.VisitTree(visitor, Search::ActiveOnly))
            return;
    }
}

std::vector<Ref<Object>> Object::Roots() {
    // A copy, so the caller may create or destroy roots while going through it.
    std::vector<Ref<Object>> roots;
    for (const Transform* const root : ObjectWorld::Roots())
        roots.emplace_back(root->GetObject());
    return roots;
}

namespace {

template <class Test>
Object* FindInTree(const Transform& transform, const Test& isMeant) {
    Object& object = transform.GetObject();
    // Cuts off everything below as well, so a match under an inactive object is never found.
    if (!object.IsActiveInScene() || object.IsPassedOver())
        return nullptr;
    if (isMeant(object))
        return &object;
    for (int i = 0; i < transform.ChildCount(); ++i) {
        if (Object* const found = FindInTree(transform.Child(i), isMeant))
            return found;
    }
    return nullptr;
}

template <class Test>
Object* FindInScene(const std::vector<Transform*>& roots, const Test& isMeant) {
    for (const Transform* const root : roots) {
        if (Object* const found = FindInTree(*root, isMeant))
            return found;
    }
    return nullptr;
}

}

Ref<Object> Object::Find(std::string_view nameOrPath) {
    const auto slash = nameOrPath.find('/');
    const std::string_view name = nameOrPath.substr(0, slash);
    // Without a slash the name may be anywhere in the scene. "House/Door" instead needs a root
    // called "House" and looks for "Door" from there.
    if (slash == std::string_view::npos)
        return FindInScene(ObjectWorld::Roots(), [&](const Object& object) { return object.m_name == name; });
    for (const Transform* const root : ObjectWorld::Roots()) {
        const Object& object = root->GetObject();
        if (object.m_name != name || !object.m_isActive || object.IsPassedOver())
            continue;
        const Ref<Transform> found = root->Find(nameOrPath.substr(slash + 1));
        // Roots may share a name, so a miss or an inactive find moves on to the next one.
        if (found && found->GetObject().m_isActiveInScene)
            return found->GetObject();
    }
    return {};
}

Ref<Object> Object::FindWithTag(std::string_view tag) {
    return FindInScene(ObjectWorld::Roots(), [&](const Object& object) { return object.m_tag == tag; });
}

}

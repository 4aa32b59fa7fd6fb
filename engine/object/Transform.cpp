/*
 * Keeps the place of an object relative to its parent and the links of the scene tree. The world
 * matrix is computed lazily: a change marks the transform and all below it as outdated, and the
 * next reading refreshes it from the parent down. World values are derived through the parents,
 * and world setters convert to local ones first. Objects without a parent are kept in the root
 * list of ObjectWorld, unless they stand outside the scene.
 */
#include "engine/object/Transform.h"

#include <cmath>

#include "engine/base/Log.h"
#include "engine/object/ObjectWorld.h"

namespace engine {

// Stops at what is already outdated, because then everything below is outdated too: refreshing a
// child refreshes its parents first. The move count and TellMoved therefore mark the first change
// since the last refresh, not every change.
void Transform::MarkMoved() const {
    if (std::exchange(m_isOutdated, true))
        return;
    ++m_moveCount;
    if (m_isFollowed)
        GetObject().TellMoved();
    for (const Transform* const child : m_children)
        child->MarkMoved();
}

void Transform::Refresh() const {
    m_localToWorld = Compose(m_position, m_rotation, m_scale);
    if (m_parent)
        m_localToWorld = m_parent->LocalToWorld() * m_localToWorld;
    m_isOutdated = false;
}

const Matrix4& Transform::LocalToWorld() const {
    if (m_isOutdated)
        Refresh();
    return m_localToWorld;
}

// Level by level: the matrix to the world has no inverse where something was scaled to 0.
Matrix4 Transform::WorldToLocal() const {
    Vector3 shrink;
    for (int axis = 0; axis < 3; ++axis)
        shrink[axis] = std::isnormal(m_scale[axis]) ? 1 / m_scale[axis] : 0.0f;
    const Quaternion back = Inverse(m_rotation);
    // Undoes the position, then the rotation; the loop below undoes the scale. With position 10
    // and scale 2 on x and no rotation, 14 becomes (14 - 10) * 0.5 = 2.
    Matrix4 matrix = Compose(back * -m_position, back, Vector3(1));
    for (int column = 0; column < 4; ++column)
        matrix[column] *= Vector4(shrink, 1);
    return m_parent ? matrix * m_parent->WorldToLocal() : matrix;
}

// Moves without calling LocalPlaceSet, which SetLocalPosition adds.
void Transform::PutLocalPosition(Vector3 position) {
    m_position = position;
    MarkMoved();
}

void Transform::SetLocalPosition(Vector3 position) {
    PutLocalPosition(position);
    LocalPlaceSet();
}

void Transform::SetLocalRotation(Quaternion rotation) {
    m_rotation = engine::Normalized(rotation);
    MarkMoved();
}

void Transform::SetLocalScale(Vector3 scale) {
    m_scale = scale;
    MarkMoved();
}

void Transform::SetLocalPlace(Vector3 position, Quaternion rotation, Vector3 scale) {
    m_rotation = engine::Normalized(rotation);
    m_scale = scale;
    // Comes last, so that its mark and its LocalPlaceSet cover the rotation and scale as well.
    SetLocalPosition(position);
}

Quaternion Transform::Rotation() const {
    Quaternion rotation = m_rotation;
    for (const Transform* at = m_parent; at; at = at->m_parent)
        rotation = at->m_rotation * rotation;
    return rotation;
}

// Lengths of the matrix columns, so never negative: mirroring is lost here.
Vector3 Transform::WorldScale() const {
    const Matrix4& matrix = LocalToWorld();
    return {Length(Vector3(matrix[0])), Length(Vector3(matrix[1])), Length(Vector3(matrix[2]))};
}

void Transform::SetPosition(Vector3 position) {
    SetLocalPosition(m_parent ? m_parent->ToLocal(position) : position);
}

void Transform::SetRotation(Quaternion rotation) {
    SetLocalRotation(m_parent ? Inverse(m_parent->Rotation()) * rotation : rotation);
}

void Transform::LookAt(Vector3 point, Vector3 up) {
    const Vector3 direction = point - Position();
    // A point at the own position gives no direction, and the rotation stays as it is.
    if (engine::Normalized(direction) != Vector3(0))
        SetRotation(LookRotation(direction, up));
}

void Transform::Turn(Vector3 axis, float degrees) {
    // Multiplied from the right, so the axis is meant in the object's own frame; TurnAround
    // multiplies from the left and takes a world axis.
    SetLocalRotation(m_rotation * AngleAxis(degrees, axis));
}

void Transform::TurnAround(Vector3 point, Vector3 axis, float degrees) {
    const Quaternion turn = AngleAxis(degrees, axis);
    const Quaternion rotation = turn * Rotation();
    // Turns the offset from the point: (1, 0, 0) turned by 180 degrees about y around the origin
    // lands at (-1, 0, 0).
    SetPosition(point + turn * (Position() - point));
    SetRotation(rotation);
}

Transform& Transform::Root() {
    Transform* at = this;
    while (at->m_parent)
        at = at->m_parent;
    return *at;
}

bool Transform::IsBelow(const Transform& ancestor) const {
    for (const Transform* at = m_parent; at; at = at->m_parent) {
        if (at == &ancestor)
            return true;
    }
    return false;
}

void Transform::Unlink() {
    auto& siblings = m_parent ? m_parent->m_children : ObjectWorld::Roots();
    // From the back: what came last mostly goes first.
    const auto mine = std::find(siblings.rbegin(), siblings.rend(), this);
    // A reverse iterator's base lies one place further on, so the step by one is needed. In {A, B,
    // C} the base for B is C, and after the step it is B.
    if (mine != siblings.rend())
        siblings.erase(std::next(mine).base());
    if (Transform* const parent = std::exchange(m_parent, nullptr))
        parent->ChildrenChanged();
}

void Transform::Link(Transform* parent, std::size_t index) {
    m_parent = parent;
    auto& siblings = parent ? parent->m_children : ObjectWorld::Roots();
    siblings.insert(siblings.begin() + static_cast<std::ptrdiff_t>(std::min(index, siblings.size())), this);
    MarkMoved();
    ParentSet();
    if (parent)
        parent->ChildrenChanged();
}

void Transform::SetParent(Transform* parent, Keep keep) {
    Object& object = GetObject();
    // An object outside the scene has no parent either, yet must still be linked when it is set to
    // the root.
    if (parent == m_parent && !object.m_isOutside)
        return;
    // Refuses what would close a ring in the tree, and anything that is already dead.
    if (parent == this || (parent && parent->IsBelow(*this)) || object.m_isDead ||
        (parent && parent->GetObject().m_isDead)) {
        LogError("{0} cannot become a child of {1}", object.Describe(),
                 parent ? parent->GetObject().Describe() : "the scene");
        return;
    }
    // World values and persistence depend on the old parents, so they are taken before the link is
    // cut.
    const Vector3 position = Position();
    const Quaternion rotation = Rotation();
    const Vector3 scale = WorldScale();
    const bool isPersistent = object.IsPersistent();
    if (object.IsLinked())
        Unlink();
    // Below a parent the tree's root decides. A child taken out of a persistent tree to the root
    // carries the flag itself from now on.
    object.m_isPersistent = isPersistent && !parent;
    object.m_isOutside = parent && parent->GetObject().m_isOutside;
    Link(parent, parent ? parent->m_children.size() : ObjectWorld::Roots().size());
    if (keep == Keep::WorldPlace) {
        const Vector3 outer = parent ? parent->WorldScale() : Vector3(1);
        // World scale 6 under a parent of scale 2 gives 3. A parent scale near 0 is not divided
        // by, and the sign comes from the old local scale, since WorldScale has none.
        for (int axis = 0; axis < 3; ++axis)
            m_scale[axis] = std::copysign(outer[axis] > 1e-9f ? scale[axis] / outer[axis] : scale[axis], m_scale[axis]);
        SetRotation(rotation);
        SetPosition(position);
    }
    // The own flag stays the same, but the parents have changed, and being active in the scene
    // depends on them.
    object.SetActive(object.m_isActive);
}

std::vector<Ref<Transform>> Transform::Children() const {
    return {m_children.begin(), m_children.end()};
}

int Transform::SiblingIndex() const {
    const auto& siblings = m_parent ? m_parent->m_children : ObjectWorld::Roots();
    return static_cast<int>(std::ranges::find(siblings, this) - siblings.begin());
}

void Transform::SetSiblingIndex(int index) {
    auto& siblings = m_parent ? m_parent->m_children : ObjectWorld::Roots();
    const auto mine = std::ranges::find(siblings, this);
    if (mine == siblings.end())
        return;
    siblings.erase(mine);
    const int last = static_cast<int>(siblings.size());
    // The index counts after the removal, and a negative one means last. In {A, B, C}, moving A to
    // 1 gives {B, A, C}, to -1 gives {B, C, A}.
    siblings.insert(siblings.begin() + (index < 0 ? last : std::min(index, last)), this);
    if (m_parent)
        m_parent->ChildrenChanged();
}

void Transform::DetachChildren() {
    // Walks a copy, since SetParent changes the list of children. The check passes over those that
    // a hook has ended or moved meanwhile.
    for (const Ref<Transform>& child : Children()) {
        if (child && child->m_parent == this)
            child->SetParent(nullptr);
    }
}

Ref<Transform> Transform::Find(std::string_view path) const {
    const auto slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    for (Transform* const child : m_children) {
        const Object& object = child->GetObject();
        if (object.IsPassedOver() || object.Name() != name)
            continue;
        if (slash == std::string_view::npos)
            return child;
        // When a child of the right name lacks the rest of the path, the search goes on with its
        // next namesake.
        if (const Ref<Transform> found = child->Find(path.substr(slash + 1)))
            return found;
    }
    return {};
}

}

#pragma once

#include "engine/object/Component.h"

namespace engine {

// What happens to the place when the parent changes.
enum class Keep { WorldPlace, LocalPlace };

// Where an object stands, and the tree itself. Every object has exactly one.
class Transform : public Component {
public:
    Vector3 LocalPosition() const { return m_position; }
    Quaternion LocalRotation() const { return m_rotation; }
    Vector3 LocalEulerAngles() const { return engine::EulerAngles(m_rotation); }
    Vector3 LocalScale() const { return m_scale; }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalEulerAngles(Vector3 degrees) { SetLocalRotation(Euler(degrees)); }
    void SetLocalScale(Vector3 scale);
    void SetLocalPlace(Vector3 position, Quaternion rotation, Vector3 scale = Vector3(1));

    Vector3 Position() const { return Vector3(LocalToWorld()[3]); }
    Quaternion Rotation() const;
    Vector3 EulerAngles() const { return engine::EulerAngles(Rotation()); }
    // The length of the axes in the world; exact while no parent both turns and stretches.
    Vector3 WorldScale() const;
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    void SetEulerAngles(Vector3 degrees) { SetRotation(Euler(degrees)); }

    Vector3 Forward() const { return Rotation() * engine::Forward; }
    Vector3 Up() const { return Rotation() * engine::Up; }
    Vector3 Right() const { return Rotation() * engine::Right; }
    void SetForward(Vector3 direction) { SetRotation(LookRotation(direction)); }
    void LookAt(Vector3 point, Vector3 up = engine::Up);
    // About an axis of its own, and about one of the world that runs through a point.
    void Turn(Vector3 axis, float degrees);
    void TurnAround(Vector3 point, Vector3 axis, float degrees);

    const Matrix4& LocalToWorld() const;
    // What lies along an axis of scale 0 is at 0.
    Matrix4 WorldToLocal() const;
    Vector3 ToWorld(Vector3 localPoint) const { return TransformPoint(LocalToWorld(), localPoint); }
    Vector3 ToLocal(Vector3 worldPoint) const { return TransformPoint(WorldToLocal(), worldPoint); }
    // Grows whenever the world place may have changed since somebody read it: compare instead of reading every place.
    std::uint32_t MoveCount() const { return m_moveCount; }

    Transform* Parent() const { return m_parent; }
    Transform& Root();
    // None makes it a root of the scene.
    void SetParent(Transform* parent, Keep keep = Keep::WorldPlace);
    bool IsBelow(const Transform& ancestor) const;

    int ChildCount() const { return static_cast<int>(m_children.size()); }
    Transform& Child(int index) const { return *m_children.at(static_cast<std::size_t>(index)); }
    // To walk while the tree changes: a copy of the list.
    std::vector<Ref<Transform>> Children() const;
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void DetachChildren();
    // By relative path, "arm/hand"; inactive ones too. Without "/" only direct children are asked.
    Ref<Transform> Find(std::string_view path) const;

protected:
    // A rectangle keeps its anchors in step with what was set.
    virtual void LocalPlaceSet() {}
    virtual void ParentSet() {}
    // A plain transform passes it on: what it stands between hangs together all the same.
    virtual void ChildrenChanged() {
        if (m_parent)
            m_parent->ChildrenChanged();
    }
    // A component of the object began or ceased to work, or went.
    virtual void ComponentsChanged() {}
    // Writes the position without telling LocalPlaceSet.
    void PutLocalPosition(Vector3 position);

private:
    friend class Component;
    friend class Object;
    friend class ObjectCopier;
    friend class ObjectWorld;

    void MarkMoved() const;
    void Refresh() const;
    void Unlink();
    void Link(Transform* parent, std::size_t index);

    Vector3 m_position{0};
    Quaternion m_rotation{1, 0, 0, 0};
    Vector3 m_scale{1};
    Transform* m_parent = nullptr;
    std::vector<Transform*> m_children;
    // When this is out of date so is everything below.
    mutable bool m_isOutdated = true;
    // A component of the object wants to hear of moves.
    bool m_isFollowed = false;
    mutable std::uint32_t m_moveCount = 0;
    mutable Matrix4 m_localToWorld{1};
};

}

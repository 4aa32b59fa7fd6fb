#pragma once

#include "engine/object/Object.h"

namespace engine {

class CollisionMesh;
class RigidBody;
struct Hull;

// What a collider looks like in its object's own space.
struct ColliderForm {
    enum class Kind { Box, Sphere, Capsule, Mesh };

    Kind kind = Kind::Box;
    Vector3 centre{0};
    Vector3 size{1};
    float radius = 0;
    float height = 0;
    const CollisionMesh* mesh = nullptr;
    // Stands upright however the object turns.
    bool isUpright = false;
};

// Gives its object a shape that rays hit and that triggers hear of. It needs no body: scenery has none, and what is
// moved by writing its transform is met at its new place by the next query and the next fixed step. Scale applies.
//
// A trigger stops nothing. The components of both objects hear when another collider, with or without a body, trigger
// or not, comes into it, stays and leaves. It also leaves when it is switched off or destroyed; an object that goes
// inactive itself hears no more than that. Colliders of one object or of one body never meet each other. The object of
// the body that a collider belongs to hears what the collider's own object hears.
class Collider : public Component {
public:
    Vector3 Centre() const { return m_centre; }
    void SetCentre(Vector3 centre) { Change(m_centre, centre); }
    bool IsTrigger() const { return m_isTrigger; }
    void SetTrigger(bool isTrigger) { Change(m_isTrigger, isTrigger); }

    void Enabled() override;
    void Disabled() override;
    void PlaceChanged() override;
    static void Fields(FieldList& fields);

protected:
    template <class V>
    void Change(V& field, const V& value) {
        field = value;
        PlaceChanged();
    }

private:
    friend class PhysicsWorld;
    virtual ColliderForm Form() const = 0;

    Vector3 m_centre{0};
    bool m_isTrigger = false;
    // Only while it works.
    Hull* m_hull = nullptr;
};

class BoxCollider : public Collider {
public:
    Vector3 Size() const { return m_size; }
    void SetSize(Vector3 size) { Change(m_size, size); }
    static void Fields(FieldList& fields);

private:
    ColliderForm Form() const override;
    Vector3 m_size{1};
};

class SphereCollider : public Collider {
public:
    void SetRadius(float radius) { Change(m_radius, radius); }
    static void Fields(FieldList& fields);

private:
    ColliderForm Form() const override;
    float m_radius = 0.5f;
};

// Stands along its object's y axis. The height includes both caps.
class CapsuleCollider : public Collider {
public:
    float Radius() const { return m_radius; }
    void SetRadius(float radius) { Change(m_radius, radius); }
    void SetHeight(float height) { Change(m_height, height); }
    static void Fields(FieldList& fields);

private:
    ColliderForm Form() const override;
    float m_radius = 0.5f;
    float m_height = 1;
};

// Scenery of triangles. It is a skin without an inside, hit from either side.
class MeshCollider : public Collider {
public:
    void SetMesh(Ref<CollisionMesh> mesh) { Change(m_mesh, mesh); }
    static void Fields(FieldList& fields);

private:
    ColliderForm Form() const override;
    Ref<CollisionMesh> m_mesh;
};

}

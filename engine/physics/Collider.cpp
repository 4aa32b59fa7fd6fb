/*
 * Ties colliders to the physics world and describes their shapes to it. Enabling adds a collider
 * and disabling removes it; in between, a change of place or a setter that goes through Change has
 * the world look at the hull again. Each kind supplies its own Form and lists its fields after the
 * shared ones.
 */
#include "engine/physics/Collider.h"

#include "engine/physics/CollisionMesh.h"
#include "engine/physics/PhysicsWorld.h"

namespace engine {

void Collider::Fields(FieldList& fields) {
    fields.Add("centre", &Collider::m_centre);
    fields.Add("trigger", &Collider::m_isTrigger);
}

void Collider::Enabled() {
    PhysicsWorld::Now().Add(*this);
}

void Collider::Disabled() {
    if (m_hull)
        PhysicsWorld::Now().Remove(*this);
}

void Collider::PlaceChanged() {
    // A setter may be called while the collider is switched off; then only its field changes.
    if (m_hull)
        PhysicsWorld::Now().LookAgain(*m_hull);
}

void BoxCollider::Fields(FieldList& fields) {
    Collider::Fields(fields);
    fields.Add("size", &BoxCollider::m_size);
}

ColliderForm BoxCollider::Form() const {
    return {.kind = ColliderForm::Kind::Box, .centre = Centre(), .size = m_size};
}

void SphereCollider::Fields(FieldList& fields) {
    Collider::Fields(fields);
    fields.Add("radius", &SphereCollider::m_radius);
}

ColliderForm SphereCollider::Form() const {
    return {.kind = ColliderForm::Kind::Sphere, .centre = Centre(), .radius = m_radius};
}

void CapsuleCollider::Fields(FieldList& fields) {
    Collider::Fields(fields);
    fields.Add("radius", &CapsuleCollider::m_radius);
    fields.Add("height", &CapsuleCollider::m_height);
}

ColliderForm CapsuleCollider::Form() const {
    // isUpright stays false, so this capsule tilts with its object, unlike a CharacterController.
    return {.kind = ColliderForm::Kind::Capsule, .centre = Centre(), .radius = m_radius, .height = m_height};
}

void MeshCollider::Fields(FieldList& fields) {
    Collider::Fields(fields);
    fields.Add("mesh", &MeshCollider::m_mesh);
}

ColliderForm MeshCollider::Form() const {
    return {.kind = ColliderForm::Kind::Mesh, .centre = Centre(), .mesh = m_mesh.Get()};
}

}

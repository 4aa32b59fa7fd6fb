/*
 * Turns a collider's form and transform into a Bullet shape and a figure placed in the world. The
 * matrix is split: scale goes into the measures, turn and centre into the place. Moving or turning
 * a collider therefore keeps m_solid, while a change of size makes a new one, which the simulation
 * notices by comparing pointers.
 */
#include "engine/physics/Shape.h"

#include <cmath>

#include "engine/physics/CollisionMesh.h"

namespace engine {

namespace {

// Beyond this nothing can be measured any more.
constexpr float FurthestPlace = 1e7f;
constexpr float SmallestMeshScale = 1e-6f;

// Also false for NaN, since every comparison with it fails.
bool IsOfUse(Vector3 vector) {
    return std::abs(vector.x) < FurthestPlace && std::abs(vector.y) < FurthestPlace &&
           std::abs(vector.z) < FurthestPlace;
}

// Takes a world place apart into one that only turns, and a scale. The scale of z is below zero when the place mirrors.
btMatrix3x3 TakeApart(const Transform& transform, Vector3& scale) {
    const Matrix4& matrix = transform.LocalToWorld();
    const Vector3 x(matrix[0]), y(matrix[1]), z(matrix[2]);
    scale = {Length(x), Length(y), Length(z)};
    const Vector3 right = Normalized(x);
    // Taking out the part along right drops any shear. With z mirrored, forward still comes from
    // right and up and points against z, so scale.z turns negative.
    const Vector3 up = Normalized(y - right * Dot(right, y));
    const Vector3 forward = Cross(right, up);
    if (Dot(forward, z) < 0)
        scale.z = -scale.z;
    // A forward this short means that right and up are not two perpendicular unit axes, so the
    // transform's own rotation serves.
    if (SquaredLength(forward) < 0.5f)
        return btMatrix3x3(ToBullet(transform.Rotation()));
    // Bullet takes the values row by row, so the three axes become columns.
    return {right.x, up.x, forward.x, right.y, up.y, forward.y, right.z, up.z, forward.z};
}

}

// On false the earlier figure, measures and solid stay untouched, so callers must go by the
// result.
bool Shape::Fit(const ColliderForm& form, const Transform& transform) {
    Vector3 scale;
    const btMatrix3x3 turn = TakeApart(transform, scale);
    const Vector3 centre = transform.ToWorld(form.centre);
    const Vector3 stretch = glm::abs(scale);
    Measures measures;
    measures.kind = form.kind;
    switch (form.kind) {
    case ColliderForm::Kind::Box:
        // Bullet wants half extents: a size of 2 under a scale of 3 gives 3.
        measures.size = glm::abs(form.size) * stretch / 2.0f;
        break;
    case ColliderForm::Kind::Sphere:
        // A sphere cannot be stretched unevenly, so the largest scale counts.
        measures.size.x = std::abs(form.radius) * std::max({stretch.x, stretch.y, stretch.z});
        break;
    case ColliderForm::Kind::Capsule:
        measures.size.x = std::abs(form.radius) * std::max(stretch.x, stretch.z);
        // Bullet's height leaves out the round ends: height 2 and radius 0.5 give 1, and height
        // 0.5 gives 0, which is a sphere.
        measures.size.y = std::max(0.0f, std::abs(form.height) * stretch.y - 2 * measures.size.x);
        break;
    case ColliderForm::Kind::Mesh:
        // The sign is kept here, unlike for the other kinds, because a mesh has to mirror.
        measures.size = scale;
        measures.tree = form.mesh ? form.mesh->Tree() : nullptr;
        if (!measures.tree || std::min({stretch.x, stretch.y, stretch.z}) < SmallestMeshScale)
            return false;
    }
    if (!IsOfUse(centre) || !IsOfUse(measures.size))
        return false;
    const btTransform place(form.isUpright ? btMatrix3x3::getIdentity() : turn, ToBullet(centre));
    if (m_measures != measures) {
        m_measures = std::move(measures);
        m_solid = Make(*m_measures);
    }
    // The casts hold because m_measures now has the kind of this form, and Make chose the type by
    // it.
    m_figure = form.kind == ColliderForm::Kind::Mesh
                   ? Figure(static_cast<const btScaledBvhTriangleMeshShape&>(*m_solid), place)
                   : Figure(static_cast<const btConvexShape&>(*m_solid), place);
    return true;
}

std::shared_ptr<btCollisionShape> Shape::Make(const Measures& measures) {
    const btVector3 size = ToBullet(measures.size);
    switch (measures.kind) {
    case ColliderForm::Kind::Box: {
        const auto box = std::make_shared<btBoxShape>(size);
        box->setMargin(0);
        return box;
    }
    case ColliderForm::Kind::Sphere:
        return std::make_shared<btSphereShape>(size.x());
    case ColliderForm::Kind::Capsule:
        return std::make_shared<btCapsuleShape>(size.x(), size.y());
    default:
        // The tree stays as long as the shape.
        return {new btScaledBvhTriangleMeshShape(measures.tree.get(), size),
                [tree = measures.tree](btScaledBvhTriangleMeshShape* mesh) { delete mesh; }};
    }
}

}

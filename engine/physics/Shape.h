#pragma once

#include "engine/physics/Collider.h"
#include "engine/physics/Figure.h"

namespace engine {

// The figure of a collider, with what it is made of. Made anew only when its measures change.
class Shape {
public:
    // False when the place or the measures are of no use: then there is no figure.
    bool Fit(const ColliderForm& form, const Transform& transform);

    const Figure& At() const { return m_figure; }
    // Another one whenever the measures change.
    const std::shared_ptr<btCollisionShape>& Solid() const { return m_solid; }

private:
    // What decides whether the shape can stay: the kind and its size in the world.
    struct Measures {
        ColliderForm::Kind kind = ColliderForm::Kind::Box;
        Vector3 size{0};
        std::shared_ptr<btBvhTriangleMeshShape> tree;
        friend bool operator==(const Measures&, const Measures&) = default;
    };
    static std::shared_ptr<btCollisionShape> Make(const Measures& measures);

    Figure m_figure;
    std::optional<Measures> m_measures;
    std::shared_ptr<btCollisionShape> m_solid;
};

}

#pragma once

#include "engine/base/Math.h"
#include "engine/object/Fields.h"

class btBvhTriangleMeshShape;

namespace engine {

// The triangles that mesh colliders stand for. Many colliders may share it, each with a place and scale of its own.
class CollisionMesh : public Asset {
public:
    CollisionMesh() = default;
    // Three numbers of points a triangle.
    CollisionMesh(std::vector<Vector3> points, std::vector<int> triangles);

    const std::vector<Vector3>& Points() const { return m_points; }
    const std::vector<int>& Triangles() const { return m_triangles; }
    // Makes the search tree now, on any thread, and not when something first meets it.
    void Order() const { Tree(); }
    static void Fields(FieldList& fields);

private:
    friend class Shape;
    // The triangles ordered for searching, made on first use; none when no triangle is of any use. Outlives the asset
    // while a collider stands in the world.
    std::shared_ptr<btBvhTriangleMeshShape> Tree() const;

    std::vector<Vector3> m_points;
    std::vector<int> m_triangles;
    mutable std::shared_ptr<btBvhTriangleMeshShape> m_tree;
    mutable bool m_isOrdered = false;
};

}

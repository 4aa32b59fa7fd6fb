/*
 * Holds the points and corner numbers of a mesh and turns them, once, into a Bullet tree that is
 * quick to search. Tree() copies the usable triangles into a block that the tree points into, and
 * caches it. Later calls return the cached pointer, which stays null when nothing was usable.
 */
#include "engine/physics/CollisionMesh.h"

#include <cmath>

#include "engine/base/Log.h"
#include "engine/physics/Bullet.h"

namespace engine {

namespace {

// Keeps the triangles that the search tree points into.
struct TreeWithTriangles {
    // The members are built in declared order: the view takes addresses inside the two vectors and
    // the tree takes the view's. Reordering, copying or moving them would leave those addresses
    // dangling.
    explicit TreeWithTriangles(std::vector<Vector3> usedPoints, std::vector<int> usedTriangles)
        : points(std::move(usedPoints)), triangles(std::move(usedTriangles)),
          view(static_cast<int>(triangles.size() / 3), triangles.data(), 3 * sizeof(int),
               static_cast<int>(points.size()), &points.front().x, sizeof(Vector3)),
          tree(&view, true) {}

    std::vector<Vector3> points;
    std::vector<int> triangles;
    btTriangleIndexVertexArray view;
    btBvhTriangleMeshShape tree;
};

}

CollisionMesh::CollisionMesh(std::vector<Vector3> points, std::vector<int> triangles)
    : m_points(std::move(points)), m_triangles(std::move(triangles)) {}

void CollisionMesh::Fields(FieldList& fields) {
    fields.Add("points", &CollisionMesh::m_points);
    fields.Add("triangles", &CollisionMesh::m_triangles);
}

std::shared_ptr<btBvhTriangleMeshShape> CollisionMesh::Tree() const {
    if (std::exchange(m_isOrdered, true))
        return m_tree;
    const auto isPoint = [this](int point) {
        // The sum of squares is finite only if all three coordinates are.
        return point >= 0 && point < static_cast<int>(m_points.size()) &&
               std::isfinite(SquaredLength(m_points[static_cast<std::size_t>(point)]));
    };
    std::vector<int> triangles;
    // One or two numbers left over at the end make no triangle: of 7, six are looked at and one is
    // reported below.
    for (std::size_t i = 0; i + 2 < m_triangles.size(); i += 3) {
        const auto corners = m_triangles.begin() + static_cast<std::ptrdiff_t>(i);
        if (std::all_of(corners, corners + 3, isPoint))
            triangles.insert(triangles.end(), corners, corners + 3);
    }
    if (triangles.size() != m_triangles.size())
        LogWarning("{0}: {1} of its {2} corners are no points", Describe(), m_triangles.size() - triangles.size(),
                   m_triangles.size());
    if (triangles.empty())
        return m_tree;
    const auto made = std::make_shared<TreeWithTriangles>(m_points, std::move(triangles));
    made->tree.setMargin(0);
    // Points at the tree but shares ownership of the whole block, so the vectors live as long as
    // the tree.
    m_tree = {made, &made->tree};
    return m_tree;
}

}

/*
 * Tests boxes against the six planes of a view, and offers the matrix work for cut projections and
 * transformed boxes.
 */
#include "engine/render/Frustum.h"

namespace engine {

Frustum::Frustum(const Matrix4& viewProjection) {
    // Clip space keeps x between -w and w, so w + x >= 0 and w - x >= 0 each give a plane, and
    // likewise y and z.
    const Matrix4 rows = glm::transpose(viewProjection);
    m_planes = {rows[3] + rows[0], rows[3] - rows[0], rows[3] + rows[1],
                rows[3] - rows[1], rows[3] + rows[2], rows[3] - rows[2]};
}

bool Frustum::Sees(const Bounds& bounds) const {
    for (const Vector4& plane : m_planes) {
        const Vector3 normal(plane);
        // Takes the box's corner farthest along the normal; if even that is outside, the whole box
        // is.
        if (Dot(normal, bounds.centre) + Dot(glm::abs(normal), bounds.extents) + plane.w < 0)
            return false;
    }
    return true;
}

Matrix4 CutAt(const Matrix4& projection, const Matrix4& view, Vector4 plane) {
    const Vector4 seen = glm::transpose(Inverse(view)) * plane;
    // The corner of the view that lies farthest on the seen side stays on the far plane.
    const Vector4 corner = Inverse(projection) * Vector4(glm::sign(seen.x), glm::sign(seen.y), 1, 1);
    Matrix4 rows = glm::transpose(projection);
    // On the plane depth becomes -w, the near end. At the corner, where w is 1, it becomes 2 - 1 =
    // 1, the far end.
    rows[2] = seen * (2 / glm::dot(seen, corner)) - rows[3];
    return glm::transpose(rows);
}

Bounds TransformBounds(const Matrix4& matrix, const Bounds& bounds) {
    return {TransformPoint(matrix, bounds.centre), glm::abs(Vector3(matrix[0])) * bounds.extents.x +
                                                       glm::abs(Vector3(matrix[1])) * bounds.extents.y +
                                                       glm::abs(Vector3(matrix[2])) * bounds.extents.z};
}

}

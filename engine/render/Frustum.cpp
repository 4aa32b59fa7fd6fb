#include "engine/render/Frustum.h"

namespace engine {

Frustum::Frustum(const Matrix4& viewProjection) {
    const Matrix4 rows = glm::transpose(viewProjection);
    m_planes = {rows[3] + rows[0], rows[3] - rows[0], rows[3] + rows[1],
                rows[3] - rows[1], rows[3] + rows[2], rows[3] - rows[2]};
}

bool Frustum::Sees(const Bounds& bounds) const {
    for (const Vector4& plane : m_planes) {
        const Vector3 normal(plane);
        if (Dot(normal, bounds.centre) + Dot(glm::abs(normal), bounds.extents) + plane.w < 0)
            return false;
    }
    return true;
}

Bounds TransformBounds(const Matrix4& matrix, const Bounds& bounds) {
    return {TransformPoint(matrix, bounds.centre), glm::abs(Vector3(matrix[0])) * bounds.extents.x +
                                                       glm::abs(Vector3(matrix[1])) * bounds.extents.y +
                                                       glm::abs(Vector3(matrix[2])) * bounds.extents.z};
}

}

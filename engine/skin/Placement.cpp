/*
 * Splits a matrix into position, rotation and scale, reading the scale from the lengths of its
 * axes.
 */
#include "engine/skin/Placement.h"

#include <glm/gtc/quaternion.hpp>

namespace engine {

Placement Placement::Of(const Matrix4& matrix) {
    glm::mat3 axes(matrix);
    Vector3 scale(Length(axes[0]), Length(axes[1]), Length(axes[2]));
    // A flattened axis cannot be divided by its length, so the rotation is given up.
    if (scale.x * scale.y * scale.z == 0)
        return {Vector3(matrix[3]), NoRotation, scale};
    // No rotation can mirror, so x takes the minus sign.
    if (glm::determinant(axes) < 0)
        scale.x = -scale.x;
    for (int i = 0; i < 3; ++i)
        axes[i] /= scale[i];
    return {Vector3(matrix[3]), Normalized(glm::quat_cast(axes)), scale};
}

}

#pragma once

// For the sources of this folder only: nobody outside sees Bullet.
#include <btBulletDynamicsCommon.h>

#include "engine/base/Math.h"

namespace engine {

inline btVector3 ToBullet(Vector3 vector) {
    return {vector.x, vector.y, vector.z};
}
inline btQuaternion ToBullet(Quaternion rotation) {
    return {rotation.x, rotation.y, rotation.z, rotation.w};
}
inline Vector3 FromBullet(const btVector3& vector) {
    return {vector.x(), vector.y(), vector.z()};
}
inline Quaternion FromBullet(const btQuaternion& rotation) {
    return {rotation.w(), rotation.x(), rotation.y(), rotation.z()};
}

}

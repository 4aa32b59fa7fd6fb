#pragma once

#include "client/characters/mocap/BodyTables.h"
#include "engine/base/Math.h"

namespace Ombrin {

// How chest, collar bones and the right upper arm are turned when a body's tracked points stand like this.
struct BodyRot {
    explicit BodyRot(const std::array<engine::Vector3, AIC::total_cnt>& points);

    engine::Quaternion chest_rot = engine::NoRotation;
    engine::Quaternion r_clavicle_rot = engine::NoRotation;
    engine::Quaternion l_clavicle_rot = engine::NoRotation;
    engine::Quaternion r_upper_arm_rot_yz = engine::NoRotation;
};

}

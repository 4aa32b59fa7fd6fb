/*
 * Works out joint rotations from tracked points by building axes with cross products. The chest
 * comes first, because both collar bones are turned relative to it, and the upper arm may fall
 * back on the right collar bone.
 */
#include "client/characters/mocap/BodyRot.h"

namespace Ombrin {

using engine::Cross;
using engine::Normalized;
using engine::Quaternion;
using engine::Vector3;

BodyRot::BodyRot(const std::array<Vector3, AIC::total_cnt>& points) {
    const Vector3 neck = points[AIC::neck], right = points[AIC::sho_r], left = points[AIC::sho_l];
    const Vector3 toLeft = left - neck, toRight = right - neck;
    const Vector3 toHips = (points[AIC::hip_r] + points[AIC::hip_l]) / 2.0f - neck;
    // The first product isn't normalized as a whole, so it fades as the shoulders come in line
    // with the neck, where it says little; the two with the hips keep full weight.
    const Vector3 forward = Normalized(Cross(Normalized(toLeft), Normalized(toRight)) +
                                       Normalized(Cross(toHips, toRight)) + Normalized(Cross(toLeft, toHips)));
    chest_rot = engine::LookRotation(forward, Cross(Normalized(right - left), forward));

    const auto collar = [&](Vector3 toShoulder) {
        const Vector3 normal = Normalized(Cross(chest_rot * -engine::Forward, toShoulder));
        return engine::LookRotation(Cross(toShoulder, normal), normal);
    };
    r_clavicle_rot = collar(toRight);
    l_clavicle_rot = collar(toLeft);

    const Vector3 arm = Normalized(points[AIC::elb_r] - right);
    Vector3 normal = Cross(arm, Normalized(neck - right));
    // An arm that is held straight out says little about how it is turned.
    constexpr float Straight = 0.01f;
    // The normal is only as long as the sine of the angle, so at 0.005 it and the collar bone's up
    // axis weigh about the same.
    if (const float length = engine::Length(normal); length < Straight)
        normal = Normalized(engine::Lerp(normal, r_clavicle_rot * engine::Up, length));
    const Vector3 up = Cross(normal, arm);
    // Crossing back leaves the part of the normal at right angles to the arm, so both axes stay
    // perpendicular after blending.
    r_upper_arm_rot_yz = engine::LookRotation(Cross(arm, up), up);
}

}

/*
 * Finds camera states by name, blends one towards another and brings angles into range. One table,
 * Blended, names the fields that take part, and both the blend and the test whether one is still
 * needed walk through it. A caller can therefore repeat Slerp until IsNeedSlerpState says that the
 * rest is too small to matter.
 */
#include "client/world/camera/CameraStateInfo.h"

#include "engine/base/Math.h"

namespace Ombrin {

namespace {

// What blends from one state to another, and from which difference on.
constexpr struct {
    // A pointer to a member, so one entry serves any two states. Fields that are not in the table,
    // such as m_FieldOfView and the zoom steps, keep the value they have in the state being
    // changed.
    float CameraStateInfo::*value;
    float visible;
} Blended[] = {
    {&CameraStateInfo::m_Forward, 0.1f}, {&CameraStateInfo::m_RightVal, 0.1f}, {&CameraStateInfo::m_MinDis, 0.05f},
    {&CameraStateInfo::m_MaxDis, 0.05f}, {&CameraStateInfo::m_Height, 0.05f},  {&CameraStateInfo::m_MouseX, 1},
    {&CameraStateInfo::m_MouseY, 1},     {&CameraStateInfo::m_Distance, 1},
};

}

void CameraStateInfo::Fields(engine::FieldList& fields) {
    fields.Add("name", &CameraStateInfo::m_Name);
    fields.Add("fieldOfView", &CameraStateInfo::m_FieldOfView);
    fields.Add("forward", &CameraStateInfo::m_Forward);
    fields.Add("right", &CameraStateInfo::m_RightVal);
    fields.Add("distance", &CameraStateInfo::m_Distance);
    fields.Add("nearest", &CameraStateInfo::m_MinDis);
    fields.Add("farthest", &CameraStateInfo::m_MaxDis);
    fields.Add("height", &CameraStateInfo::m_Height);
    fields.Add("yaw", &CameraStateInfo::m_MouseX);
    fields.Add("pitch", &CameraStateInfo::m_MouseY);
    fields.Add("largestZoomAngles", &CameraStateInfo::m_StaZoomAngle);
    fields.Add("smallestZoomAngles", &CameraStateInfo::m_EndZoomAngle);
    fields.Add("zoomYaw", &CameraStateInfo::m_ZoomAngleX);
    fields.Add("zoomPitch", &CameraStateInfo::m_ZoomAngleY);
    // CameraZoom::Step turns the angles from zoomTo up to, but not including, zoomFrom, so
    // zoomFrom has to be the larger.
    fields.Add("zoomFrom", &CameraStateInfo::m_StaZoomDis);
    fields.Add("zoomTo", &CameraStateInfo::m_EndZoomDis);
    fields.Add("zoomStep", &CameraStateInfo::m_ZoomDisOffset);
}

const CameraStateInfo* CameraStateInfoList::Find(std::string_view name) const {
    // The first of several equal names wins. The pointer leads into the list and is good only
    // until the list changes.
    const auto found = std::ranges::find(m_CameraStateInfoList, name, &CameraStateInfo::m_Name);
    return found == m_CameraStateInfoList.end() ? nullptr : &*found;
}

void CameraStateInfoList::Fields(engine::FieldList& fields) {
    fields.Add("states", &CameraStateInfoList::m_CameraStateInfoList);
}

void CameraStateExtensions::Slerp(CameraStateInfo& desc, const CameraStateInfo& src, float time) {
    // Changes desc itself, so repeated calls cover a share of what is left: with a time of 0.5,
    // from 10 towards 20, it goes to 15 and then 17.5.
    for (const auto& blended : Blended)
        desc.*blended.value = engine::Lerp(desc.*blended.value, src.*blended.value, time);
}

bool CameraStateExtensions::IsNeedSlerpState(const CameraStateInfo& current, const CameraStateInfo& target) {
    return std::ranges::any_of(Blended, [&](const auto& blended) {
        // A difference exactly at the threshold no longer counts.
        return std::abs(current.*blended.value - target.*blended.value) > blended.visible;
    });
}

float CameraStateExtensions::ClampAngleVal(float angle, float min, float max) {
    // 370 becomes 10 and -370 becomes -10 before the limits apply; 360 itself is not reduced and
    // is cut to max if that is lower.
    const float rest = std::abs(angle) > 360 ? std::fmod(angle, 360.0f) : angle;
    return rest < min ? min : std::min(rest, max);
}

float CameraStateExtensions::HalfTurn(float angle) {
    const float rest = std::fmod(angle, 360.0f);
    // The result lies from -180 to 180: 190 becomes -170, -190 becomes 170, and 540 becomes 180.
    return rest > 180 ? rest - 360 : rest < -180 ? rest + 360 : rest;
}

}

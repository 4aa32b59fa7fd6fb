/*
 * Moves an object by up to three sine swings, one for each axis. PlayShakeEffect hands each
 * description to the slot of its axis, and EachFrame collects the slots' offsets into one local
 * position. A slot counts its own delay, time and cycles, and goes quiet through Stop.
 */
#include "client/world/camera/CameraShake.h"

#include "engine/frame/Clock.h"

namespace Ombrin {

void CameraShakeInfo::SetShakeInfo(const CameraShakeData& data) {
    m_cameraShakeData = data;
    m_activeShake = true;
}

// The 0 is the offset at rest, so GetOffsetVal can stop and answer in one step.
float CameraShakeInfo::Stop() {
    m_activeShake = false;
    m_curCycleTime = 0;
    m_curCycleIndex = 0;
    return 0;
}

float CameraShakeInfo::GetOffsetVal(float frameTime) {
    if (!m_activeShake)
        return 0;
    CameraShakeData& shake = m_cameraShakeData;
    if (shake.cycleCount <= 0 || shake.cycleTime <= 0)
        return Stop();
    if (shake.delayTime > 0) {
        // Counts down in the slot's own copy; the frame in which the delay runs out still gives 0.
        shake.delayTime -= frameTime;
        return 0;
    }
    // With range 0.5 and cycleDelta -0.2 the cycles reach 0.5, 0.3 and 0.1. The fourth would be
    // below zero and ends the shake, even if cycleCount allows more.
    const float range = shake.range + static_cast<float>(m_curCycleIndex) * shake.cycleDelta;
    if (range < 0)
        return Stop();
    const float offset = range * std::sin(2 * engine::Pi * m_curCycleTime / shake.cycleTime);
    m_curCycleTime += frameTime;
    if (m_curCycleTime < shake.cycleTime)
        return offset;
    m_curCycleTime = 0;
    // The last frame gives 0 instead of the offset, because EachFrame stops writing the position
    // once no slot is active.
    return static_cast<float>(++m_curCycleIndex) >= shake.cycleCount ? Stop() : offset;
}

void CameraShake::PlayShakeEffect(const std::vector<CameraShakeData>& shakeDatas) {
    if (s_DisableCameraShake)
        return;
    for (const CameraShakeData& data : shakeDatas) {
        if (data.type >= 0 && data.type < 3)
            m_cameraShakeInfos[static_cast<std::size_t>(data.type)].SetShakeInfo(data);
    }
}

void CameraShake::EachFrame() {
    const bool isShaking =
        std::ranges::any_of(m_cameraShakeInfos, [](const CameraShakeInfo& info) { return info.IsActiveCameraShake(); });
    if (!isShaking)
        return;
    engine::Vector3 offset(0);
    for (int axis = 0; axis < 3; ++axis)
        offset[axis] = m_cameraShakeInfos[static_cast<std::size_t>(axis)].GetOffsetVal(engine::Clock::FrameTime());
    GetTransform().SetLocalPosition(offset);
}

}

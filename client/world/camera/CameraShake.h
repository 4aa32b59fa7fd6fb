#pragma once

#include "engine/base/Setting.h"
#include "engine/object/Object.h"

namespace Ombrin {

// A swing along one axis. It grows or dies down from cycle to cycle.
struct CameraShakeData {
    float range = 0;
    // Seconds, and seconds before the first cycle.
    float cycleTime = 0, delayTime = 0;
    float cycleCount = 0;
    float cycleDelta = 0;
    // 0 is x, 1 is y, 2 is z.
    int type = 0;
};

// One axis that swings.
class CameraShakeInfo {
public:
    // One that swings already goes on counting its cycles.
    void SetShakeInfo(const CameraShakeData& data);
    bool IsActiveCameraShake() const { return m_activeShake; }
    // Where it is in this frame.
    float GetOffsetVal(float frameTime);

private:
    float Stop();

    CameraShakeData m_cameraShakeData;
    float m_curCycleTime = 0;
    int m_curCycleIndex = 0;
    bool m_activeShake = false;
};

// Above the game camera: blows and quakes shake its object.
class CameraShake : public engine::Component {
public:
    // The player does not want it. What shakes already ends as always.
    static inline engine::Setting<bool> s_DisableCameraShake{false};

    // One for each axis that is to shake.
    void PlayShakeEffect(const std::vector<CameraShakeData>& shakeDatas);

    void EachFrame() override;

private:
    std::array<CameraShakeInfo, 3> m_cameraShakeInfos;
};

}

#pragma once

#include "client/characters/effects/FxInstance.h"
#include "client/core/base/BaseManager.h"
#include "client/entities/combat/FlightPaths.h"

namespace Ombrin {

namespace Common::Config {
class ConfFlyAnimationFxSet;
}

// Effects that fly from a caster to his targets. A flight follows its target, takes the time that the way took when it
// was planned, and goes on to the last known place when the target is gone.
class SkillFlyMgr : public Singleton<SkillFlyMgr> {
public:
    // Begins after so many seconds. The record is one of the configuration.
    void Add(std::int32_t srcEntityID, std::int32_t targetID, const Common::Config::ConfFlyAnimationFxSet& effects,
             float delayTime);
    std::size_t Count() const { return m_flyList.size(); }

    void OnUpdate(float frameTime) override;

private:
    struct SkillFly {
        std::int32_t src_id, tar_id;
        const Common::Config::ConfFlyAnimationFxSet* fly_afx;
        double begin_time;
        float totalNeedTime;
        bool isStarted = false, isEnd = false;
        engine::Vector3 start{0}, target{0};
        FlightPaths::Wave wave;
        struct Flying {
            engine::Ref<Common::FxInstance> fx;
            // Seconds for which it stays after its arrival.
            float stay;
        };
        std::vector<Flying> fxs;

        void Begin();
        void Fly();
        void Stop();

    private:
        void Aim();
    };

    std::vector<SkillFly> m_flyList;
};

}

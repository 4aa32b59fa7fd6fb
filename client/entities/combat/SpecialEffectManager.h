#pragma once

#include "client/core/base/BaseManager.h"
#include "engine/frame/Task.h"

namespace Ombrin {

namespace Common::Config {
class ConfAnimationFxSet;
}

// What fights do to the whole picture: the camera shakes, time slows down, the interface makes room. Such an effect is a
// text, "time_scale#0:2000:0.5": its name, and its values in their order. What it changes is put right at its end,
// whatever has become of the entity by then.
class SpecialEffectManager : public Singleton<SpecialEffectManager> {
public:
    void PlaySpecialEffectByAnimFx(std::int32_t entityID, const Common::Config::ConfAnimationFxSet& set);
    void PlaySpecialEffectByAnimFxID(std::int32_t entityID, std::int32_t animFxID);
    void PlaySpecialEffect(std::int32_t entityID, std::int32_t specialEffectID);
    void PlaySpecialEffect(std::int32_t entityID, const std::string& paramStr);

    // What happens after so many seconds of the game, and how it is undone after so many more.
    struct Steps {
        float delay = 0, duration = 0;
        std::function<void()> begin, end;
    };

private:
    static engine::Task Run(Steps steps);
};

}

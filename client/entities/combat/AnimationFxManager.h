#pragma once

#include "client/characters/base/FxTypes.h"
#include "client/core/base/BaseManager.h"

namespace Ombrin {

namespace Common::Config {
class ConfAnimationFxSet;
}

// Plays sets of effects on entities: a state, what hangs on the body, sounds and what happens to the whole screen.
class AnimationFxManager : public Singleton<AnimationFxManager> {
    using Set = Common::Config::ConfAnimationFxSet;

public:
    struct Play {
        // Also when the entity is in this state already.
        bool isReplayed = false;
        // A hit gives way to what the entity does, and makes a set without a state one of being hit.
        Common::FxCause cause = Common::FxCause::Itself;
        bool playSound = true, playAction = true;
        // Seconds of the state; 0 for its own length.
        float duration = 0, aniBeginTime = 0;
        Common::EFxType fxType = Common::EFxType::EFx_Count;
    };
    // What a set has started, for who wants to end it.
    struct AnimationFxSetData {
        std::vector<std::int32_t> fxIDList;
        std::vector<std::int64_t> audioIDList;
    };

    AnimationFxSetData PlayAnimationFxSet(std::int32_t entityId, const Set& set, const Play& play);
    AnimationFxSetData PlayAnimationFxSetByID(std::int32_t entityId, std::int32_t animationFxId, const Play& play);
    // After so many seconds. The set has to last until then, as those of the configuration do.
    void AddAnimationFxSet(std::int32_t entityId, const Set& set, float delayTime, const Play& play);
    static void ReleaseAnimFxSetData(AnimationFxSetData& data, bool removeImmediately);

    // As the player's own with `force_play`.
    static std::vector<std::int64_t> PlayAudioByAnimationID(std::int32_t entityId, const Set& set,
                                                            bool force_play = false);
    static std::vector<std::int64_t> PlayAudioByAnimationID(std::int32_t entityId, std::int32_t animationFxId,
                                                            bool force_play = false);

    void OnUpdate(float frameTime) override;

private:
    struct AnimationFxInfo {
        std::int32_t entityID;
        const Set* animationFx;
        double endTime;
        Play play;
    };

    std::vector<AnimationFxInfo> m_activeAnimFxInfoList;
    // Sets without a state that have been hits once: they are for all who play them from then on.
    std::set<const Set*> m_hits;
};

}

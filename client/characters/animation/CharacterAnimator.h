#pragma once

#include "client/characters/animation/AnimationEventControl.h"
#include "client/characters/animation/GPUAnimationData.h"
#include "client/characters/animation/KinetraControl.h"
#include "client/characters/base/Playing.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/base/Setting.h"

namespace Ombrin::Common {

using KinetraControlUtil::OnAnimationEnd;

// Plays a figure's animations, whichever way they come: clips that are loaded on demand, states of the model's own
// controller, a downloaded motion-capture clip, or frames of a bake. It outlives its models: what was asked for last
// goes on with the next one.
class CharacterAnimator : public engine::Mortal {
    template <class T>
    using Ref = engine::Ref<T>;
    using PlayAnimationParameter = KinetraControlUtil::PlayAnimationParameter;
    using QueueAnimationParameter = KinetraControlUtil::QueueAnimationParameter;

public:
    // Of the models of most characters; the device's settings choose it.
    static inline engine::Setting<int> s_AnimatorCullingMode{0};

    // Without a control the model moves by the states of its own controller.
    void Bind(const Ref<engine::Object>& model, const Ref<KinetraControlUtil::KinetraControl>& control,
              engine::AnimatorCulling culling);
    // From here on the figure is drawn in a crowd, by these frames.
    void BindBaked(Ref<Rendering::Optimize::GPUAnimationData> bake) { m_bake = std::move(bake); }
    // Goes on with what was asked for, or begins with `first`.
    void Resume(const std::string& first);
    // The model is as it was before, and can go to somebody else.
    void Unbind();
    // The next model begins with its first animation, unless something is asked for until then.
    void Forget();
    void Clear();
    // While nobody sees the figure, requests are only kept.
    void Rest(bool rests);

    // False when there is no such animation, or nothing to play it on yet.
    bool PlayAnimation(const std::string& name, const Playing& playing, OnAnimationEnd onEnd);
    bool PlayDongbuAnimation(const std::string& fileId);
    // Only for clips that are loaded on demand. The cross-fade is in milliseconds.
    bool QueueAnimation(const std::string& name, float crossFadeTime, float speed);
    void ClearQueueAnimation();
    void PauseAnimation(bool pause);

    bool IsAnimationPlaying() const;
    bool IsAnimationPlaying(const std::string& name, int loopTimes) const;
    // Also while there is nothing that could play.
    bool IsAnimationPlayEnd() const;
    std::string GetCurPlayAnimationName() const;
    std::string GetCurPlayAnimationInfo() const;

    void SetAnimationEventNotify(const engine::Delegate<void(const std::string&)>& notify);
    void RegisterAniEvent(const std::string& name, float startTime, float loopInterval);
    void ClearAnimationEvent();

    // Where the baked clip stands after so much more time; none without one.
    std::optional<Rendering::Optimize::BakedFrame> TickAnim(float seconds);

private:
    // Moves by the states of its own controller.
    bool HasOwnStates() const {
        return m_animator && !m_control && m_animator->IsWorking() && m_animator->Controller();
    }
    bool Play(const PlayAnimationParameter& param);
    bool PlayState(const PlayAnimationParameter& param);
    bool PlayBaked(const std::string& name);
    bool PlayDongbu(const std::string& fileId);
    // Motion capture ends, and so does a pause.
    void FreeAnimator();
    void TellEvents(const std::string& name, const KinetraControlUtil::KinetraControl::EventTimes& times);

    Ref<engine::Object> m_model;
    Ref<engine::Animator> m_animator;
    Ref<KinetraControlUtil::KinetraControl> m_control;
    Ref<AnimationEventControl> m_events;
    // Whoever hears the timed events, and when they come: they hold for all models.
    engine::Delegate<void(const std::string&)> m_eventNotify;
    std::map<std::string, KinetraControlUtil::KinetraControl::EventTimes> m_eventTimes;
    bool m_rests = false;

    // What was asked for last; a motion-capture clip has nothing but its name.
    PlayAnimationParameter m_asked;
    bool m_asksDongbu = false;
    // It could not be played yet.
    bool m_isWaiting = false;
    std::vector<QueueAnimationParameter> m_queue;

    // Plays motion capture, on the model itself, while there is any.
    Ref<engine::ClipPlayer> m_player;
    std::vector<Resource::ActorResHold> m_dongbuClips;

    Ref<Rendering::Optimize::GPUAnimationData> m_bake;
    const Rendering::Optimize::AnimationTickerClip* m_bakedClip = nullptr;
    double m_bakedSeconds = 0;
};

}

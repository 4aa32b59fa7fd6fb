#pragma once

#include "client/characters/animation/PlayAnimationParameter.h"
#include "client/characters/caches/ActorResManager.h"
#include "engine/animation/Animator.h"

namespace Ombrin::KinetraControlUtil {

// Adds timed calls of `function` to a clip, from `startTime` on and then in steps. One that has events keeps those:
// models share clips.
void AddClipEvents(engine::AnimationClip& clip, const std::string& function, const std::string& text, float startTime,
                   float loopInterval);

// Plays a figure's animations by name, without a controller made for that figure: all share one with a few empty
// states, and clips are bound to them when they are played. Clips are loaded when they are first wanted; one that still
// loads is played when it arrives.
class KinetraControl final : public engine::Component {
public:
    static constexpr std::size_t MostQueued = 16;

    // `modelName` is the folder of the clips.
    void Init(const std::string& modelName, Common::Resource::EActorType actorType,
              Common::Resource::EAssetType assetType);
    // Gives all clips back, and the animator its own controller. Nobody is told that the animation ended.
    void Clear();

    void PlayAnimation(PlayAnimationParameter param);
    void QueueAnimation(QueueAnimationParameter param);
    void ClearQueueAnimation() { m_queue.clear(); }
    void LoadAnimation(const std::string& name) { FindOrLoad(name); }
    // Is seen until the one that was asked for is loaded, and for good when that can't be had.
    void StandIn(const std::string& name);

    // The animator rests while it is paused.
    void PauseAnimation(bool pause);
    bool IsPlaying() const;
    // With 0 rounds and less a looping animation plays for ever.
    bool IsPlaying(std::string_view name, int loopTimes) const;
    bool IsPlayEnd() const;
    const std::string& GetCurrentAnimationName() const { return m_current ? m_current->name : m_none; }
    // What plays now, from the point that it has reached, and what is to follow: for going on with another model.
    PlayAnimationParameter TakeCurrent();
    std::vector<QueueAnimationParameter> TakeQueue() { return std::exchange(m_queue, {}); }
    // "run 12 queue: hit stand ": the number is that of all requests until now.
    std::string Summary() const;

    struct EventTimes {
        float start, interval;
    };
    // The animation's name, whenever one of its registered events comes.
    void SetAnimationEventNotify(engine::Delegate<void(const std::string&)> notify) { m_eventNotify = notify; }
    void RegisterAniEvent(const std::string& name, float startTime, float loopInterval);
    void ClearAniEvent() { m_events.clear(); }
    void AniEventNotify(const std::string& name) { m_eventNotify(name); }

    void Enabled() override;
    void LateInFrame() override;
    void Destroyed() override { Clear(); }
    static void Fields(engine::FieldList& fields);

private:
    struct AnimationInfo {
        std::string name;
        Common::Resource::ActorResHold hold;
        bool isLoading = true;
        // Absent while it loads, and when it can't be had.
        engine::Ref<engine::AnimationClip> clip;
        // The number of the state that it is bound to; none while it is bound to no state.
        std::optional<int> state;
        double accessTime = 0;
    };

    AnimationInfo* Find(std::string_view name) const;
    // None while its package is not on the device.
    AnimationInfo* FindOrLoad(const std::string& name);
    void OnClipLoaded(const std::string& name);
    void TakeClip(AnimationInfo& info);
    void Show(AnimationInfo& info, float normalizedTransition, float beginTime);
    void BindToState(AnimationInfo& info);
    void AddEvents(AnimationInfo& info);
    // One that plays, or will once it is loaded.
    bool HasCurrent() const { return m_current && (m_current->isLoading || m_current->clip); }
    bool HasEnded();

    static inline const std::string m_none;

    std::string m_modelName;
    Common::Resource::EActorType m_actorType = Common::Resource::EActorType::EActor_Character;
    Common::Resource::EAssetType m_assetType = Common::Resource::EAssetType::EAsset_Actor;
    engine::Ref<engine::Animator> m_animator;
    engine::Ref<engine::AnimatorOverride> m_override;
    engine::Ref<engine::AnimatorController> m_ownController;
    std::vector<std::unique_ptr<AnimationInfo>> m_infos;

    // What was asked for last, and its animation; none while nobody asked, and for what can't be had.
    PlayAnimationParameter m_param;
    AnimationInfo* m_current = nullptr;
    bool m_hasPlayed = false;
    int m_requests = 0;
    std::vector<QueueAnimationParameter> m_queue;

    engine::Delegate<void(const std::string&)> m_eventNotify;
    std::map<std::string, EventTimes> m_events;
};

}

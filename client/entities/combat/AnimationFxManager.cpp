/*
 * Plays effect sets on characters, at once or after a delay. A set passes through the animator,
 * the attached effects, the sounds and the special effects, and the ids of the attached effects
 * and sounds go back to the caller, who ends them with ReleaseAnimFxSetData. Delayed sets wait in
 * m_activeAnimFxInfoList until OnUpdate finds them due; their ids are dropped, so they can't be
 * ended this way.
 */
#include "client/entities/combat/AnimationFxManager.h"

#include "client/characters/effects/AttachedFxManager.h"
#include "client/config/SheetCfgManager.h"
#include "client/entities/combat/SpecialEffectManager.h"
#include "client/entities/kinds/CharacterEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/platform/media/SoundManager.h"
#include "client/world/input/PowerSaving.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using namespace Common::Config;
using Common::AttachedFxManager;

namespace {

const ConfAnimationFxSet* SetOf(std::int32_t id) {
    return Common::FindSheet<ConfAnimationFxSet>(id);
}

}

AnimationFxManager::AnimationFxSetData AnimationFxManager::PlayAnimationFxSet(std::int32_t entityId, const Set& set,
                                                                              const Play& play) {
    AnimationFxSetData started;
    CharacterEntity* const entity = FindCharacter(entityId);
    if (!entity)
        return started;
    if (play.playAction) {
        const bool isHit = play.cause == Common::FxCause::Hit;
        auto state = static_cast<EAniStateType>(set.statetype());
        // A set without a state enters m_hits when it is replayed as a hit. From then on it shows
        // GetHit whatever the cause: played later as Itself it still gets GetHit, and then with
        // force, since `force` follows the cause of the present play. Sets are told apart by
        // address.
        if (state == EAniStateType::None && play.isReplayed && isHit)
            m_hits.insert(&set);
        if (state == EAniStateType::None && m_hits.contains(&set))
            state = EAniStateType::GetHit;
        if (state != EAniStateType::None)
            entity->stateManager().animator().SetState({.state = state,
                                                        .force = !isHit,
                                                        .allowMove = static_cast<EAllowMoveType>(set.allow_move_type()),
                                                        .duration = play.duration,
                                                        .needRePlay = play.isReplayed,
                                                        .beginTime = play.aniBeginTime});
    }
    // In power saving the returned lists stay empty, while the state above and the special effects
    // below are still played.
    if (!PowerSaving::IsPowerSaving()) {
        started.fxIDList = AttachedFxManager::GetInstance().AddFxByAnimFxConf4EntityByID(
            set, entityId, {.type = play.fxType, .cause = play.cause});
        if (play.playSound && !SoundManager::IfLimitPlaySound())
            started.audioIDList = PlayAudioByAnimationID(entityId, set);
    }
    if (entity->IsUser() || entity->IsNpc())
        SpecialEffectManager::GetInstance().PlaySpecialEffectByAnimFx(entityId, set);
    return started;
}

AnimationFxManager::AnimationFxSetData
AnimationFxManager::PlayAnimationFxSetByID(std::int32_t entityId, std::int32_t animationFxId, const Play& play) {
    const ConfAnimationFxSet* const set = SetOf(animationFxId);
    return set ? PlayAnimationFxSet(entityId, *set, play) : AnimationFxSetData();
}

// The entity is kept by id and looked up when the time comes, so one that is gone by then plays
// nothing.
void AnimationFxManager::AddAnimationFxSet(std::int32_t entityId, const Set& set, float delayTime, const Play& play) {
    m_activeAnimFxInfoList.push_back({entityId, &set, engine::Clock::Time() + delayTime, play});
}

void AnimationFxManager::ReleaseAnimFxSetData(AnimationFxSetData& data, bool removeImmediately) {
    // `data` is emptied first, so releasing it a second time finds nothing left to end.
    const AnimationFxSetData ended = std::exchange(data, {});
    for (const std::int32_t effect : ended.fxIDList)
        AttachedFxManager::GetInstance().DestoryAttachedFxEx(effect, removeImmediately);
    for (const std::int64_t sound : ended.audioIDList) {
        if (removeImmediately)
            SoundManager::GetInstance().StopSoundRecoverSceneMusic(sound);
        else
            SoundManager::GetInstance().DelayStopSound(sound);
    }
}

std::vector<std::int64_t> AnimationFxManager::PlayAudioByAnimationID(std::int32_t entityId, const Set& set,
                                                                     bool force_play) {
    const bool isUser = force_play || EntityManager::GetInstance().IsUserEntity(entityId);
    std::vector<std::int64_t> sounds;
    for (const ConfAudio& sound : set.audioid_list())
        sounds.push_back(SoundManager::GetInstance().PlaySound(sound, isUser));
    return sounds;
}

std::vector<std::int64_t> AnimationFxManager::PlayAudioByAnimationID(std::int32_t entityId, std::int32_t animationFxId,
                                                                     bool force_play) {
    const ConfAnimationFxSet* const set = SetOf(animationFxId);
    return set ? PlayAudioByAnimationID(entityId, *set, force_play) : std::vector<std::int64_t>();
}

// The newest first. What they start may add more, which then wait for the next frame.
void AnimationFxManager::OnUpdate(float /*frameTime*/) {
    const double now = engine::Clock::Time();
    // Those still waiting move to the front in their old order. At time 10, end times 12, 9, 11
    // and 10 become 12, 11 and then 9, 10: the last two are due, and 10 plays before 9.
    const auto due = std::stable_partition(m_activeAnimFxInfoList.begin(), m_activeAnimFxInfoList.end(),
                                           [now](const AnimationFxInfo& info) { return info.endTime > now; });
    // A copy, taken out of the list before playing: an addition during playback could reallocate
    // the list and break the iteration.
    const std::vector<AnimationFxInfo> playing(due, m_activeAnimFxInfoList.end());
    m_activeAnimFxInfoList.erase(due, m_activeAnimFxInfoList.end());
    std::for_each(playing.rbegin(), playing.rend(), [this](const AnimationFxInfo& info) {
        PlayAnimationFxSet(info.entityID, *info.animationFx, info.play);
    });
}

}

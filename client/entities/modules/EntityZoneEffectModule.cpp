/*
 * Chooses the sound and the effect of a character's steps from the present animation and ground
 * tag. A body registered here reports its steps to OnAnimationEventNotify, which plays a sound and
 * hands the effect to AddStateFx; ChangeZone exchanges the effect between steps. Both search the
 * same record, which is kept until ResetZoneEffectInfo drops it.
 */
#include "client/entities/modules/EntityZoneEffectModule.h"

#include "client/characters/effects/AttachedFxManager.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/utilities/CommonUtilities.h"
#include "client/entities/kinds/CharacterEntity.h"
#include "client/entities/modules/MountModule.h"
#include "client/platform/media/SoundManager.h"
#include "schema/codec/Records.h"
#include "schema/config/zone_effect.pb.h"

namespace Ombrin {

using namespace Common::Config;
using Common::AttachedFxManager;

const CfgZoneStateEffect* EntityZoneEffectModule::Record() {
    // The optional tells "not looked up yet" from "looked up and not there": a null result is kept
    // too, so a missing record isn't searched for again. It also keeps the choice between rider
    // and mount, so it has to be reset when that changes.
    if (m_confZoneStateEffect)
        return *m_confZoneStateEffect;
    m_confZoneStateEffect = Common::FindSheet<CfgZoneStateEffect>(
        m_mainEntity.isRiding() ? m_mainEntity.mountModule().zoneEffectID() : m_mainEntity.zoneEffectID());
    return *m_confZoneStateEffect;
}

const CfgStateEffect* EntityZoneEffectModule::StateEffect(const std::string& animation) {
    const CfgZoneStateEffect* const record = animation.empty() ? nullptr : Record();
    return record ? FindFirst(record->state_effect(), &CfgStateEffect::name, animation) : nullptr;
}

void EntityZoneEffectModule::ChangeZone(const std::string& zoneTag) {
    if (zoneTag == m_curZoneTag)
        return;
    m_curZoneTag = zoneTag;
    // Before the first step the animation name is empty, which gives no steps and thus effect 0.
    // The sound is left to the next step.
    const CfgStateEffect* const steps = StateEffect(m_curAnimName);
    const CfgZoneEffect* const zone = steps ? FindFirst(steps->zone(), &CfgZoneEffect::name, zoneTag) : nullptr;
    AddStateFx(zone ? zone->effect_id() : 0);
}

void EntityZoneEffectModule::ResetZoneEffectInfo() {
    m_confZoneStateEffect.reset();
    // Removed with a time of 0, whereas AddStateFx gives the old effect its configured remove
    // time.
    AttachedFxManager::GetInstance().DestoryAttachedFx(std::exchange(m_attachEffectRuntimeID, 0), 0);
    // Otherwise AddStateFx would take the same effect for one still running and not attach it
    // again.
    m_currentEffectID = 0;
}

void EntityZoneEffectModule::Clear() {
    // The reset alone keeps tag and animation, so that somebody who mounts still stands on the
    // same ground; here they are forgotten too.
    ResetZoneEffectInfo();
    SoundManager::GetInstance().StopSound(std::exchange(m_curSoundID, 0));
    m_curZoneTag = DEF_ZONE_TAG;
    m_curAnimName.clear();
}

void EntityZoneEffectModule::RegisterAniEvent(Common::ActorInstance& body) {
    constexpr float FramesPerSecond = 30;
    // Set even if there is no record; the handler tests for that itself.
    body.SetAnimationEventNotify(engine::Bind<&EntityZoneEffectModule::OnAnimationEventNotify>(this));
    const CfgZoneStateEffect* const record = Record();
    if (!record)
        return;
    for (const CfgStateEffect& steps : record->state_effect()) {
        // The sheet counts in frames: a start of 15 becomes 0.5 seconds. Steps with neither a
        // start nor an interval are not registered.
        if (steps.eventstarttime() > 0 || steps.eventloopinterval() > 0)
            body.RegisterAniEvent(steps.name(), static_cast<float>(steps.eventstarttime()) / FramesPerSecond,
                                  static_cast<float>(steps.eventloopinterval()) / FramesPerSecond);
    }
}

void EntityZoneEffectModule::OnAnimationEventNotify(const std::string& animation) {
    if (animation.empty() || !Record())
        return;
    m_curAnimName = animation;
    // The last step's sound ends even if this one has none, and the id goes to 0 so that it isn't
    // stopped twice.
    SoundManager::GetInstance().StopSound(std::exchange(m_curSoundID, 0));
    const CfgStateEffect* const steps = StateEffect(animation);
    const CfgZoneEffect* const zone = steps ? FindFirst(steps->zone(), &CfgZoneEffect::name, m_curZoneTag) : nullptr;
    if (zone && !zone->audio().empty()) {
        // One sound is drawn from the list, which therefore must not be empty. An entry of 0 or
        // below is silence.
        const std::int32_t sound = zone->audio(ExtensionMethods::RandomIndex(zone->audio()));
        if (sound > 0)
            m_curSoundID = SoundManager::GetInstance().PlaySound(sound);
    }
    AddStateFx(zone ? zone->effect_id() : 0);
}

void EntityZoneEffectModule::AddStateFx(std::int32_t effectID) {
    constexpr float UsualRemoveTime = 1000;
    // Steps that repeat on the same ground let the running effect go on instead of starting it
    // anew.
    if (effectID == m_currentEffectID)
        return;
    const CfgZoneStateEffect* const record = Record();
    const float removeTime =
        record && record->effect_remove_time() > 0 ? record->effect_remove_time() : UsualRemoveTime;
    if (m_attachEffectRuntimeID != 0)
        AttachedFxManager::GetInstance().DestoryAttachedFx(std::exchange(m_attachEffectRuntimeID, 0), removeTime);
    m_currentEffectID = effectID;
    if (const engine::Ref<Common::ActorInstance> body = m_mainEntity.curInstance())
        m_attachEffectRuntimeID =
            AttachedFxManager::GetInstance().AddFxByEffectID4Actor(effectID, body, {Common::EFxType::EFx_Static});
}

}

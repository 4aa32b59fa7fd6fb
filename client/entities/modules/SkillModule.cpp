/*
 * Plays the presentation of a cast from configuration records. PlaySkillExpress ends the previous
 * skill, notes the start and lets Fill collect the wanted entries into tracks. OnUpdate then takes
 * out whatever has reached its delay and hands it to the animator or to the effect, sound and
 * interface managers. When the four tracks other than screen effects are empty, End returns the
 * character to standing. SetEntitySkillCast works apart from this and keeps what is needed for a
 * later flight effect.
 */
#include "client/entities/modules/SkillModule.h"

#include "client/characters/effects/AttachedFxManager.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/neighbours/FightDisplay.h"
#include "client/entities/combat/SpecialEffectManager.h"
#include "client/entities/kinds/CharacterEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/BuffModule.h"
#include "client/entities/modules/SkillCDModule.h"
#include "client/entities/modules/UseSkillModule.h"
#include "client/platform/media/SoundManager.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/input/PowerSaving.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using namespace Common::Config;
using Common::FindSheet;
using engine::Clock;
using engine::Vector3;

void SkillModule::SetEntitySkillCast(std::int32_t logicId) {
    // Emptied first, so that a skill without a record or a flight leaves no older one behind.
    m_cast = {};
    const auto* const skill = FindSheet<CfgSkillLogicSheet>(logicId);
    if (!skill)
        return;
    m_ownerEntity.OnRestMount();
    const auto* const show = FindSheet<CfgSkillExpressSheet>(skill->skill_show_id());
    // The cast time is in milliseconds: 1500 ends 1.5 seconds from now. The flight points into the
    // sheet's record and is not a copy.
    if (show && show->fly_animationfx().use())
        m_cast = {logicId, Clock::Time() + skill->cast_time() / 1000.0, &show->fly_animationfx()};
}

void SkillModule::PlaySkillExpress(std::int32_t skillLogicId, std::int32_t skillExpressId,
                                   std::int32_t main_target_id) {
    constexpr int MovingBreaksIt = 1;
    m_mainTargetID = main_target_id;
    // Set even when a record is missing. UseSkillModule measures from it how long a cast may last.
    startTime = Clock::Time();
    const auto* const skill = FindSheet<CfgSkillLogicSheet>(skillLogicId);
    const auto* const expression = FindSheet<CfgSkillExpressSheet>(skillExpressId);
    if (!skill || !expression)
        return;
    // Has to come before the new values, because it resets the skill id and the casting flag.
    End();
    m_SkillLogicID = skillLogicId;
    mAllowBreakByMove = (skill->break_mask_player_action() & MovingBreaksIt) != 0;
    // Moved only once both records are found, so a cast without a presentation does not shift the
    // delays of entries still waiting from the one before.
    runTime = startTime;
    isCastingSkill = true;
    // Added as seconds, whereas the delays of the entries are milliseconds. A record without this
    // time leaves an earlier pending one in place.
    if (expression->refresh_zhanhun_time() > 0)
        m_zhanHunRefTime = startTime + expression->refresh_zhanhun_time();
    // End leaves the tracks alone, so entries of the previous skill are dropped here.
    m_tracks = {};
    Fill(*expression);
}

void SkillModule::Fill(const CfgSkillExpressSheet& expression) {
    // Tracks hold pointers into the record, in its order, and TakeDue removes them from the track
    // without touching the record.
    const auto add = [](auto& track, const auto& entries, auto isWanted) {
        for (const auto& entry : entries) {
            if (isWanted(entry))
                track.push_back(&entry);
        }
    };
    const auto all = [](const auto&) { return true; };
    const bool isFake = m_ownerEntity.isUseFake();
    if (!isFake)
        add(m_tracks.animations, expression.ani_list(), all);
    // Power saving leaves nothing but the animations.
    if (PowerSaving::IsPowerSaving())
        return;
    if (!isFake) {
        add(m_tracks.effects, expression.effect_list(), [](const auto& entry) { return entry.has_effect(); });
        add(m_tracks.sounds, expression.audio_list(),
            [this](const auto& entry) { return entry.has_audio() && IsHeard(entry); });
    }
    // Special effects and screen effects are for users and NPCs, even when they are shown as a
    // fake.
    if (!m_ownerEntity.IsUser() && !m_ownerEntity.IsNpc())
        return;
    add(m_tracks.specials, expression.spec_list(), all);
    if (!s_EnabelSkillUIEffect)
        return;
    add(m_tracks.screenEffects, expression.uieffect_list(), [this](const CfgSExpressUIEffect& entry) {
        // An entry without an effect record is dropped here, which is why PlayScreenEffects can
        // use the record without a check. One that needs a main target is dropped when there is
        // none.
        const auto* const effect = FindSheet<CfgSkillUIEffect>(entry.ui_effect_id());
        return effect && (!effect->need_main() || m_mainTargetID > 0);
    });
}

bool SkillModule::IsHeard(const CfgSExpressAudio& sound) const {
    if (sound.unimportant() && !m_ownerEntity.IsMyEntity())
        return false;
    // 0 is heard from every occupation, another number from that one alone.
    return sound.audio_occu() == 0 || sound.audio_occu() == m_ownerEntity.audioOccupation();
}

// The caller starts `place` at 0 for each track and calls until null comes back.
template <class Entry>
const Entry* SkillModule::TakeDue(std::vector<const Entry*>& track, std::size_t& place) const {
    const double elapsed = (Clock::Time() - runTime) * 1000;
    // Delays need not be sorted. With 0, 500 and 200 after 300 milliseconds, the first call takes
    // 0, the second steps over 500 and takes 200, and 500 stays for a later update.
    while (place < track.size() && elapsed < track[place]->delay())
        ++place;
    if (place >= track.size())
        return nullptr;
    const Entry* const due = track[place];
    // Erasing moves the next entry to `place`, so it must not be advanced as well.
    track.erase(track.begin() + static_cast<std::ptrdiff_t>(place));
    return due;
}

void SkillModule::OnUpdate(float /*deltaTime*/) {
    // Stands before the check of the skill id because the look may be due after the presentation
    // has ended. The tracks go on with the next update.
    if (m_zhanHunRefTime && Clock::Time() > *m_zhanHunRefTime) {
        m_zhanHunRefTime.reset();
        m_ownerEntity.ChangeXpMode();
        return;
    }
    if (m_SkillLogicID <= 0)
        return;

    const std::int32_t id = m_ownerEntity.entityID();
    std::size_t place = 0;
    while (const CfgSExpressAni* const entry = TakeDue(m_tracks.animations, place)) {
        m_ownerEntity.stateManager().animator().SetState(
            {.state = static_cast<EAniStateType>(entry->statetype()),
             .force = true,
             .allowMove = static_cast<EAllowMoveType>(entry->allow_move_type()),
             .duration = entry->duration() / 1000,
             .speed = entry->speed()});
    }
    place = 0;
    // Dropped for good, not put off until the setting changes.
    if (Common::FxManager::s_FrameSkillFake && !m_ownerEntity.IsUser() && !m_ownerEntity.IsNpc())
        m_tracks.effects.clear();
    while (const CfgSExpressEffect* const entry = TakeDue(m_tracks.effects, place)) {
        Common::AttachedFxManager::GetInstance().AddFxByConfEffect4EntityByID(entry->effect(), id,
                                                                              {.cause = Common::FxCause::Skill});
    }
    place = 0;
    while (const CfgSExpressAudio* const entry = TakeDue(m_tracks.sounds, place))
        SoundManager::GetInstance().PlaySound(entry->audio(), m_ownerEntity.IsUser());
    place = 0;
    while (const CfgSExpressSpec* const entry = TakeDue(m_tracks.specials, place))
        SpecialEffectManager::GetInstance().PlaySpecialEffect(id, entry->speciaid());
    PlayScreenEffects();
    // Screen effects don't keep the skill open. Once End has set the id to 0, OnUpdate no longer
    // reaches them.
    if (m_tracks.animations.empty() && m_tracks.effects.empty() && m_tracks.sounds.empty() && m_tracks.specials.empty())
        End();
}

// One a frame, so that they don't cover one another; those that belong to a target come together.
void SkillModule::PlayScreenEffects() {
    constexpr int WindowLayer = 1, TurnedToTarget = 1;
    std::size_t place = 0;
    while (const CfgSExpressUIEffect* const entry = TakeDue(m_tracks.screenEffects, place)) {
        const auto* const effect = FindSheet<CfgSkillUIEffect>(entry->ui_effect_id());
        // The entry has already left the track, so an open window swallows it, while later ones
        // still wait.
        if (FightDisplay::Get().IsPanelLayerVisible(WindowLayer))
            return;
        constexpr bool IsQueued = false, ObeysSettings = false;
        engine::ValueList arguments{effect->fx_name(), IsQueued, ObeysSettings, effect->offset_x(), effect->offset_y()};
        const bool isTurned = effect->need_main() && effect->main_oper() == TurnedToTarget;
        // A turned effect gives up its offsets and gets the angle as an additional argument.
        if (isTurned)
            arguments = {effect->fx_name(), IsQueued, ObeysSettings, 0, 0, AngleToTarget()};
        Common::ClientEvent::ClientEventManager::Raise(Common::ClientEvent::CE_ScreenUIEffect, std::move(arguments));
        // An effect that needs a main target but is not turned lets the loop go on to the next due
        // entry.
        if (isTurned || !effect->need_main())
            return;
    }
}

// From the way to the main target to where the camera looks.
float SkillModule::AngleToTarget() const {
    const BaseEntity* const target = FindEntity(m_mainTargetID);
    const std::optional<Vector3> camera = CameraControl::ViewDirection();
    if (!target || !camera)
        return 0;
    const Vector3 way = target->position() - m_ownerEntity.position();
    // Height is left out, so a target on a slope does not change the angle.
    const Vector3 from = engine::Normalized(Vector3(way.x, 0, way.z));
    const Vector3 to = engine::Normalized(Vector3(camera->x, 0, camera->z));
    const float angle = engine::AngleBetween(from, to);
    // The angle itself has no sign; the cross product supplies it. With the way along z and the
    // camera along x it points up, and the angle stays positive.
    return engine::Dot(engine::Cross(from, to), engine::Up) >= 0 ? angle : -angle;
}

bool SkillModule::TryBreakSkillByMove() {
    UseSkillModule* const skills = m_ownerEntity.useSkillModule();
    if (!isCastingSkill || !skills || !mAllowBreakByMove)
        return false;
    // Moving can't cut a cast short while the common cooldown or stiffness runs, or while the
    // character could not move anyway.
    if (skills->IsInCommonCDStaus() || m_ownerEntity.skillCDModule().IsInYingZhiCD() ||
        !m_ownerEntity.buffModule().IsCanMove() || m_ownerEntity.isControlled())
        return false;
    End();
    // End asks for standing without force; here the running animation has to give way.
    Stand(true);
    skills->EndClientShowCD();
    return true;
}

void SkillModule::Stand(bool force) {
    m_ownerEntity.stateManager().animator().SetState({EAniStateType::ZhanLi, force});
}

void SkillModule::End() {
    // Without a shown skill the animator is left alone, so ending twice does not disturb another
    // state.
    if (m_SkillLogicID == 0) {
        mAllowBreakByMove = false;
        return;
    }
    SetZhanLiState();
    m_SkillLogicID = 0;
    isCastingSkill = false;
}

void SkillModule::Clear() {
    // Comes first, since it needs the skill id to know whether the character has to return to
    // standing.
    End();
    m_cast = {};
    m_tracks = {};
    m_mainTargetID = 0;
    m_zhanHunRefTime.reset();
    isCastingSkill = mAllowBreakByMove = false;
    startTime = runTime = 0;
}

}

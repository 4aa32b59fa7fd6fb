/*
 * Lets a wing model come and go: shown and hidden phases of random length take turns, with an
 * alpha fade at each change. DoUpdate drives it: the phase timer flips the state and starts a
 * fade, a finished fade-out switches the object off, and the birth step passes from the appearing
 * animation to the standing one. InitAnim has to supply both the model and the client record
 * first; until then DoUpdate returns at once.
 */
#include "client/characters/models/WingInstanceManager.h"

#include "client/characters/actors/ActorManager.h"
#include "client/characters/models/LingqiManager.h"
#include "engine/base/Random.h"
#include "schema/codec/Records.h"

namespace Ombrin {

void WingInstanceManager::InitAnim(const Wing& wingInstance, const Common::Config::CfgWingSheet* cfgWingSheet) {
    m_wing = wingInstance;
    m_info = OMBRIN_PRESENT(cfgWingSheet, client_info);
    if (m_info)
        m_phaseLeft = PhaseLength();
}

// Reads m_info unchecked, so each caller makes sure of it first.
float WingInstanceManager::PhaseLength() const {
    return m_isShown ? engine::Random::Range(m_info->min_show_time(), m_info->max_show_time())
                     : engine::Random::Range(m_info->min_hide_time(), m_info->max_hide_time());
}

void WingInstanceManager::ChangeShowAlphaState(bool comesAndGoes) {
    // Without a model the && stops before the exchange, so the new value isn't stored either.
    if (m_wing && std::exchange(m_comesAndGoes, comesAndGoes) != comesAndGoes)
        ResetAnim();
}

void WingInstanceManager::DoUpdate(float frameTime) {
    if (!m_wing || !m_info)
        return;
    if (m_comesAndGoes) {
        StepPhase(frameTime);
        StepFade(frameTime);
    }
    StepBirth();
    if (m_awayLeft > 0 && (m_awayLeft -= frameTime) <= 0)
        ResetAnim();
}

void WingInstanceManager::StepPhase(float seconds) {
    m_phaseLeft -= seconds;
    if (m_phaseLeft > 0)
        return;
    m_isShown = !m_isShown;
    m_phaseLeft = PhaseLength();
    m_fade = Fade{m_isShown};
    if (!m_isShown)
        return;
    ShowWing(true);
    // Has to come after ShowWing, which starts the standing animation itself.
    Play(LingqiManager::WingBornAnim(), true);
    m_isBeingBorn = m_isJustBorn = true;
}

void WingInstanceManager::StepFade(float seconds) {
    if (!m_fade)
        return;
    m_fade->seconds += seconds;
    const float length = m_fade->isAppearing ? m_info->appear_anim_time() : m_info->disappear_anim_time();
    // A fade of 2 seconds that has run for 0.5 gives 0.25: alpha 0.25 when appearing, 0.75 when
    // disappearing. A length of 0 ends the fade in its first step.
    const float part = length > 0 ? engine::Clamp01(m_fade->seconds / length) : 1.0f;
    m_wing->PlayAlphaEffect(m_fade->isAppearing ? part : 1 - part);
    if (part < 1)
        return;
    if (!m_fade->isAppearing) {
        ShowWing(false);
        m_awayLeft = MostSecondsAway;
    }
    m_fade.reset();
}

void WingInstanceManager::StepBirth() {
    // StepPhase runs earlier in the same DoUpdate, so the first call after a birth merely clears
    // m_isJustBorn.
    if (!m_isBeingBorn || std::exchange(m_isJustBorn, false) || !m_wing->IsAnimationPlayEnd())
        return;
    m_isBeingBorn = false;
    Play(LingqiManager::WingStandAnim(), false);
}

void WingInstanceManager::ResetAnim() {
    m_fade.reset();
    m_awayLeft = 0;
    m_isShown = true;
    if (m_info)
        m_phaseLeft = PhaseLength();
    m_wing->PlayAlphaEffect(1);
    ShowWing(true);
}

void WingInstanceManager::ShowWing(bool isShown) {
    m_wing->GetObject().SetActive(isShown);
    if (isShown)
        Play(LingqiManager::WingStandAnim(), false);
}

void WingInstanceManager::Play(const std::string& animation, bool restart) {
    m_wing->PlayAnimation(animation, {.restart = restart});
}

void WingInstanceManager::Clear() {
    Common::ActorManager::GetInstance().RemoveActorInstance(std::exchange(m_wing, nullptr));
    m_info = nullptr;
    m_comesAndGoes = true;
    m_isShown = m_isBeingBorn = m_isJustBorn = false;
    m_phaseLeft = m_awayLeft = 0;
    m_fade.reset();
}

}

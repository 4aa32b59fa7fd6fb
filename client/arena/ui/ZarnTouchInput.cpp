/*
 * Runs the player's touch controls. EachFrame passes the stick's value to the player, tells the
 * scene host when he starts or stops running, and counts either the cooldown or the wait for the
 * ready effect. Firing starts the cooldown; its end may arm that wait, and the next shot calls it
 * off. While the arena is paused, or its player is gone or destroyed, none of these clocks run.
 */
#include "client/arena/ui/ZarnTouchInput.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/host/UIMiniGameScene.h"
#include "client/arena/stage/GameControl.h"
#include "client/arena/ui/UIMainControl.h"
#include "engine/base/Format.h"
#include "engine/frame/Clock.h"

namespace Vortak_UI {

using engine::Ref;
using Vortak::ArenaContext;

void ZarnTouchInput::EachFrame() {
    const Ref<Vortak::UnitPlayer> player = ArenaContext::Get().Player();
    if (player && player->IsDestroyed()) {
        // He lies there, and stands when he is back.
        m_isHeroRunning = false;
        return;
    }
    if (ArenaContext::Get().IsPaused() || !player)
        return;
    if (joystickMove && joystickMove->GetMagnitude() > 0)
        player->Move(joystickMove->GetValue(), false);
    // Keys move him too.
    ShowHero(player->GetVelocity() > 0);
    const float seconds = engine::Clock::FrameTime();
    if (m_isCoolingDown)
        CoolDown(seconds);
    else if (m_fxUpdateTime)
        TellReady(seconds);
}

void ZarnTouchInput::ShowHero(bool isRunning) {
    // Asks for an animation only when the state changes, so that it isn't started anew each frame.
    if (std::exchange(m_isHeroRunning, isRunning) == isRunning)
        return;
    if (const auto host = GetObject().GetComponentInParents<Vortak::UIMiniGameScene>())
        host->PlayerPlayAni(isRunning ? Ombrin::EAniStateType::Pao : Ombrin::EAniStateType::ZhanLi);
}

// StartOver leaves 0 seconds with the cooldown on, so the first call goes straight to the end and
// clears the button.
void ZarnTouchInput::CoolDown(float seconds) {
    m_cdTime = std::max(0.0f, m_cdTime - seconds);
    m_updateTime -= seconds;
    if (buttonCDImage)
        buttonCDImage->SetFillAmount(m_cdTime > 0 ? m_cdTime / m_cdMaxTime : 0);
    if (m_cdTime > 0 && m_updateTime <= 0)
        ShowSeconds();
    if (m_cdTime > 0)
        return;
    m_isCoolingDown = false;
    if (buttonCDText)
        buttonCDText->SetText("");
    const auto host = GetObject().GetComponentInParents<Vortak::UIMiniGameScene>();
    // With an fxTime of 0 the optional is still set, so TellReady plays the effect at its next
    // call.
    if (host && fxLevel >= host->m_CurLvId())
        m_fxUpdateTime = static_cast<float>(fxTime);
}

void ZarnTouchInput::ShowSeconds() {
    m_updateTime = 1;
    if (buttonCDText)
        buttonCDText->SetText(engine::Format("{0:F0}", m_cdTime));
}

// Needs m_fxUpdateTime to be set, which EachFrame checks.
void ZarnTouchInput::TellReady(float seconds) {
    *m_fxUpdateTime -= seconds;
    if (*m_fxUpdateTime > 0)
        return;
    m_fxUpdateTime.reset();
    if (uiFxController)
        uiFxController->Play(true);
}

void ZarnTouchInput::OnSkillFireButton() {
    const Ref<Vortak::UnitPlayer> player = ArenaContext::Get().Player();
    if (ArenaContext::Get().IsPaused() || !player || player->IsDestroyed() || m_isCoolingDown)
        return;
    // Made at the first shot and kept until StartOver, so a later change of activeSkillId has no
    // effect before that. Without a valid id the press does nothing and the next one tries again.
    if (!m_ability) {
        const int skill = ArenaContext::Get().control->activeSkillId;
        m_ability = skill > 0 ? ArenaContext::Get().Abilities().CloneItem(skill) : nullptr;
        if (!m_ability)
            return;
        m_ability->Init(*player);
    }
    player->LaunchAbility(*m_ability);
    // Both are equal here, so the image starts full: with 8 seconds, 6 left show 0.75 of it.
    m_cdTime = m_cdMaxTime = m_ability->GetCooldown();
    m_isCoolingDown = true;
    ShowSeconds();
    m_fxUpdateTime.reset();
    if (buttonCDImage)
        buttonCDImage->SetFillAmount(1);
    if (uiFxController)
        uiFxController->Stop();
}

void ZarnTouchInput::OnMenuButton() {
    if (const auto control = GetObject().GetComponentInParents<UIMainControl>())
        control->TogglePause();
}

void ZarnTouchInput::StartOver() {
    m_ability.reset();
    m_isHeroRunning = false;
    m_fxUpdateTime.reset();
    m_isCoolingDown = true;
    m_cdTime = 0;
    Put(true);
}

void ZarnTouchInput::Fields(engine::FieldList& fields) {
    fields.Add("joystickMove", &ZarnTouchInput::joystickMove);
    fields.Add("buttonCDImage", &ZarnTouchInput::buttonCDImage);
    fields.Add("buttonCDText", &ZarnTouchInput::buttonCDText);
    fields.Add("uiFxController", &ZarnTouchInput::uiFxController);
    fields.Add("fxLevel", &ZarnTouchInput::fxLevel);
    fields.Add("fxTime", &ZarnTouchInput::fxTime);
    fields.Operation("OnSkillFireButton", &ZarnTouchInput::OnSkillFireButton);
    fields.Operation("OnMenuButton", &ZarnTouchInput::OnMenuButton);
}

}

/*
 * Shows the skills of the bar and the flying button, and counts down their waits. TakeSlot takes
 * the skill of a slot and Refresh spreads its data over the child parts; Created has to run
 * before, as it looks those parts up. From then on EachFrame lets CooldownFace::Follow draw the
 * wait and clears the face in the first frame after it. UIFlySkillItem does the same with an id
 * and a length handed in through SetCD.
 */
#include "client/ui/game/hud/SkillButtons.h"

#include <charconv>

#include "client/characters/models/LingqiManager.h"
#include "client/config/CurrentScene.h"
#include "client/config/SheetCfgManager.h"
#include "client/config/StaticStringManager.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/entities/combat/FightSettingConfigManager.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/SkillCDModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "engine/frame/Clock.h"
#include "schema/config/static_string.pb.h"

namespace Ombrin {

using Common::Config::CfgSkillSheet;
using engine::Clock;
using engine::Object;
using engine::Ref;

namespace {

// Seconds are written anew so often.
constexpr int FramesOfText = 10;
// The pointer leads into the player's entity, so it is fetched for each use and not stored. Null
// means that there is no player now.
const SkillCDModule* Cooldowns() {
    const UserEntity* const user = FindUser();
    return user ? &user->skillCDModule() : nullptr;
}

}

// Fixed notation rounds: 12.4 gives "12" and 1.6 gives "2". From 1 downwards one decimal is kept,
// so exactly 1 gives "1.0".
std::string CooldownFace::TextOf(double seconds) {
    std::array<char, 32> text{};
    const auto end =
        std::to_chars(text.begin(), text.end(), seconds, std::chars_format::fixed, seconds > 1 ? 0 : 1).ptr;
    return {text.begin(), end};
}

// False when the cooldown is over and also when there is no player. The face is left untouched
// then, so clearing it with Hide is up to the caller.
bool CooldownFace::Follow(std::int32_t cooldown, float seconds, bool writesText) const {
    const SkillCDModule* const cooldowns = Cooldowns();
    if (!cooldowns || !cooldowns->IsInCDStatus(cooldown))
        return false;
    // GetSkillCD serves as the moment of the end on the game's clock: an end at 105 with the clock
    // at 102 leaves 3.
    const double left = cooldowns->GetSkillCD(cooldown) - Clock::Time();
    ObjectCommonUtils::SetActive(m_image, true);
    // The fill is the share still to wait, so 3 seconds left of 12 give 0.25. The test keeps a
    // length of 0 from being a divisor.
    if (m_image)
        m_image->SetFillAmount(seconds > 0 ? static_cast<float>(left) / seconds : 0);
    if (m_text && writesText)
        m_text->SetText(TextOf(left));
    return true;
}

// The text is emptied but its object stays active, because Follow activates just the image and
// then writes into the text.
void CooldownFace::Hide() const {
    if (m_image)
        m_image->SetFillAmount(0);
    ObjectCommonUtils::SetActive(m_image, false);
    if (m_text)
        m_text->SetText({});
}

void UISkillBarItem::Created() {
    const Ref<Object> self = GetObject();
    const auto find = [&]<class T>(Ref<T>& part, std::string_view path) {
        part = ObjectCommonUtils::GetChildComponent<T>(self, path);
    };
    m_skillBtnObj = ObjectCommonUtils::GetChild(self, "Button");
    find(m_icon, "Button/icon");
    find(m_lockImage, "Button/lock_image");
    find(m_lockLevel, "Button/lock_level");
    find(m_uiText, "Button/ui_text");
    find(m_uiTextBg, "Button/ui_text_bg");
    find(m_uiParticleController, "Button/ui_effect");
    m_cooldown = {ObjectCommonUtils::GetChildComponent<engine::Image>(self, "Button/cd_image"),
                  ObjectCommonUtils::GetChildComponent<engine::Text>(self, "Button/cd_time")};
}

// An empty slot leaves the former m_cd_ID and m_cooldownSeconds in place. They mean something only
// while m_skillData has a value, which IsInCD and EachFrame test before using them.
void UISkillBarItem::TakeSlot(int slot) {
    m_skillData = SkillSlotMgr::GetInstance().GetSkillDataBySlot(EntityManager::GetInstance().userEntityID(), slot);
    GetObject().SetActive(m_skillData.has_value());
    if (m_skillData)
        Refresh();
}

// Reads m_skillData without a test, so call it only when there is a skill, as TakeSlot does.
void UISkillBarItem::Refresh() {
    m_cd_ID = m_skillData->GetCDId();
    // Follow divides seconds by this length, hence the change of unit: 8000 becomes 8.
    m_cooldownSeconds = m_skillData->GetCDTime() / 1000;
    ObjectCommonUtils::SetActive(m_skillBtnObj, m_skillData->IsShowSkillIcon());
    ShowIcon(m_skillData->GetIcon());
    const std::string text = m_skillData->GetUIText(), background = m_skillData->GetUITextBg();
    if (m_uiText)
        m_uiText->SetText(text);
    ObjectCommonUtils::SetActive(m_uiText, !text.empty());
    if (m_uiTextBg)
        m_uiTextBg->SetSprite(background);
    ObjectCommonUtils::SetActive(m_uiTextBg, !background.empty());
    ObjectCommonUtils::SetActive(m_lockImage, false);
    ObjectCommonUtils::SetActive(m_lockLevel, false);
    if (m_lockLevel)
        m_lockLevel->SetText({});
    // Clears a face left by the former skill. If the new one is waiting, the next EachFrame draws
    // it.
    if (!m_skillData->IsCD())
        m_cooldown.Hide();
}

void UISkillBarItem::ShowIcon(const std::string& icon) const {
    if (m_icon && !icon.empty())
        m_icon->SetIcon(icon);
    ObjectCommonUtils::SetActive(m_icon, !icon.empty());
}

// Shows the icon of the locked wing skill to a player of sufficient level whose slot is empty.
// m_skillData stays empty, so HasSkill is still false and EachFrame follows no cooldown.
void UISkillBarItem::RefreshWingSkill() {
    const UserEntity* const user = FindUser();
    // Comes first because it hides the item even when it holds a skill. Such an item is shown
    // again by TakeSlot, not by the lines below.
    if (CurrentScene().forbid_wing_skill() || (user && user->IsTransform())) {
        GetObject().SetActive(false);
        return;
    }
    const auto* const locked = Common::FindSheet<CfgSkillSheet>(LingqiManager::WingSkillLockSkillID());
    if (m_skillData || CallLuaMethodManager::GetUserLevel() < LingqiManager::WingSkillOpenLevel() || !locked ||
        !locked->has_ui_info())
        return;
    ObjectCommonUtils::SetActive(m_skillBtnObj, true);
    ShowIcon(locked->ui_info().icon());
    m_cooldown.Hide();
    GetObject().SetActive(true);
}

// Asking has an effect: each call that returns true also raises the prompt, so ask once for a
// press.
bool UISkillBarItem::IsLocked() const {
    if (!m_lockImage || !m_lockImage->GetObject().IsActiveInScene())
        return false;
    const std::string text =
        Common::StaticStringManager::GetStaticString(Common::Config::static_string_skill, "SKILL_Not_Unlock");
    Common::ClientEvent::ClientEventManager::Raise(Common::ClientEvent::CE_PromptInfomation, {text});
    return true;
}

// Without a player the answer is true, as if waiting; with a player but no skill it is false.
bool UISkillBarItem::IsInCD() const {
    const SkillCDModule* const cooldowns = Cooldowns();
    return !cooldowns || (m_skillData && cooldowns->IsInCDStatus(m_cd_ID));
}

void UISkillBarItem::EachFrame() {
    // Follow returns false for a missing player too. Without this test, losing the player in the
    // middle of a wait would look like its end and play the effect.
    if (!m_skillData || !Cooldowns())
        return;
    // The flag is up while the wait runs, and the exchange lowers it, so HideCDShow runs once for
    // a wait. The fill moves in each of these frames, the seconds only when the frame number
    // divides by FramesOfText.
    if (m_cooldown.Follow(m_cd_ID, m_cooldownSeconds, Clock::Frame() % FramesOfText == 0))
        m_isNeedPlayCDEffect = true;
    else if (std::exchange(m_isNeedPlayCDEffect, false))
        HideCDShow();
}

void UISkillBarItem::HideCDShow() {
    const std::string effect = FightSettingConfigManager::GetInstance().cdEndEffect();
    if (m_uiParticleController && !effect.empty())
        m_uiParticleController->Play(effect);
    m_cooldown.Hide();
}

void UIFlySkillItem::Created() {
    const Ref<Object> self = GetObject();
    m_cooldown = {ObjectCommonUtils::GetChildComponent<engine::Image>(self, "cd_image"),
                  ObjectCommonUtils::GetChildComponent<engine::Text>(self, "cd_time")};
    m_cooldown.Hide();
}

void UIFlySkillItem::SetCD(std::int32_t id, float seconds) {
    m_cdId = id;
    m_maxCDTime = seconds;
}

void UIFlySkillItem::EachFrame() {
    if (!Cooldowns())
        return;
    // Here the seconds are written in each frame, and the end of the wait just clears the face,
    // without an effect.
    if (m_cooldown.Follow(m_cdId, m_maxCDTime, true))
        m_isNeedPlayCDEffect = true;
    else if (std::exchange(m_isNeedPlayCDEffect, false))
        m_cooldown.Hide();
}

}

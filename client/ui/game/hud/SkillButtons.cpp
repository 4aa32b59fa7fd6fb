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
const SkillCDModule* Cooldowns() {
    const UserEntity* const user = EntityManager::GetInstance().userEntity();
    return user ? &user->skillCDModule() : nullptr;
}

}

std::string CooldownFace::TextOf(double seconds) {
    std::array<char, 32> text{};
    const auto end =
        std::to_chars(text.begin(), text.end(), seconds, std::chars_format::fixed, seconds > 1 ? 0 : 1).ptr;
    return {text.begin(), end};
}

bool CooldownFace::Follow(std::int32_t cooldown, float seconds, bool writesText) const {
    const SkillCDModule* const cooldowns = Cooldowns();
    if (!cooldowns || !cooldowns->IsInCDStatus(cooldown))
        return false;
    const double left = cooldowns->GetSkillCD(cooldown) - Clock::Time();
    ObjectCommonUtils::SetActive(m_image, true);
    if (m_image)
        m_image->SetFillAmount(seconds > 0 ? static_cast<float>(left) / seconds : 0);
    if (m_text && writesText)
        m_text->SetText(TextOf(left));
    return true;
}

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
    m_SkillBtnObj = ObjectCommonUtils::GetChild(self, "Button");
    find(m_Icon, "Button/icon");
    find(m_LockImage, "Button/lock_image");
    find(m_LockLevel, "Button/lock_level");
    find(m_UIText, "Button/ui_text");
    find(m_UITextBg, "Button/ui_text_bg");
    find(m_UIParticleController, "Button/ui_effect");
    m_cooldown = {ObjectCommonUtils::GetChildComponent<engine::Image>(self, "Button/cd_image"),
                  ObjectCommonUtils::GetChildComponent<engine::Text>(self, "Button/cd_time")};
}

void UISkillBarItem::TakeSlot(int slot) {
    m_SkillData = SkillSlotMgr::GetInstance().GetSkillDataBySlot(EntityManager::GetInstance().userEntityID(), slot);
    GetObject().SetActive(m_SkillData.has_value());
    if (m_SkillData)
        Refresh();
}

void UISkillBarItem::Refresh() {
    m_CD_ID = m_SkillData->GetCDId();
    m_cooldownSeconds = m_SkillData->GetCDTime() / 1000;
    ObjectCommonUtils::SetActive(m_SkillBtnObj, m_SkillData->IsShowSkillIcon());
    ShowIcon(m_SkillData->GetIcon());
    const std::string text = m_SkillData->GetUIText(), background = m_SkillData->GetUITextBg();
    if (m_UIText)
        m_UIText->SetText(text);
    ObjectCommonUtils::SetActive(m_UIText, !text.empty());
    if (m_UITextBg)
        m_UITextBg->SetSprite(background);
    ObjectCommonUtils::SetActive(m_UITextBg, !background.empty());
    ObjectCommonUtils::SetActive(m_LockImage, false);
    ObjectCommonUtils::SetActive(m_LockLevel, false);
    if (m_LockLevel)
        m_LockLevel->SetText({});
    if (!m_SkillData->IsCD())
        m_cooldown.Hide();
}

void UISkillBarItem::ShowIcon(const std::string& icon) const {
    if (m_Icon && !icon.empty())
        m_Icon->SetIcon(icon);
    ObjectCommonUtils::SetActive(m_Icon, !icon.empty());
}

void UISkillBarItem::RefreshWingSkill() {
    const UserEntity* const user = EntityManager::GetInstance().userEntity();
    if (CurrentScene().forbid_wing_skill() || (user && user->IsTransform())) {
        GetObject().SetActive(false);
        return;
    }
    const auto* const locked = Common::FindSheet<CfgSkillSheet>(LingqiManager::WingSkillLockSkillID());
    if (m_SkillData || CallLuaMethodManager::GetUserLevel() < LingqiManager::WingSkillOpenLevel() || !locked ||
        !locked->has_ui_info())
        return;
    ObjectCommonUtils::SetActive(m_SkillBtnObj, true);
    ShowIcon(locked->ui_info().icon());
    m_cooldown.Hide();
    GetObject().SetActive(true);
}

bool UISkillBarItem::IsLocked() const {
    if (!m_LockImage || !m_LockImage->GetObject().IsActiveInScene())
        return false;
    const std::string text =
        Common::StaticStringManager::GetStaticString(Common::Config::static_string_skill, "SKILL_Not_Unlock");
    Common::ClientEvent::ClientEventManager::Raise(Common::ClientEvent::CE_PromptInfomation, {text});
    return true;
}

bool UISkillBarItem::IsInCD() const {
    const SkillCDModule* const cooldowns = Cooldowns();
    return !cooldowns || (m_SkillData && cooldowns->IsInCDStatus(m_CD_ID));
}

void UISkillBarItem::EachFrame() {
    if (!m_SkillData || !Cooldowns())
        return;
    if (m_cooldown.Follow(m_CD_ID, m_cooldownSeconds, Clock::Frame() % FramesOfText == 0))
        m_IsNeedPlayCDEffect = true;
    else if (std::exchange(m_IsNeedPlayCDEffect, false))
        HideCDShow();
}

void UISkillBarItem::HideCDShow() {
    const std::string effect = FightSettingConfigManager::GetInstance().cdEndEffect();
    if (m_UIParticleController && !effect.empty())
        m_UIParticleController->Play(effect);
    m_cooldown.Hide();
}

void UIFlySkillItem::Created() {
    const Ref<Object> self = GetObject();
    m_cooldown = {ObjectCommonUtils::GetChildComponent<engine::Image>(self, "cd_image"),
                  ObjectCommonUtils::GetChildComponent<engine::Text>(self, "cd_time")};
    m_cooldown.Hide();
}

void UIFlySkillItem::SetCD(std::int32_t id, float seconds) {
    m_CDId = id;
    m_MaxCDTime = seconds;
}

void UIFlySkillItem::EachFrame() {
    if (!Cooldowns())
        return;
    if (m_cooldown.Follow(m_CDId, m_MaxCDTime, true))
        m_IsNeedPlayCDEffect = true;
    else if (std::exchange(m_IsNeedPlayCDEffect, false))
        m_cooldown.Hide();
}

}

#include "client/config/SheetCfgManager.h"
#include "client/resources/preload/PreloadResManager.h"
#include "client/resources/typed/AudioResManager.h"
#include "schema/config/skill.pb.h"
#include "schema/config/skill_express.pb.h"

namespace Ombrin {

using namespace Common::Config;
using Common::FindSheet;
using Common::Resource::AudioResManager;
using enum EFxResPreloadType;

void PreloadResManager::PreLoadSkillRes(int skillId) {
    const auto* const skill = mPreLoadSkillList.insert(skillId).second ? FindSheet<CfgSkillSheet>(skillId) : nullptr;
    for (int i = 0; skill && i < skill->skill_stage_size(); ++i)
        PreloadSkillLogicRes(skill->skill_stage(i));
}

void PreloadResManager::PreloadSkillLogicRes(int skillLogicID) {
    const auto* const stage = FindSheet<CfgSkillLogicSheet>(skillLogicID);
    if (!stage)
        return;
    PreloadSkillExpressRes(stage->skill_show_id());
    PreloadSkillExpressRes(stage->skill_show_id_jifei());
}

void PreloadResManager::PreloadSkillExpressRes(int skillExpressID) {
    const auto* const look = FindSheet<CfgSkillExpressSheet>(skillExpressID);
    if (!look)
        return;
    for (const CfgSExpressEffect& entry : look->effect_list())
        CharacterServices::Get().PreloadFx(entry.effect().fx_name(), EFxResPreload_External);
    for (const CfgSExpressAudio& entry : look->audio_list())
        AudioResManager::GetInstance().AddCacheAudio(entry.audio().audio_name());
    PreloadAfx(&look->hit_animationfx(), EFxResPreload_External);
}

void PreloadResManager::PreloadAfx(const ConfAnimationFxSet* afx, EFxResPreloadType preloadType) {
    if (!afx)
        return;
    for (const ConfEffect& effect : afx->effect_list())
        CharacterServices::Get().PreloadFx(effect.fx_name(), preloadType);
    for (const int id : afx->effectid_list()) {
        if (const auto* const effect = FindSheet<ConfEffect>(id))
            CharacterServices::Get().PreloadFx(effect->fx_name(), preloadType);
    }
    for (const ConfAudio& sound : afx->audioid_list())
        AudioResManager::GetInstance().AddCacheAudio(sound.audio_name());
}

void PreloadResManager::ClearUserAni() {
    for (const std::string& animation : m_UserPreloadAni) {
        if (!m_UserAnimator.empty())
            PreloadOwners::Get().RemoveKeptAnimation(m_UserAnimator + "/" + animation);
    }
    m_UserOcc = -1;
}

void PreloadResManager::PreLoadAniByWeapon(int occ, int weapon_occu, const std::string& animator) {
    const bool isSelected = occ == m_UserOcc && weapon_occu == m_UserWeaponOccu;
    if (isSelected || !cfgPreloadConfig() || m_CfgPreloadConfig->ani_preload().empty())
        return;
    ClearUserAni();
    const auto* const own = FindFirst(m_CfgPreloadConfig->ani_preload(), &CfgPreloadAni::occ, occ);
    const auto* const ofWeapon =
        own ? FindFirst(own->weapon_anis(), &CfgPreloadWeaponAni::weapon_occu, weapon_occu) : nullptr;
    // Without an entry those before stay in force.
    if (ofWeapon)
        m_UserPreloadAni.assign(ofWeapon->anis().begin(), ofWeapon->anis().end());
    std::erase_if(m_UserPreloadAni, [&animator](const std::string& animation) {
        return !PreloadOwners::Get().HasAnimation(animator, animation);
    });
    if (m_UserPreloadAni.empty())
        return;
    m_UserAnimator = animator;
    m_UserOcc = occ;
    m_UserWeaponOccu = weapon_occu;
    for (const std::string& animation : m_UserPreloadAni)
        PreloadOwners::Get().KeepAnimation(animator + "/" + animation);
}

}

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
    const auto* const skill = m_preLoadSkillList.insert(skillId).second ? FindSheet<CfgSkillSheet>(skillId) : nullptr;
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
    for (const std::string& animation : m_userPreloadAni) {
        if (!m_userAnimator.empty())
            PreloadOwners::Get().RemoveKeptAnimation(m_userAnimator + "/" + animation);
    }
    m_userOcc = -1;
}

void PreloadResManager::PreLoadAniByWeapon(int occ, int weapon_occu, const std::string& animator) {
    const bool isSelected = occ == m_userOcc && weapon_occu == m_userWeaponOccu;
    if (isSelected || !cfgPreloadConfig() || m_cfgPreloadConfig->ani_preload().empty())
        return;
    ClearUserAni();
    const auto* const own = FindFirst(m_cfgPreloadConfig->ani_preload(), &CfgPreloadAni::occ, occ);
    const auto* const ofWeapon =
        own ? FindFirst(own->weapon_anis(), &CfgPreloadWeaponAni::weapon_occu, weapon_occu) : nullptr;
    // Without an entry those before stay in force.
    if (ofWeapon)
        m_userPreloadAni.assign(ofWeapon->anis().begin(), ofWeapon->anis().end());
    std::erase_if(m_userPreloadAni, [&animator](const std::string& animation) {
        return !PreloadOwners::Get().HasAnimation(animator, animation);
    });
    if (m_userPreloadAni.empty())
        return;
    m_userAnimator = animator;
    m_userOcc = occ;
    m_userWeaponOccu = weapon_occu;
    for (const std::string& animation : m_userPreloadAni)
        PreloadOwners::Get().KeepAnimation(animator + "/" + animation);
}

}

#pragma once

#include "client/core/base/BaseManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/neighbours/CharacterServices.h"
#include "client/resources/preload/PreloadOwners.h"
#include "schema/config/preload.pb.h"

namespace Ombrin {

namespace Common::Config {
class ConfAnimationFxSet;
}

// Has things loaded before they are needed, so that they appear without a delay. What belongs to which moment stands in
// the configuration "preload_cfg" and in the records of scenes, skills and roles.
class PreloadResManager : public Singleton<PreloadResManager> {
public:
    // Once in a run, and kept for all of it.
    void LoginPreloadRes();
    // For the screen where roles are made, until the player enters the game.
    void PreLoadCreatePlayerRes();
    void ClearPreLoadCreateInfo();
    // By the device and the role's level, until the next Clear.
    void EnterGameScenePreloadRes();
    // For the current scene.
    void LoadSceneToPreloadRes();
    void OnTaskPreloadRes(int taskID, int taskStatusType);
    // What the server announces: a cutscene, and effects with ";" between them.
    void OnAIPreloadRes(int cutsceneID, const std::string& fxStr);

    // SkillPreloads.cpp: what fights need. Each skill once until the next Clear.
    void PreLoadSkillRes(int skillId);
    void PreloadSkillLogicRes(int skillLogicID);
    // The animations of the player's model with this weapon take the place of those before.
    void PreLoadAniByWeapon(int occ, int weapon_occu, const std::string& animator);

    void OnReConnect() override { Clear(); }
    void Clear() override;

protected:
    void OnInit() override;

private:
    using Actors = std::map<int, PreloadOwners::Actor>;

    const Common::Config::CfgPreloadConfig* cfgPreloadConfig();
    void TaskToPreloadRes(const Common::ClientEvent::ClientEvent& event);
    void PreloadCreature(int id, bool autoRemove);
    void PreLoadCreateInfo(int occu, const Common::Config::CfgCreatePlayerStyleInfo& info);
    void PreloadSkillExpressRes(int skillExpressID);
    void PreloadAfx(const Common::Config::ConfAnimationFxSet* afx, EFxResPreloadType preloadType);
    void ClearUserAni();

    bool m_staGameHasPreloadRes = false;
    const Common::Config::CfgPreloadConfig* m_cfgPreloadConfig = nullptr;
    Actors m_preloadActorList;
    Actors m_preloadCreateRoleList;
    std::set<int> m_preLoadSkillList;

    // The player's animations.
    int m_userOcc = -1;
    int m_userWeaponOccu = -1;
    std::string m_userAnimator;
    std::vector<std::string> m_userPreloadAni;
};

}

#pragma once

#include "client/core/base/SingleManager.h"
#include "client/resources/loading/BundleNames.h"
#include "schema/config/mini_client.pb.h"
#include "schema/protocol/fashion.pb.h"

namespace Ombrin::Common {

namespace Config {
class CfgCreatureSheet;
class CfgFabaoSheet;
class CfgMountSheet;
class CfgPetSheet;
class CfgShenbing;
class CfgWingSheet;
}

}

namespace Ombrin {

// What a partial installation shows in place of what is still missing, and the checks before something is shown. On a
// complete one every check is passed.
class MiniClientResManager : public BaseSingle<MiniClientResManager> {
public:
    void OnInit() override { isInited = true; }

    // The configuration "mini_client_config", or what stands in for it.
    std::int32_t defSceneID();
    bool isCheckLocalSpace();
    std::int64_t needFreeSpaceSize();
    // The role level from which the whole download is offered.
    std::int32_t download_all_lv();
    // It runs while the player waits.
    bool download_all_new();
    std::int32_t reDownloadCnt();
    // Formats of the progress texts. The scripts know them.
    const std::string& miniDownloadAllTip();
    const std::string& miniDownloadSceneTip();

    // The panel's packages are fetched next, and the scripts tell the player.
    bool CheckUIPanelRes(const std::string& panelName);
    // With `raisePrority` missing packages move to the front.
    bool CheckFxRes(const std::string& fxName, bool raisePrority);
    bool CheckCutsceneRes(const std::string& cutsceneName, bool raisePrority);
    bool CheckVideoRes(const std::string& videoName, bool raisePrority);

    // None without a configuration.
    std::vector<PBProto::PBFashionShowData> GetDefaultFashions();
    const Common::Config::CfgShenbing* GetDefaultWeapon(std::int32_t weaponOccu);
    const Common::Config::CfgCreatureSheet* GetDefNPCRes(std::int32_t creatureType, std::int32_t monster_type);
    const Common::Config::CfgMountSheet* GetDefMountRes();
    const Common::Config::CfgPetSheet* GetDefPetRes();
    const Common::Config::CfgWingSheet* GetDefWingRes();
    const Common::Config::CfgFabaoSheet* GetDefFabaoRes();

private:
    using CfgMiniClientConfig = Common::Config::CfgMiniClientConfig;

    const CfgMiniClientConfig* cfgMiniClientConfig();
    bool Check(const std::string& name, EBundleType kind, bool raisePrority);
    template <class Sheet>
    const Sheet* Replacement(std::int32_t (CfgMiniClientConfig::*id)() const);

    const CfgMiniClientConfig* m_cfgMiniClientConfig = nullptr;
    std::string m_miniDownloadAllTip, m_miniDownloadSceneTip;
};

}

#include "client/resources/partial/MiniClientResManager.h"

#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/partial/MiniClientManager.h"
#include "engine/device/Device.h"
#include "schema/config/creature.pb.h"
#include "schema/config/fabao.pb.h"
#include "schema/config/fashion.pb.h"
#include "schema/config/mount.pb.h"
#include "schema/config/pet.pb.h"
#include "schema/config/shenbing.pb.h"
#include "schema/config/wing.pb.h"

namespace Ombrin {

using namespace Common::Config;
using Common::FindSheet;

namespace {

// What download_all_lv() gives without a configuration, so that a role below level 999 is not
// offered the whole download.
constexpr std::int32_t NoLevel = 999;

// Asked for again as long as the scripts have none.
const std::string& AskForTip(std::string& tip, const CallbackFunction<std::string()>& function) {
    // `tip` is the caller's own member, so the first text that is not empty stays there and ends
    // the asking.
    if (tip.empty())
        tip = function();
    return tip;
}

}

// A failed lookup is not remembered: the next call tries again, so asking before the configuration
// is loaded does no lasting harm. The pointer is borrowed and not freed here.
const CfgMiniClientConfig* MiniClientResManager::cfgMiniClientConfig() {
    if (!m_cfgMiniClientConfig)
        m_cfgMiniClientConfig =
            Common::XmlCfgManager::GetInstance().GetXmlConfigByName<CfgMiniClientConfig>("mini_client_config");
    return m_cfgMiniClientConfig;
}

std::int32_t MiniClientResManager::defSceneID() {
    return cfgMiniClientConfig() ? m_cfgMiniClientConfig->def_scene_id() : 0;
}

bool MiniClientResManager::isCheckLocalSpace() {
    return cfgMiniClientConfig() && m_cfgMiniClientConfig->check_local_space();
}

// Megabytes to bytes: 200 becomes 209715200. The value is widened before the shift, as 2048 would
// already overflow 32 bits.
std::int64_t MiniClientResManager::needFreeSpaceSize() {
    return cfgMiniClientConfig() ? std::int64_t(m_cfgMiniClientConfig->free_space_size()) << 20 : 0;
}

std::int32_t MiniClientResManager::download_all_lv() {
    return cfgMiniClientConfig() ? m_cfgMiniClientConfig->download_all_lv() : NoLevel;
}

bool MiniClientResManager::download_all_new() {
    return cfgMiniClientConfig() && m_cfgMiniClientConfig->download_all_new();
}

std::int32_t MiniClientResManager::reDownloadCnt() {
    return cfgMiniClientConfig() ? m_cfgMiniClientConfig->re_download_cnt() : 1;
}

const std::string& MiniClientResManager::miniDownloadAllTip() {
    return AskForTip(m_miniDownloadAllTip, CallLuaMethodManager::GetMiniDownloadAllTip);
}

const std::string& MiniClientResManager::miniDownloadSceneTip() {
    return AskForTip(m_miniDownloadSceneTip, CallLuaMethodManager::GetMiniDownloadSceneTip);
}

// The list names the package first and its dependencies after it, and each one raised goes to the
// front. If P and its dependencies A and B are missing, the order of fetching is B, A, P. Without
// `raisePrority` the list is thrown away and nothing changes in the download.
bool MiniClientResManager::Check(const std::string& name, EBundleType kind, bool raisePrority) {
    std::vector<std::string> missing;
    if (MiniClientManager::GetInstance().CheckResAndNeedsByName(name, kind, missing))
        return true;
    if (raisePrority)
        MiniClientManager::GetInstance().RaiseResPriority(missing);
    return false;
}

bool MiniClientResManager::CheckFxRes(const std::string& fxName, bool raisePrority) {
    return Check(fxName, EBundleType::EBundle_Fx, raisePrority);
}

bool MiniClientResManager::CheckCutsceneRes(const std::string& cutsceneName, bool raisePrority) {
    return Check(cutsceneName, EBundleType::EBundle_Cinema, raisePrority);
}

bool MiniClientResManager::CheckUIPanelRes(const std::string& panelName) {
    MiniClientManager& client = MiniClientManager::GetInstance();
    std::vector<std::string> missing;
    if (client.CheckResAndNeedsByName(panelName, EBundleType::EBundle_UIPrefab, missing))
        return true;
    const int isPaused = client.IsPauseUpdate() ? 1 : 0;
    const int isLocal = engine::Device::Network() == engine::Reachability::LocalNetwork ? 1 : 0;
    // Forced packages are fetched even while the background download is paused; raised ones wait
    // until it goes on. That is why the scripts are also given the pause and the network state,
    // each as 1 or 0.
    if (MiniClientManager::s_ForceDownloadUIRes)
        client.ForceDownloadRes(missing);
    else
        client.RaiseResPriority(missing);
    CallLuaMethodManager::ShowMiniClientUIResTips(panelName, isPaused, isLocal);
    return false;
}

bool MiniClientResManager::CheckVideoRes(const std::string& videoName, bool raisePrority) {
    MiniClientManager& client = MiniClientManager::GetInstance();
    // A video is a plain file with no dependencies to look up, so its path is built here: "intro"
    // becomes "video/intro.mp4". It is tested directly, past the list and the log of
    // MiniClientManager.
    const std::string path = "video/" + videoName + ".mp4";
    if (!client.isMiniClient() || videoName.empty() || !ResourcePath::GetBundleResPath(path).empty())
        return true;
    if (raisePrority)
        client.RaiseResPriority({path});
    return false;
}

std::vector<PBProto::PBFashionShowData> MiniClientResManager::GetDefaultFashions() {
    std::vector<PBProto::PBFashionShowData> fashions;
    if (!cfgMiniClientConfig())
        return fashions;
    for (const CfgFashionInfo& fashion : m_cfgMiniClientConfig->def_fashions().fashion()) {
        // Leaves out ids without a sheet or without base info, so the result can be shorter than
        // the configured list, or empty.
        const auto* const sheet = FindSheet<CfgFashionSheet>(fashion.id());
        if (sheet && sheet->has_base_info())
            fashions.emplace_back().set_id(fashion.id());
    }
    return fashions;
}

const CfgShenbing* MiniClientResManager::GetDefaultWeapon(std::int32_t weaponOccu) {
    if (!cfgMiniClientConfig() || m_cfgMiniClientConfig->def_weapon().empty())
        return nullptr;
    const CfgDefWeaponInfo* const weapon =
        FindFirst(m_cfgMiniClientConfig->def_weapon(), &CfgDefWeaponInfo::occu, weaponOccu);
    // Without an entry for this occupation id 0 is looked up, so callers have to expect null here
    // too.
    return FindSheet<CfgShenbing>(weapon ? weapon->id() : 0);
}

// Both types have to match, and the first such entry wins. Without one def_npc_id() serves for
// all; null comes back when def_npcs itself is absent or the chosen id has no sheet.
const CfgCreatureSheet* MiniClientResManager::GetDefNPCRes(std::int32_t creatureType, std::int32_t monster_type) {
    const CfgDefNpcInfos* const npcs = OMBRIN_PRESENT(cfgMiniClientConfig(), def_npcs);
    if (!npcs)
        return nullptr;
    const CfgDefNpcInfo* const npc = FindFirst(npcs->npc(), [&](const CfgDefNpcInfo& info) {
        return info.creature_type() == creatureType && info.monster_type() == monster_type;
    });
    return FindSheet<CfgCreatureSheet>(npc ? npc->id() : npcs->def_npc_id());
}

// Takes the getter of the id, so that the test for a configuration stands in one place for mounts,
// pets, wings and the like. The body is in this file, not in the header, so uses have to stay
// here, below it.
template <class Sheet>
const Sheet* MiniClientResManager::Replacement(std::int32_t (CfgMiniClientConfig::*id)() const) {
    return cfgMiniClientConfig() ? FindSheet<Sheet>((m_cfgMiniClientConfig->*id)()) : nullptr;
}

const CfgMountSheet* MiniClientResManager::GetDefMountRes() {
    return Replacement<CfgMountSheet>(&CfgMiniClientConfig::def_mount_id);
}

const CfgPetSheet* MiniClientResManager::GetDefPetRes() {
    return Replacement<CfgPetSheet>(&CfgMiniClientConfig::def_pet_id);
}

const CfgWingSheet* MiniClientResManager::GetDefWingRes() {
    return Replacement<CfgWingSheet>(&CfgMiniClientConfig::def_wing_id);
}

const CfgFabaoSheet* MiniClientResManager::GetDefFabaoRes() {
    return Replacement<CfgFabaoSheet>(&CfgMiniClientConfig::def_fabao_id);
}

}

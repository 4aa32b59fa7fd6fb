/*
 * Runs the last part of the start as a fixed table of named steps. The first ones copy client
 * settings into the static fields of effects, buffs, panels and animators, so that these need not
 * ask the settings themselves; later ones start preloads, the background update and the camera.
 * FinishStart walks the table from top to bottom and guards each step by itself. A step must
 * therefore not count on an earlier one having succeeded.
 */
#include "client/app/FinishStart.h"

#include "client/characters/actors/CharacterBoneInfo.h"
#include "client/characters/animation/CharacterAnimator.h"
#include "client/characters/effects/FxManager.h"
#include "client/characters/graphics/DevicesLevel.h"
#include "client/config/SettingMgr.h"
#include "client/core/base/OmbrinGame.h"
#include "client/entities/combat/LogicStates.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityPoolManager.h"
#include "client/entities/modules/BuffModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/login/LoginManager.h"
#include "client/platform/android/PluginTool.h"
#include "client/quality/OmbrinAdapterSetting.h"
#include "client/quality/SystemSettingManager.h"
#include "client/resources/loading/LoadingTask.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/partial/MiniClientResManager.h"
#include "client/resources/update/UpdateController.h"
#include "client/resources/web/WebRequestor.h"
#include "client/ui/framework/panels/UIPanelInfo.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/camera/CameraEffects.h"
#include "client/world/input/PowerSaving.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"

namespace Ombrin {

using Common::CharacterAnimator;
using Common::FxManager;
using Common::SettingMgr;

namespace {

// Stands first in the table, so the mode and the player count are set before PreloadLoginFx loads
// the first effects.
void TakeFxMode() {
    FxManager::s_UserFxMode = SettingMgr::GetInstance().user_fx_mode();
    FxManager::s_UserFxPlayerCnt = SettingMgr::GetInstance().user_fx_player_cnt();
}

void TakeSwitches() {
    const SettingMgr& settings = SettingMgr::GetInstance();
    // Each section of the settings may be absent. Its fields then keep the values they already
    // have, and the other sections are still read.
    if (const auto* common = settings.common()) {
        Common::Resource::LoadingTask::s_CutsceneAsync = common->cutscene_async();
        BuffModule::s_stateBuffType = common->state_buff_type();
        BuffModule::s_CheckState = common->check_buff_type();
        UIPanelInfo::s_CreateInit = common->panel_create_init();
        PostProcessToggle::s_enable_destroy = common->post_toogle_des();
        WebRequestor::s_useWebRequest = common->use_webrequest();
    }
    if (const auto* heads = settings.headInfoSetting())
        CharacterBoneInfo::s_AutoCreateBone1 = heads->auto_create_bone1();
    if (const auto* fixed = settings.fixed_setting())
        CharacterAnimator::s_AnimatorCullingMode = fixed->animator_culling_mode();
}

// These values come from the settings object itself and not from a section, so no null checks are
// needed.
void TakeSkillSwitches() {
    const SettingMgr& settings = SettingMgr::GetInstance();
    FxManager::GetInstance().SetCacheUserSkillFx(settings.cache_user_skill_fx());
    UserEntity::s_forceFlySyncPos = settings.fly_sync_force();
    LogicUserAutoFightState::sEnableSkillBreakSkill = settings.enable_skill_break_skill();
}

void PreloadLoginFx() {
    // Which effects are preloaded depends on whether the login background is part of the package.
    const bool hasBackground = ResourcePath::IsPackaged(LoginManager::m_LogoBgResName);
    for (const std::string& fx : SettingMgr::GetInstance().ResPreLoad(hasBackground))
        FxManager::GetInstance().PreloadRes(fx, EFxResPreloadType::EFxResPreload_Default);
}

void LogNewDevice() {
    // The device line is written only when s_IsInstallApp is set, not at every start.
    if (!OmbrinGame::s_IsInstallApp)
        return;
    PluginTool& device = PluginTool::instance();
    engine::LogInfo("DeviceInfo : [{0}]-[{1}]-[{2}]-[{3}]-[{4}]-[{5}]-[{6}]", device.GetMobilePhoneMode(),
                    device.GetMobileCPUInfo(), device.GetRomSpace(), engine::Device::Graphics(),
                    DevicesLevel::NameOf(DevicesLevel::level()), OmbrinAdapterSetting::s_DefaultRes(),
                    DevicesLevel::s_speial_id.Get());
}

// Chooses between two ways of updating: a full client checks whether the app needs a background
// update, a mini client begins to fetch its packages.
void StartBackgroundUpdate() {
    MiniClientManager& mini = MiniClientManager::GetInstance();
    const bool isMini = mini.isMiniClient();
    // The scripts are told in both cases, with 1 for a mini client and 0 for a full one, and
    // before any update begins.
    CallLuaMethodManager::OnMiniClientInit(isMini ? 1 : 0);
    if (!isMini) {
        UpdateController::instance().CheckNeedBackgroundUpdateApp();
        return;
    }
    MiniClientResManager& settings = MiniClientResManager::GetInstance();
    // The limits are copied before StartupUpdate, so that the update begins with them.
    MiniClientManager::s_IsCheckLocalSpace = settings.isCheckLocalSpace();
    MiniClientManager::s_NeedFreeSpaceSize = settings.needFreeSpaceSize();
    MiniClientManager::s_TryReDownloadCnt = settings.reDownloadCnt();
    mini.StartupUpdate();
    // Lifts the pause at once if the direct update was selected; otherwise the update is left as
    // StartupUpdate set it.
    if (mini.m_IsSelUpdateDirect)
        mini.PauseUpdate(false);
}

// The scripts answer with a list. Its first value is not for the client.
void SetGameModuleOptimize() {
    const auto answer = CallLuaMethodManager::GetGameModuleOptimize();
    // The size is checked before the second value is read. " True " turns the pool on; "1", an
    // empty list or a list of one value turns it off.
    EntityPoolManager::s_UsePool =
        answer.size() > 1 && engine::EqualsIgnoringCase(engine::Trim(answer[1].Text()), "true");
}

// The order of the entries is the order of running. The name is what Guarded gets to identify the
// step, and the functions are plain pointers, so a lambda here cannot capture anything.
constexpr std::pair<const char*, void (*)()> Steps[] = {
    {"effect mode", &TakeFxMode},
    {"client settings", &TakeSwitches},
    {"entity pools", [] { EntityPoolManager::GetInstance().OnInit(); }},
    {"login effects", &PreloadLoginFx},
    {"skill settings", &TakeSkillSwitches},
    {"system settings", &SystemSettingManager::InitFixed},
    {"device log", &LogNewDevice},
    {"power saving", [] { PowerSaving::GetInstance().Init(); }},
    {"missing packages", &StartBackgroundUpdate},
    {"scripts' switches", &SetGameModuleOptimize},
    {"camera state", &CameraControl::Tell<&CameraControl::LoadCameraState>},
    {"caustics", &CameraControl::Tell<&CameraControl::LoadCaustics>},
};

}

// Returns when every step has been tried. Work that a step only starts, such as the update, may go
// on after that.
void FinishStart() {
    for (const auto& [name, step] : Steps)
        engine::Guarded(name, step);
}

}

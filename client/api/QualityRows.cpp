/*
 * Connects the settings that scripts change to the parts of the client that carry them out:
 * graphics, effects, entities, sound, camera and frame monitoring. Small factories turn a setter's
 * member pointer into a function that finds its target anew at each call, so registering the rows
 * touches none of those managers. Targets reached through instance() or Instance() may be absent,
 * and the call then does nothing. Most rows sit on the SystemSettingManager class, the rest in
 * modules under Voltis.
 */
#include "client/api/ApiTables.h"
#include "client/characters/effects/FxManager.h"
#include "client/characters/graphics/GraphicToggleSetting.h"
#include "client/characters/shadows/SimpleShadowMgr.h"
#include "client/entities/combat/LogicStates.h"
#include "client/entities/manager/EntityManager.h"
#include "client/platform/media/SoundManager.h"
#include "client/quality/OmbrinAdapterSetting.h"
#include "client/quality/PerformanceMonitor.h"
#include "client/quality/SystemSettingManager.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/camera/CameraShake.h"

namespace Ombrin {

namespace {

using Common::FxManager;
using Hidden = FxManager::Hidden;

void InitFrameParam(int low, int smooth, int stepLength, int silentlyCount, int recoverCount, bool checksLow) {
    // The six values are packed in the order the script gives them. Without a monitor they are
    // dropped and not kept for later, so a script has to send them again once there is one.
    if (const auto monitor = PerformanceMonitor::instance())
        monitor->InitParams({low, smooth, stepLength, silentlyCount, recoverCount, checksLow});
}
void AddFrameEventInfo(int seconds, const std::string& key) {
    if (const auto monitor = PerformanceMonitor::instance())
        monitor->AddEventInfo(seconds, key);
}

// On the game camera, while there is one.
template <class Value>
auto OnCamera(void (GraphicToggleSetting::*set)(Value)) {
    // Only the member pointer is captured. Looking up the toggles inside the function lets a row
    // registered before the camera exists work later, and keeps it from holding on to an instance
    // that is gone.
    return [set](Value value) {
        if (const auto toggles = GraphicToggleSetting::instance())
            (*toggles.*set)(value);
    };
}
// Binds one kind of effect, so that a single Hide call serves several rows that differ only in
// what they hide; true hides and false shows again.
auto HidesFx(Hidden what) {
    return [what](bool hide) { FxManager::GetInstance().Hide(what, hide); };
}
template <class Value>
auto OfEntities(void (EntityManager::*set)(Value)) {
    // The instance is asked for when the script calls, not when the row is built, so registration
    // does not depend on the entity manager being ready.
    return [set](Value value) { (EntityManager::GetInstance().*set)(value); };
}
template <class Value>
auto OfSounds(void (SoundManager::*set)(Value)) {
    return [set](Value value) { (SoundManager::GetInstance().*set)(value); };
}
// Turns a "disable" row into a "show" setter by negating the flag: DisableFabao(true) ends as
// SetShowFabao(false). DisableFashion goes through OfEntities instead, because its setter already
// takes the disabling sense and must not be negated.
auto ShowsOfEntities(void (EntityManager::*show)(bool)) {
    return [show](bool hide) { (EntityManager::GetInstance().*show)(!hide); };
}

void SetAutoXp(bool isAllowed) {
    LogicUserAutoFightState::s_autoXp = isAllowed;
}
// The number is cast without a range check, so scripts have to pass a value that EDeviceLevel
// defines.
void SetGraphicLevel(int level) {
    OmbrinAdapterSetting::SetCurLevel(static_cast<EDeviceLevel>(level));
}
void SetCameraLock(bool lock) {
    // The lock is applied only to a camera control that exists at this moment; otherwise the
    // request is lost.
    if (CameraControl* const camera = CameraControl::Instance())
        camera->SetLockSetting(lock);
}

}

void AddQualityToScripts(LuaModule& globals) {
    using Settings = SystemSettingManager;
    // Rows that take a Settings member use the manager itself, while the wrapped ones act on other
    // singletons or static flags although scripts see them on the same class.
    globals.Class<Settings>("SystemSettingManager", ServiceRows<Settings>())
        .Add({
            {"InitFixed", &Settings::InitFixed},
            {"SetPlayerCount", OfEntities(&EntityManager::SetMaxPlayerCount)},
            {"SetGraphicLevel", &SetGraphicLevel},
            {"SetFxLevel", [](int level) { FxManager::s_FxLevel = level; }},
            {"SetCameraLock", &SetCameraLock},
            {"SetCameraColor", OnCamera(&GraphicToggleSetting::SetColorGrading)},
            {"SetAntiLevel", OnCamera(&GraphicToggleSetting::SetAnti)},
            {"SetResolution", OnCamera(&GraphicToggleSetting::SetResolution)},
            {"SetBloom", OnCamera(&GraphicToggleSetting::EnableBloom)},
            {"SetMotionBlur", OnCamera(&GraphicToggleSetting::EnableMotion)},
            {"SetAutoXp", &SetAutoXp},
            {"SetMusicEnable", OfSounds(&SoundManager::set_enableMusic)},
            {"SetMusicVolume", OfSounds(&SoundManager::set_musicVolume)},
            {"SetAudioEnable", OfSounds(&SoundManager::set_enableSound)},
            {"SetAudioVolume", OfSounds(&SoundManager::set_soundVolume)},
            {"DisablePlayerFx", HidesFx(Hidden::Players)},
            {"DisableAllFx", HidesFx(Hidden::All)},
            {"DisableChibangFx", HidesFx(Hidden::Wings)},
            {"DisableMountFx", HidesFx(Hidden::Mounts)},
            {"DisableFashion", OfEntities(&EntityManager::SetDisableFashion)},
            {"DisableFabao", ShowsOfEntities(&EntityManager::SetShowFabao)},
            {"DisableHuoban", ShowsOfEntities(&EntityManager::SetCanShowPet)},
            {"DisableZhenping", [](bool disable) { CameraShake::s_DisableCameraShake = disable; }},
            {"DisableOtherFacade", &Settings::DisableOtherFacade},
            {"DisableAllFacade", &Settings::DisableAllFacade},
            {"SetTmpDisablePlayerFacade", &Settings::SetTmpDisablePlayerFacade},
            {"SetTmpDisableUserFacade", &Settings::SetTmpDisableUserFacade},
            {"s_TmpDisablePlayerFacade", &Settings::s_TmpDisablePlayerFacade},
            {"s_TmpDisableUserFacade", &Settings::s_TmpDisableUserFacade},
        });
    LuaModule voltis = globals.Module("Voltis");
    voltis.Module("LuaHelper").Add({{"GetSysSettingManager", &Settings::GetInstance}});
    voltis.Module("CallCorvaneFromLua")
        .Add({{"InitFrameParam", &InitFrameParam}, {"AddFrameEventInfo", &AddFrameEventInfo}});
    // These rows pass the layer number on unchanged; the last one clears the whole set in one
    // call.
    voltis.Module("EntityManagerToLua")
        .Add({
            {"AddSimpleShadowDisableLayer", [](int layer) { SimpleShadowMgr::GetInstance().AddDisableLayer(layer); }},
            {"RemoveSimpleShadowDisableLayer",
             [](int layer) { SimpleShadowMgr::GetInstance().RemoveDisableLayer(layer); }},
            {"RemoveAllSimpleShadowDisableLayer", [] { SimpleShadowMgr::GetInstance().RemoveAllDisableLayer(); }},
        });
}

}

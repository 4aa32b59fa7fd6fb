/*
 * Passes the core's requests on to the platform managers that fulfil them, so that the core talks
 * to two interfaces instead of to each manager. Log and push reports go to static functions, while
 * sounds, payments, animation checks and portraits go to singletons fetched anew at each call.
 * Neither class keeps any state, and the arguments go through unchanged.
 */
#include "client/app/PlatformForCore.h"

#include "client/platform/media/SoundManager.h"
#include "client/platform/services/ChargeManager.h"
#include "client/platform/share/CustomHeadManager.h"
#include "client/platform/share/DongbuManager.h"
#include "client/platform/telemetry/EventPush.h"
#include "client/platform/telemetry/StartUpLogUtil.h"

namespace Ombrin {

void PlatformForCore::AddTavoLog(const std::string& code) {
    StartUpLogUtil::AddTavoLog(code);
}

void PlatformForCore::QQPush(const std::string& action, const std::vector<std::string>& keys,
                             const std::vector<std::string>& values) {
    EventPush::QQPush(action, keys, values);
}

void PlatformForCore::PlaySound(int soundId, bool isUser) {
    SoundManager::GetInstance().PlaySound(soundId, isUser);
}

void PlatformForCore::ClearSounds() {
    SoundManager::GetInstance().Clear();
}

void PlatformForCore::SetChargeUrl(const std::string& ip, int port) {
    ChargeManager::GetInstance().SetChargeUrl(ip, port);
}

void PlatformForCore::CheckDongbuAnimExit(const std::string& fileId, const std::string& url,
                                          engine::Delegate<void(int, const std::string&)> checked) {
    // The delegate came in by value, so it is moved on rather than copied once more; nothing here
    // may use it after this line.
    DongbuManager::GetInstance().CheckDongbuAnimExit(fileId, url, std::move(checked));
}

void PortraitsForCore::LoadCustomHead(std::int32_t roleId, const std::string& portraitId, const Loaded& loaded) {
    CustomHeadManager::GetInstance().LoadCustomHead(roleId, portraitId, loaded);
}

void PortraitsForCore::AddRefCount(std::int32_t roleId, const std::string& portraitId) {
    CustomHeadManager::GetInstance().AddRefCount(roleId, portraitId);
}

void PortraitsForCore::CutRefCount(std::int32_t roleId, const std::string& portraitId) {
    // Takes the same role and portrait pair as AddRefCount, so whoever gives up a portrait has to
    // name the pair it was counted under.
    CustomHeadManager::GetInstance().CutRefCount(roleId, portraitId);
}

}

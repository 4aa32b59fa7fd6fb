/*
 * Declares two adapters through which the core reaches the platform, one for general services and
 * one for role portraits. Neither has data of its own, so whatever a call leaves behind lives in
 * the managers it is forwarded to.
 */
#pragma once

#include "client/core/neighbours/PlatformServices.h"
#include "client/core/neighbours/PortraitServices.h"

namespace Ombrin {

// Reports, sounds and films, reminders, payments and voices.
class PlatformForCore : public PlatformServices {
public:
    void AddTavoLog(const std::string& code) override;
    void QQPush(const std::string& action, const std::vector<std::string>& keys,
                const std::vector<std::string>& values) override;
    void PlaySound(int soundId, bool isUser) override;
    void ClearSounds() override;
    void SetChargeUrl(const std::string& ip, int port) override;
    // Returns nothing by itself: the outcome comes through `checked`, taken by value so that it
    // can be moved on.
    void CheckDongbuAnimExit(const std::string& fileId, const std::string& url,
                             engine::Delegate<void(int code, const std::string& fileId)> checked) override;
};

class PortraitsForCore : public PortraitServices {
public:
    // Has no return value either; `loaded` is handed on with the request.
    void LoadCustomHead(std::int32_t roleId, const std::string& portraitId, const Loaded& loaded) override;
    void AddRefCount(std::int32_t roleId, const std::string& portraitId) override;
    void CutRefCount(std::int32_t roleId, const std::string& portraitId) override;
};

}

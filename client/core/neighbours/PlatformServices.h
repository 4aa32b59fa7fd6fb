#pragma once

#include "client/core/neighbours/Neighbour.h"
#include "engine/life/Delegate.h"

namespace Ombrin {

class PlatformServices : public Neighbour<PlatformServices> {
public:
    // A milestone of the start, by its code.
    virtual void AddTavoLog(const std::string& /*code*/) {}
    // An event for the publisher, with pairs of keys and values.
    virtual void QQPush(const std::string& /*action*/, const std::vector<std::string>& /*keys*/ = {},
                        const std::vector<std::string>& /*values*/ = {}) {}

    virtual void PlaySound(int /*soundId*/, bool /*isUser*/ = true) {}
    virtual void ClearSounds() {}

    virtual void SetChargeUrl(const std::string& /*ip*/, int /*port*/) {}
    // Calls back with code 0 once the motion-capture file is there.
    virtual void CheckDongbuAnimExit(const std::string& /*fileId*/, const std::string& /*url*/,
                                     engine::Delegate<void(int code, const std::string& fileId)>) {}
};

}

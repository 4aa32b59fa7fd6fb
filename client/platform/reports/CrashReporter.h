#pragma once

#include "client/core/neighbours/Neighbour.h"
#include "engine/base/Setting.h"

namespace Ombrin {

struct CrashSettings {
    static inline engine::Setting<std::string> s_applicationId;

    std::string channel = "Android", version, user;
    // Of the product at the service.
    std::string applicationId = s_applicationId;
    // Everything that fails, and not only what ends the game.
    bool reportsErrors = true;
};

// Tells the makers what went wrong on a player's device. DesktopCrashReporter serves unless something else is installed.
class CrashReporter : public Neighbour<CrashReporter> {
public:
    virtual void Start(const CrashSettings& settings) = 0;

private:
    friend class Neighbour<CrashReporter>;
    static std::unique_ptr<CrashReporter> Default();
};

}

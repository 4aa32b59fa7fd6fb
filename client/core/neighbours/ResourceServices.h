#pragma once

#include "client/core/neighbours/Neighbour.h"
#include "engine/life/Delegate.h"
#include "engine/life/Value.h"

namespace Ombrin {

// Packages, and what brings them up to date.
class ResourceServices : public Neighbour<ResourceServices> {
public:
    // A mini client downloads missing packages while it runs. For a full client these do nothing.
    virtual bool IsMiniClient() { return false; }
    // The role level from which the whole game has to be there.
    virtual int DownloadAllLevel() { return 999; }
    // True when it started; the callback hears whether it succeeded.
    virtual bool ForceDownloadAllRes(engine::Delegate<void(bool, const engine::ValueList&)>) { return false; }
    virtual void ClearForceDownloadInfo() {}
    virtual bool CheckLocalSpaceForDownload() { return true; }
    // Whether a package is on the device, and with `checkDep` those that it needs. The absent ones are added to the
    // list.
    virtual bool CheckResExistByPath(const std::string& /*path*/, std::vector<std::string>& /*missing*/,
                                     bool /*checkDep*/) {
        return true;
    }
    // Whether an effect is there with all that it needs. With `raisePriority` what is missing is downloaded next.
    virtual bool CheckFxRes(const std::string& /*fxName*/, bool /*raisePriority*/) { return true; }
    // These packages are to be downloaded next.
    virtual void RaiseResPriority(const std::vector<std::string>& /*paths*/) {}
};

}

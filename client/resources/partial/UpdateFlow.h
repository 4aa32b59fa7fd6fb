#pragma once

#include "client/core/neighbours/Neighbour.h"
#include "client/resources/filelist/FileList.h"
#include "engine/life/Delegate.h"

namespace Ombrin {

// What the partial-download client needs of the update at the start, which stands above it.
class UpdateFlow : public Neighbour<UpdateFlow> {
public:
    // Nothing is missing any more: if the update did its part too, the installation has reached the new version.
    virtual void StoreResVersion() {}
    // A resource update has succeeded in this run.
    virtual bool IsInitFileList() { return false; }
    // Tells the player that the missing packages cannot be fetched, and offers to quit.
    virtual void ShowMiniError() {}
    // Downloads packages while the player waits; 0 is success. Afterwards, what it could not fetch.
    virtual void ForceDownloadRes(const FileList::Entries&, engine::Delegate<void(int code)>) {}
    virtual FileList::Entries GetLeftUpdateResList() { return {}; }
};

}

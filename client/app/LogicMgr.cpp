/*
 * Prepares the portals once, marks itself as initialised, and passes each frame's time on to the
 * clocks.
 */
#include "client/app/LogicMgr.h"

#include "client/core/base/XjClockMgr.h"
#include "client/world/navigation/PortalManager.h"

namespace Ombrin {

void LogicMgr::OnInit() {
    Portal::PortalManager::GetInstance().OnInit();
    isInited = true;
}

void LogicMgr::DoUpdate(float frameTime) {
    XjClockMgr::GetInstance().DoUpdate(frameTime);
}

}

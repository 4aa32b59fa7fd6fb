/*
 * Sets up the portals once at the start, and afterwards passes each update on to the clock
 * manager.
 */
#include "client/core/base/LogicMgr.h"

#include "client/core/base/XjClockMgr.h"
#include "client/core/neighbours/WorldServices.h"

namespace Ombrin {

void LogicMgr::OnInit() {
    WorldServices::Get().InitPortals();
    isInited = true;
}

void LogicMgr::DoUpdate(float frameTime) {
    XjClockMgr::GetInstance().DoUpdate(frameTime);
}

}

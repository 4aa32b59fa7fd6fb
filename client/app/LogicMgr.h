#pragma once

#include "client/core/base/SingleManager.h"

namespace Ombrin {

// Builds the portal graph and steps the clocks.
class LogicMgr : public BaseSingle<LogicMgr> {
public:
    void OnInit() override;
    void DoUpdate(float frameTime) override;
};

}

#pragma once

#include "client/core/base/SingleManager.h"
#include "engine/life/Delegate.h"

namespace Ombrin {

// One-shot timers on game time. LogicMgr steps them.
class XjClockMgr : public BaseSingle<XjClockMgr> {
public:
    void Add(float delay, engine::Delegate<void()> callback);

    void OnInit() override {}
    // Timers that are set meanwhile and due at once run too.
    void DoUpdate(float frameTime) override;

private:
    struct XjClockInfo {
        double endTime;
        engine::Delegate<void()> callback;
    };

    std::vector<XjClockInfo> m_actives;
};

}

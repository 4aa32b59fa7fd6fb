#pragma once

#include "client/core/base/SingleManager.h"

namespace Ombrin {

// How far panels stay away from the left and the right edge of a screen with a notch, in canvas units.
class ScreenAdapterManager : public BaseSingle<ScreenAdapterManager> {
public:
    void OnInit() override { isInited = true; }

    bool isLiuHaiPing() const { return m_liuHaiPingOffset > 0; }
    int liuHaiPingOffset() const { return m_liuHaiPingOffset; }
    void SetLiuHaiPingInfo(int offset) { m_liuHaiPingOffset = offset; }

private:
    int m_liuHaiPingOffset = 0;
};

}

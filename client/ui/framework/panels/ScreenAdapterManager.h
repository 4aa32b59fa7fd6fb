#pragma once

#include "client/core/base/SingleManager.h"

namespace Ombrin {

// How far panels stay away from the left and the right edge of a screen with a notch, in canvas units.
class ScreenAdapterManager : public BaseSingle<ScreenAdapterManager> {
public:
    void OnInit() override { isInited = true; }

    bool isLiuHaiPing() const { return m_LiuHaiPingOffset > 0; }
    int liuHaiPingOffset() const { return m_LiuHaiPingOffset; }
    void SetLiuHaiPingInfo(int offset) { m_LiuHaiPingOffset = offset; }

private:
    int m_LiuHaiPingOffset = 0;
};

}

#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace Ombrin {

// The loading screen, the notice window and the review-server mode.
class InterfaceServices : public Neighbour<InterfaceServices> {
public:
    // The loading screen may change its background.
    static inline bool s_EnableChangeBg = true;

    virtual void InitLoadingPanel() {}
    // From 0 to 1.
    virtual void SetLoadingProgress(float /*progress*/) {}
    virtual void SetLoadingText(const std::string& /*text*/) {}
    virtual void ShowLoadingPanel(int /*sceneId*/, bool /*pause*/) {}
    virtual void ShowSpecialLoading(bool /*pause*/) {}
    virtual void CloseLoadingPanel(bool /*preload*/) {}

    // Opens the notice window after a long touch.
    virtual void UpdateNoticeWindow(float /*frameTime*/) {}
    virtual void ClearNoticeClickTime() {}

    virtual void InitSounds() {}

    virtual bool IsRovazeri() { return false; }
    virtual void SetIsRovazeri(int /*gatewayId*/) {}
};

}

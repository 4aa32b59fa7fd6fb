#pragma once

#include "client/core/neighbours/Neighbour.h"
#include "engine/life/Delegate.h"

namespace Ombrin {

// With one button where `cancel` is empty. Closing the question counts as cancelling.
struct ConfirmQuestion {
    std::string title, content, ok, cancel;
    engine::Delegate<void()> onOk, onCancel;
};

// The loading screen, the notice window and the review-server mode.
class InterfaceServices : public Neighbour<InterfaceServices> {
public:
    // The loading screen may change its background.
    static inline bool s_EnableChangeBg = true;

    virtual void InitLoadingPanel() {}
    // From 0 to 1.
    virtual void SetLoadingProgress(float /*progress*/) {}
    virtual void SetLoadingText(const std::string& /*text*/) {}
    // The second, smaller text.
    virtual void SetViceLoadingText(const std::string& /*text*/) {}
    // Asks the player on the loading screen.
    virtual void ShowUpdateConfirm(const ConfirmQuestion&) {}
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

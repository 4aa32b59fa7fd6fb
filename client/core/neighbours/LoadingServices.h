#pragma once

#include "client/core/neighbours/Neighbour.h"
#include "engine/base/Setting.h"
#include "engine/life/Delegate.h"

namespace Ombrin {

// With one button where there is no `cancel`. Closing the question counts as cancelling.
struct ConfirmQuestion {
    std::string title, content, ok;
    std::optional<std::string> cancel;
    engine::Delegate<void()> onOk, onCancel;
};

// What covers the client while the player has to wait.
class LoadingServices : public Neighbour<LoadingServices> {
public:
    // It may change its background.
    static inline engine::Setting<bool> s_EnableChangeBg{true};

    // Whether it is seen. The player stands still then.
    virtual bool IsLoading() { return false; }
    // From 0 to 1.
    virtual void SetLoadingProgress(float /*progress*/) {}
    virtual void SetLoadingText(const std::string& /*text*/) {}
    // The second, smaller text.
    virtual void SetViceLoadingText(const std::string& /*text*/) {}
    // Asks the player on the loading screen.
    virtual void ShowUpdateConfirm(const ConfirmQuestion&) {}
    // While it pauses, its progress and texts are what others set.
    virtual void ShowLoadingPanel(int /*sceneId*/, bool /*pause*/) {}
    // A little later, or at once. `preload` fetches the next background.
    virtual void CloseLoadingPanel(bool /*preload*/) {}
    virtual void HideLoadingPanel(bool /*preload*/) {}
};

}

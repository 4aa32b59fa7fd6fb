#pragma once

#include "engine/ui/CanvasParts.h"

namespace Vortak_UI {

// Comes and goes softly, also while the game stands still.
class FadingPanel : public engine::InterfaceComponent {
public:
    void Created() override;
    void Show();
    void Hide();
    // At once.
    void Put(bool isShown);

protected:
    explicit FadingPanel(bool isShown) : m_isShown(isShown) {}

private:
    void Fade(float from, float to);

    engine::Ref<engine::CanvasGroup> m_group;
    bool m_isShown;
};

}

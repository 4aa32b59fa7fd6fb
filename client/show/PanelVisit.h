#pragma once

#include "engine/life/Delegate.h"
#include "engine/object/Component.h"

namespace Ombrin {

// Shows a panel to those who make it as a player will see it, with its script and its stage: goes into the game by
// itself, and opens it there.
class PanelVisit final : public engine::Component {
public:
    // "BagPanel".
    std::string panel;
    engine::Delegate<void()> opened;

    void EachFrame() override;

private:
    double m_nextLook = 0;
    int m_looksInGame = 0;
};

}

#pragma once

#include "client/ui/framework/widgets/layout/ItemPanels.h"

namespace Ombrin {

// Brings the panel with the countdown, which has a script of its own.
class CountDownPanelToAdd : public ItemPanel {
public:
    void Created() override { Load("UICountDownPanel"); }

protected:
    void OnPlaced(engine::Object& item) override;
};

}

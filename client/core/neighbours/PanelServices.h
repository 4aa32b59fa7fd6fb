#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace Ombrin {

class PanelServices : public Neighbour<PanelServices> {
public:
    // Opens the panel of that name in the panel configuration, or closes it.
    virtual void ShowUIPanel(const std::string& /*panel*/, bool /*active*/, const std::string& /*opener*/ = {}) {}
    // Loads it without showing it.
    virtual void PreloadPanel(const std::string& /*panel*/) {}
    // All but the panels of the main and the top layer.
    virtual void ChangeSceneCloseAllUI(bool /*force*/) {}
    // Gives the texts of the topmost canvas their packaged fonts.
    virtual void ChangeCanvasTopAllFont() {}
};

}

#pragma once

#include "client/ui/framework/panels/PanelOwners.h"

namespace Ombrin {

// The client asks for its panels in vain: to open them, and to close them.
struct AskedPanels : PanelOwners {
    bool IsHiddenInReview(const std::string& panel) override {
        names.push_back(panel);
        return true;
    }
    std::vector<std::string> names;
};

}

#pragma once

#include "engine/ui/RectTransform.h"

namespace engine {

// A component that stands on a rectangle of the interface. A plain transform is replaced by one.
class InterfaceComponent : public Component, public WidgetPart {
public:
    RectTransform& GetRectTransform() const;
    // The canvas that shows it; none outside of canvases.
    Canvas* FindCanvas() const { return GetRectTransform().FindCanvas(); }

    void Created() override { GetRectTransform(); }
};

}

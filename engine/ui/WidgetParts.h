#pragma once

namespace engine {

class Canvas;
class CanvasGroup;
class CanvasScaler;
class Graphic;
class LayoutController;
class LayoutSource;
class RectMask;
struct WidgetParts;

// What a component of the interface tells its rectangle.
class WidgetPart {
public:
    virtual ~WidgetPart() = default;
    // Enters itself where the interface looks for its kind.
    virtual void Join(WidgetParts& /*parts*/) {}
    // While it works: its rectangle has another size.
    virtual void RectChanged() {}
    // A group around it lets widgets be used, or no longer does.
    virtual void UseChanged() {}
};

// The working components of one object, by what the interface asks them for.
struct WidgetParts {
    // Also one that is switched off: it hides all that is below it.
    Canvas* canvas = nullptr;
    CanvasGroup* group = nullptr;
    CanvasScaler* scaler = nullptr;
    Graphic* graphic = nullptr;
    RectMask* mask = nullptr;
    bool isHidden = false;
    std::vector<LayoutController*> layouts;
    std::vector<LayoutSource*> sources;
    std::vector<WidgetPart*> all;
};

}

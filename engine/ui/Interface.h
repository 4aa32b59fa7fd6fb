#pragma once

namespace engine {

class Canvas;

// Brings all canvases up to date once a frame, before the drawing: layouts, then what is to be built anew, then the
// meshes that are drawn.
class Interface {
public:
    // At once, for whoever has to read the result.
    static void Update();

    // The working canvases, as they were enabled.
    static const std::vector<Canvas*>& Canvases();

private:
    friend class Canvas;
    struct State;
    static State& Now();
    static void Add(Canvas& canvas);
    static void Remove(Canvas& canvas);
};

// The component types of this folder.
void AddInterfaceTypes();

}

#pragma once

#include "engine/graphics/Backend.h"

namespace engine {

// Where OpenGL draws to.
class GlContext {
public:
    virtual ~GlContext() = default;
    virtual void MakeCurrent() = 0;
    // The size of the window in pixels; 0 by 0 where there is none.
    virtual std::pair<int, int> WindowSize() const { return {0, 0}; }
    // The window's picture is complete.
    virtual void Swap() {}
};

// Draws with OpenGL ES 3.
std::unique_ptr<Backend> MakeOpenGl(std::unique_ptr<GlContext> context);
// Into render textures only, which needs neither a window nor a display. None, with a log line, where there is no
// driver.
std::unique_ptr<Backend> MakeOffscreenOpenGl();

}

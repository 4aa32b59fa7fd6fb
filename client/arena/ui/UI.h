#pragma once

#include "engine/ui/Graphic.h"

// The arena's interface: what lies on its own canvas. It reads the arena, and changes nothing there but the pause and
// the player's moves.
namespace Vortak_UI {

struct UI {
    // For this width the arena's pictures were drawn.
    static constexpr float referenceWidth = 800;
    static float GetScaleFactor();

    // Beside the original, moved by so much, and called like it without a name.
    static engine::Ref<engine::Object> Clone(const engine::Object& original, const std::string& name = {},
                                             engine::Vector3 offset = engine::Vector3(0));
    static void SetAlpha(engine::Graphic& graphic, float alpha);
};

}

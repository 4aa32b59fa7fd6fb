#pragma once

#include "engine/ui/Sprite.h"

namespace Ombrin::Sample {

// The pictures of the sample form. They are drawn here, into one texture, so that the form needs no files.
struct FormShapes {
    engine::Ref<engine::Sprite> panel, menu, button, field, row, pill, knob, check, arrow, gem, weave;

    // Mountains at dawn.
    engine::Ref<engine::Texture> landscape;

    static FormShapes Draw();
};

}

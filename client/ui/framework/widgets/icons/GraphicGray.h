#pragma once

#include "engine/ui/Graphic.h"

namespace Ombrin {

// Takes the colours out of a picture, or gives them back. It gets a material of its own for that, and keeps it.
void SetGraphicGray(engine::Graphic& graphic, bool isGray);

}

#pragma once

#include "client/ui/game/scenes/ModelSelection.h"
#include "engine/object/Object.h"

namespace Ombrin {

// Builds the figure that a panel has chosen and puts it into the panel's scene, where it takes the place of the one
// before. How each kind is built stands in a table.
void CreateSceneModel(engine::Object& scene, ModelSelection& selection);

}

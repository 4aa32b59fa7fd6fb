/*
 * Registers the types for showing figures with the engine, in one call that takes and returns
 * nothing.
 */
#include "client/characters/models/FigureTypes.h"

#include "client/characters/graphics/GraphicToggleSetting.h"
#include "client/characters/graphics/LodGroupExpend.h"
#include "client/characters/shadows/ShadowRender.h"

namespace Ombrin {

void AddFigureTypes() {
    engine::Types::Add<GraphicToggleSetting, LodGroupExpend, ShadowRender>();
}

}

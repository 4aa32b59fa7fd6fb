/*
 * Registers the guide's component classes with the engine's types in one call.
 */
#include "client/ui/game/guide/GuideTypes.h"

#include "client/ui/game/guide/GuideManager.h"

namespace Ombrin {

void AddGuideTypes() {
    engine::Types::Add<Guide, GuideManager, HighLightMask>();
}

}

/*
 * Overwrites mode, start and end of the current environment's fog and nothing else in it.
 */
#include "client/world/scene/SceneFog.h"

namespace Ombrin {

void SceneFog::ChangeFogSetting(engine::FogMode mode, float fogStartDistance, float fogEndDistance) {
    engine::Fog& fog = engine::Environment::Now().fog;
    fog.mode = mode;
    fog.start = fogStartDistance;
    fog.end = fogEndDistance;
}

}

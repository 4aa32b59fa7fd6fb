#pragma once

#include "engine/base/Service.h"

namespace Ombrin::Common {

// What some rules over the configuration need to know of the running game. Whoever owns a fact keeps it up to date.
struct GameFacts {
    std::int32_t sceneId = 0;   // the current scene's, 0 without one
    std::int32_t sceneType = 1; // an ESceneType; the main city without a scene

    static GameFacts& Get() { return engine::Service<GameFacts>::Get(); }
};

}

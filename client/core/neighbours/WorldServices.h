#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace Ombrin {

// Why the game camera draws nothing for a while.
enum class EWorldHider { Cutscene, Dialogue, Film, Panel, InterfaceScene, Loading, Script };

class WorldServices : public Neighbour<WorldServices> {
public:
    // It draws the world unless somebody hides it. Each reason is there once, and ends by itself.
    virtual void HideWorld(EWorldHider, bool /*hide*/) {}
    // Nobody hides it any more.
    virtual void ShowWorld() {}

    virtual void PlayCurSceneBgMusic() {}
};

}

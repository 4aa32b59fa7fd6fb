#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace Ombrin {

// What the world asks of the interface of the game and of the player's settings, which stand above it.
class GameForWorld : public Neighbour<GameForWorld> {
public:
    // The camera that draws the interface.
    virtual void ShowInterface(bool /*show*/) {}
    // The models and places that panels show.
    virtual void ClearInterfaceScenes() {}
    // While a scene wants it so, others, and the player himself, are seen without what they wear.
    virtual void HideFacades(bool /*ofOthers*/, bool /*ofPlayer*/) {}
    // A scene takes too long.
    virtual void ReturnToLogin() {}
};

}

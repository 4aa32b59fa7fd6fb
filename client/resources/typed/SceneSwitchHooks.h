#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace Ombrin {

// What the rest of the game does while one scene takes the place of another.
class SceneSwitchHooks : public Neighbour<SceneSwitchHooks> {
public:
    // The game camera shows nothing meanwhile, and frame times don't count.
    virtual void ShowScene(bool /*show*/) {}
    virtual void MeasureFrames(bool /*measure*/) {}
    // The change failed: there is no scene.
    virtual void ForgetScene() {}
    virtual void ShrinkEntityPools() {}
    virtual bool IsCutscenePlaying() { return false; }
    // The new scene may have effects that go along with the game camera.
    virtual void AttachCameraEffects() {}
    // For the sounds that stand in the scene; 0 while the player wants no music.
    virtual float MusicVolume() { return 0.3f; }
};

}

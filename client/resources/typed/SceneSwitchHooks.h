#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace Ombrin {

// What the rest of the game does while one scene takes the place of another.
class SceneSwitchHooks : public Neighbour<SceneSwitchHooks> {
public:
    // The game camera shows nothing meanwhile.
    virtual void ShowScene(bool /*show*/) {}
    // The change failed: there is no scene.
    virtual void ForgetScene() {}
    // The old scene's entities wait to be used again; no more of them are kept than the settings say.
    virtual void ShrinkEntityPools() {}
    virtual bool IsCutscenePlaying() { return false; }
    // The new scene may have effects that go along with the game camera.
    virtual void AttachCameraEffects() {}
    // For the sounds that stand in the scene; 0 while the player wants no music.
    virtual float MusicVolume() { return 0.3f; }
};

}

#pragma once

#include "schema/config/scene.pb.h"

namespace Ombrin {

// The record of the scene that the player is in: what it is, and what it allows. Without one, and where a scene has
// nothing to see, he can't move by hand.
const Common::Config::CfgSceneSheet& CurrentScene();
// Nobody fights by himself there. A scene with nothing to see leaves this as it was.
bool IsAutoFightClosed();
// Null when he has left it.
void SetCurrentScene(const Common::Config::CfgSceneSheet* scene);

}

#pragma once

#include "client/core/neighbours/Neighbour.h"
#include "engine/life/Delegate.h"

namespace Ombrin {

// Why the game camera draws nothing for a while.
enum class EWorldHider { Cutscene, Dialogue, Film, Panel, InterfaceScene, Loading, Script };

class WorldServices : public Neighbour<WorldServices> {
public:
    // It draws the world unless somebody hides it. Each reason is there once, and ends by itself.
    virtual void HideWorld(EWorldHider, bool /*hide*/) {}
    // Nobody hides it any more.
    virtual void ShowWorld() {}

    // Behind the login, and where roles are made and chosen.
    static constexpr int LoginScene = 999;
    // Calls back once the scene is ready. An unknown scene shows message 80018 and never calls back.
    virtual void LoadLoginScene(int /*sceneId*/, engine::Delegate<void()> /*ready*/, bool /*isReturnLogin*/) {}

    // Another music than the scene's own, by its sound id, and that again.
    virtual void ChangeSceneBgMusic(int /*audioId*/) {}
    virtual void PlayCurSceneBgMusic() {}

    // How far the scene is that the player waits for; 1 once it stands.
    virtual float LoadingProgress() { return 1; }

    virtual void InitPortals() {}
    // The joystick tells where it was touched.
    virtual void AddTouchDown(engine::Delegate<void(float x, float y)>) {}
};

}

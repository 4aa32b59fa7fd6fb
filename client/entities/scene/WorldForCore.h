#pragma once

#include "client/core/neighbours/WorldServices.h"

namespace Ombrin {

// What the core, the login and panels ask of the world and its scenes.
class WorldForCore : public WorldServices {
public:
    void HideWorld(EWorldHider reason, bool hide) override;
    void ShowWorld() override;

    void LoadLoginScene(int sceneId, engine::Delegate<void()> ready, bool isReturnLogin) override;
    void ChangeSceneBgMusic(int audioId) override;
    void PlayCurSceneBgMusic() override;
    float LoadingProgress() override;

    void InitPortals() override;
    void AddTouchDown(engine::Delegate<void(float x, float y)> touched) override;
};

}

#pragma once

#include "engine/base/Math.h"

namespace Ombrin {

// What the client asks of the scene server about scenes. Without a connection all of it is dropped.
class SceneRequests {
    using Vector3 = engine::Vector3;

public:
    // The client is ready for what happens in the scene.
    static void EnterReady();
    // It did not follow the last switch, and stays here.
    static void StayAt(std::int32_t sceneId, std::int32_t line, Vector3 position);

    // These three end the player's skill and cover the screen until the answer comes.
    static void SwitchScene(std::int32_t sceneId, std::int32_t line);
    static void SwitchLine(std::int32_t line);
    static void EnterDungeon(std::int32_t sceneId);

    // No way leads there: the server may know one.
    static void HelpFindPath(Vector3 destination);
    // The player stands where a task's dungeon begins.
    static void BeginTaskDungeon(std::int32_t taskId);
    // The player has seen a cutscene, or can't.
    static void FinishCinema(std::int32_t cinemaId);
};

}

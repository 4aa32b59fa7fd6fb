#pragma once

#include "client/world/base/Walker.h"
#include "client/world/ways/PathTypes.h"

namespace Ombrin {

// The current scene and line where none are given.
struct AIDestination {
    std::optional<std::int32_t> scene, line;
    engine::Vector3 position{0};
};

struct AIManner {
    bool track = false;
    bool isCameraFollow = false;
    float offset = 0;
    EAIMoveArrivedType arrivedType = EAIMoveArrivedType::EType_Normal;
    bool needServerHelp = true;
};

// An errand: where to go, and what to do there.
struct AIAction {
    // What it is about. Which of these count goes by its kind.
    struct Subject {
        std::int32_t skill = 0, creature = 0, function = 0, task = 0, item = 0, dungeon = 0, cutscene = 0;
        // Whom an attack follows.
        std::int32_t target = 0;
    };

    EAIActionType type = EAIAction_None;
    std::int32_t scene = 0;
    // 0 is any.
    std::int32_t line = 0;
    engine::Vector3 position{0};
    float offset = 0;
    EAIMoveArrivedType arrivedType = EAIMoveArrivedType::EType_Normal;
    bool isTouchMove = false;
    bool isCameraFollow = false;
    Subject subject = {};

    // The walk is over.
    void Execute(const engine::Ref<Walker>& walker, bool success) const;
    static const char* Name(EAIActionType type);
};

}

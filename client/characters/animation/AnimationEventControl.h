#pragma once

#include "engine/life/Delegate.h"
#include "engine/object/Object.h"

namespace Ombrin::Common {

// Hears the timed events of a model whose animations are the states of its own controller.
class AnimationEventControl final : public engine::Component {
public:
    engine::Delegate<void(const std::string&)> aniEventHandler;

    // In each clip of this name that has no events yet.
    void RegisterAniEventHandler(const std::string& animName, float startTime, float loopInterval);
    void ActionAniEvent(const std::string& eventName) { aniEventHandler(eventName); }
    static void Fields(engine::FieldList& fields);
};

// For events that an author sets in a clip.
class AnimationTriggerEvent final : public engine::Component {
public:
    void OnLevelUpEvent();
    static void Fields(engine::FieldList& fields);
};

}

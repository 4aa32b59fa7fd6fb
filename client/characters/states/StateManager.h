#pragma once

#include "client/characters/states/AnimatorStateManager.h"

namespace Ombrin {

// A small behaviour of one character.
class LogicState {
public:
    virtual ~LogicState() = default;
    virtual void OnUpdate() = 0;
    // Another life begins.
    virtual void Clear() {}
};

// Everything about a character that is a state: whether it was knocked up, what it does by itself, and what is seen of
// it. Each character has one.
class StateManager {
public:
    // The entity outlives it.
    explicit StateManager(Common::AnimatedEntity& entity) : mAnimatorManager(entity, mStateCommand) {}

    StateCommand& stateCommand() { return mStateCommand; }
    AnimatorStateManager& animator() { return mAnimatorManager; }
    void RegisterLogicState(std::unique_ptr<LogicState> state) { mLogicStates.push_back(std::move(state)); }

    // Once a frame.
    void OnUpdate();
    // For the next character: as new.
    void Clear();

private:
    StateCommand mStateCommand;
    AnimatorStateManager mAnimatorManager;
    std::vector<std::unique_ptr<LogicState>> mLogicStates;
};

}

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
    explicit StateManager(Common::AnimatedEntity& entity) : m_animatorManager(entity, m_stateCommand) {}

    StateCommand& stateCommand() { return m_stateCommand; }
    AnimatorStateManager& animator() { return m_animatorManager; }
    void RegisterLogicState(std::unique_ptr<LogicState> state) { m_logicStates.push_back(std::move(state)); }

    // Once a frame.
    void OnUpdate();
    // For the next character: as new.
    void Clear();

private:
    StateCommand m_stateCommand;
    AnimatorStateManager m_animatorManager;
    std::vector<std::unique_ptr<LogicState>> m_logicStates;
};

}

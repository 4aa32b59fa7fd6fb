/*
 * Runs one character's states in a fixed order: knock-ups end first, behaviours act next, and the
 * animator comes last and sees the outcome of both.
 */
#include "client/characters/states/StateManager.h"

namespace Ombrin {

void StateManager::OnUpdate() {
    m_stateCommand.OnUpdate();
    for (std::size_t i = 0; i < m_logicStates.size(); ++i)
        m_logicStates[i]->OnUpdate();
    m_animatorManager.OnUpdate();
}

void StateManager::Clear() {
    // Assigned in place, because the animator holds a reference to this very object.
    m_stateCommand = StateCommand();
    m_animatorManager.Clear();
    for (const std::unique_ptr<LogicState>& state : m_logicStates)
        state->Clear();
}

}

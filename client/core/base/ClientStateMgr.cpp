/*
 * Holds one state for each type and moves the client between them. m_states owns the states,
 * m_curState only refers to one. A change asks both sides, leaves the old state, switches, tells
 * the listeners and then enters the new one.
 */
#include "client/core/base/ClientStateMgr.h"

namespace Ombrin {

void ClientStateMgr::DoUpdate(float frameTime) {
    if (m_curState)
        m_curState->OnUpdate(frameTime);
}

void ClientStateMgr::AddState(std::unique_ptr<GameState> state) {
    if (state)
        m_states[state->gameStateType()] = std::move(state);
}

void ClientStateMgr::RemoveState(EGameStateType type) {
    m_states.erase(type);
}

bool ClientStateMgr::EnterState(EGameStateType type) {
    // Entering the type that is already current succeeds without Leave, event or Enter.
    GameState* const current = m_curState.Get();
    if (current && current->gameStateType() == type)
        return true;
    const auto found = m_states.find(type);
    if (found == m_states.end())
        return false;
    GameState& next = *found->second;
    // Both are asked, whatever the first says.
    const bool mayLeave = !current || current->TryLeaveGameState(next);
    const bool mayEnter = next.TryEnterGameState(current);
    if (!mayLeave || !mayEnter)
        return false;
    if (current)
        current->Leave(next);
    // Switched before the event, so that listeners who ask cur_stateType get the new type, though
    // its Enter has yet to run.
    m_curState = next;
    StateChanged.Raise();
    next.Enter(current);
    return true;
}

EGameStateType ClientStateMgr::cur_stateType() const {
    return m_curState ? m_curState->gameStateType() : EGameStateType::None;
}

}

#include "client/characters/states/StateManager.h"

namespace Ombrin {

void StateManager::OnUpdate() {
    mStateCommand.OnUpdate();
    for (std::size_t i = 0; i < mLogicStates.size(); ++i)
        mLogicStates[i]->OnUpdate();
    mAnimatorManager.OnUpdate();
}

void StateManager::Clear() {
    mStateCommand = StateCommand();
    mAnimatorManager.Clear();
    for (const std::unique_ptr<LogicState>& state : mLogicStates)
        state->Clear();
}

}

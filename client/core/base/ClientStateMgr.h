#pragma once

#include "client/core/base/SingleManager.h"
#include "engine/life/Event.h"

namespace Ombrin {

// What the client is doing, as a whole. Scripts know the states by number.
enum class EGameStateType { None = -1, Launch = 0, Update = 1, Login = 2, CreateRole = 3, SelectRole = 4, Game = 5 };

class GameState : public engine::Mortal {
public:
    explicit GameState(EGameStateType type) : m_gameStateType(type) {}

    EGameStateType gameStateType() const { return m_gameStateType; }

    virtual void OnUpdate(float /*frameTime*/) {}
    // The state before is none at the first change.
    virtual void Enter(GameState* /*preState*/) {}
    virtual void Leave(GameState& /*nextState*/) {}
    // A change happens only when both agree.
    virtual bool TryEnterGameState(GameState* /*preState*/) { return true; }
    virtual bool TryLeaveGameState(GameState& /*nextState*/) { return true; }

private:
    EGameStateType m_gameStateType;
};

class ClientStateMgr : public BaseSingle<ClientStateMgr> {
public:
    void OnInit() override { isInited = true; }
    void DoUpdate(float frameTime) override;

    // Replaces a state of the same type.
    void AddState(std::unique_ptr<GameState> state);
    void RemoveState(EGameStateType type);

    // True when the client is in that state afterwards. False for a type without a state, and when the state that is
    // left or the one that comes refuses.
    bool EnterState(EGameStateType type);
    EGameStateType cur_stateType() const;
    // After the old state is left and before the new one is entered.
    engine::Event<> StateChanged;

private:
    std::map<EGameStateType, std::unique_ptr<GameState>> m_states;
    engine::Ref<GameState> m_curState;
};

}

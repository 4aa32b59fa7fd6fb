/*
 * Declares the states from launch through login and roles to the game; each gives its type to the
 * base class, and that type is how it is entered and recognised. They override only the moments at
 * which they have something to do, so LaunchState, for one, has no Leave.
 */
#pragma once

#include "client/core/base/ClientStateMgr.h"

namespace Ombrin {

class LaunchState : public GameState {
public:
    LaunchState() : GameState(EGameStateType::Launch) {}
    void Enter(GameState* preState) override;
};

class LoginState : public GameState {
public:
    LoginState() : GameState(EGameStateType::Login) {}
    void Enter(GameState* preState) override;
    void Leave(GameState& nextState) override;
    void OnUpdate(float frameTime) override;
};

class CreateRoleState : public GameState {
public:
    CreateRoleState() : GameState(EGameStateType::CreateRole) {}
    void Enter(GameState* preState) override;
    void Leave(GameState& nextState) override;

private:
    /* Comes when the login scene is ready, which may be after Leave. */
    void OnSceneLoaded();
};

class SelectRoleState : public GameState {
public:
    SelectRoleState() : GameState(EGameStateType::SelectRole) {}
    void Enter(GameState* preState) override;
    void Leave(GameState& nextState) override;

private:
    /* Runs twice for one entry: at once, and when the scene is ready. */
    void LoadCallback();
};

class MainGameState : public GameState {
public:
    MainGameState() : GameState(EGameStateType::Game) {}
    void Enter(GameState* preState) override;
    void Leave(GameState& nextState) override;
};

void AddGameStates(ClientStateMgr& states);

}

/*
 * Plays the part of a user through login, the making of a role and the entry into the game. Visit
 * looks at the client's state once a frame and acts when it has changed; the step it takes is
 * meant to lead to the next state.
 */
#include "devserver/visitor/Visitor.h"

#include "client/core/base/ClientStateMgr.h"
#include "client/net/login/LoginManager.h"
#include "engine/base/Log.h"

namespace DevServer {

using engine::LogInfo;
using Ombrin::ClientStateMgr;
using Ombrin::EGameStateType;
using Ombrin::LoginManager;

void Visitor::Fields(engine::FieldList& fields) {
    fields.Add("port", &Visitor::port);
}

engine::Task Visitor::Visit() {
    LoginManager& login = LoginManager::GetInstance();
    EGameStateType seen = EGameStateType::None;
    for (;; co_await engine::NextFrame()) {
        const EGameStateType state = ClientStateMgr::GetInstance().cur_stateType();
        // Stores the new state and compares the one before, so each step is taken once per change
        // and not once per frame.
        if (std::exchange(seen, state) == state)
            continue;
        if (state == EGameStateType::Login) {
            LogInfo("The visitor stands at the login screen and logs in at port {0}", port);
            // Visit looks at no further states until this has ended.
            co_await LogIn();
        } else if (state == EGameStateType::CreateRole) {
            LogInfo("The account has no role yet: the visitor makes one");
            login.OnCreateRole("Visitor", 1, 1);
        } else if (state == EGameStateType::SelectRole) {
            LogInfo("The visitor enters the game as {0}", login.GetPBAccRole4Login(0)->role_name());
            login.JoinGame(0);
        } else if (state == EGameStateType::Game) {
            LogInfo("The visitor is in the game");
        }
    }
}

engine::Task Visitor::LogIn() {
    LoginManager& login = LoginManager::GetInstance();
    login.LoginSDKEntrance();
    // The login at the game server waits for the result of the first step, for as many frames as
    // that takes.
    while (!login.LoginRequestresult)
        co_await engine::NextFrame();
    login.LoginEntrance("", "", "127.0.0.1", std::to_string(port));
}

}

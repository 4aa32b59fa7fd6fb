#pragma once

namespace Ombrin {

// The road from the login panel into the game. In each step the client waits for one thing:
//
//     step           what has to come                   what follows
//     ConnectLogin   the login server's connection      the account's data are asked for
//     LoginData      the account with its roles         the screen on which a role is chosen or made
//     CreateRole     the list with the new role         it joins the game
//     JoinGame       the scene server's address         the connection goes there
//     ConnectScene   the scene server's connection      the role asks to enter
//     EnterScene     the player's entity                the game
//
// How long each may take, and what happens when it fails, stands in LoginManager.cpp.
enum class LoginStep { ConnectLogin, LoginData, CreateRole, JoinGame, ConnectScene, EnterScene };

// Why the client returned to the login screen. Scripts may give other numbers.
enum class ReturnReason {
    // By the player's wish out of the game, which the channel hears of.
    ExitGame = 0,
    Logout = 1,
    CreateRoleTimeout = 2,
    NoJoinReply = 3,
    JoinRefused = 4,
    JoinTimeout = 5,
    ConnectSceneTimeout = 6,
    // No answer that can be read, the second refusal in a row, or no new login after the first.
    EnterRefused = 7,
    NoPlayerEntity = 8,
    EnterTimeout = 9,
    ConnectSceneFailed = 11,
    SceneLoadingTimeout = 12,
};

// What the platform and the player hear of a failure, and whether the client returns to the login screen.
struct LoginFailure {
    enum Server { AtLogin, AtScene };

    // Without a text the platform is not told. The return code, where there is one, stands behind it.
    const char* report = nullptr;
    Server server = AtLogin;
    // The number of a text that the scripts show. A return code takes its place.
    std::int32_t message = 0;
    std::optional<ReturnReason> reason = {};
    // The text waits for the login screen.
    bool isShownThere = false;
};

}

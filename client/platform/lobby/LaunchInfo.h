#pragma once

#include <string>

// Who the player is for the platform on the desktop that started the game. Empty for everybody else. This folder uses
// the standard library alone, so that the Windows build has it too.
namespace QQGameMsg {

// From the game lobby.
struct QQGameInfo {
    std::string openID, openKey;
    // The end of the name of the lobby's pipe.
    std::string pipeName;
    std::string pfKey;
    std::string pID;
    // Under which the system groups the game's windows.
    std::string modelID;

    static QQGameInfo& Instance() {
        static QQGameInfo info;
        return info;
    }
};

}

namespace QhGameMsg {

// From the other platform's launcher.
struct QhGameInfo {
    std::string authKey, uid;

    static QhGameInfo& Instance() {
        static QhGameInfo info;
        return info;
    }
};

}

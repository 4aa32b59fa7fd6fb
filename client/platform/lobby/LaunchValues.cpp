#include "client/platform/lobby/LaunchValues.h"

namespace Ombrin {

std::vector<std::string> SplitAt(const std::string& text, char separator) {
    std::vector<std::string> pieces(1);
    for (const char letter : text) {
        if (letter == separator)
            pieces.emplace_back();
        else
            pieces.back() += letter;
    }
    return pieces;
}

void ReadLobbyValues(const std::string& argument, QQGameMsg::QQGameInfo& info) {
    using Info = QQGameMsg::QQGameInfo;
    constexpr std::pair<const char*, std::string Info::*> Names[] = {
        {"ID", &Info::openID},       {"Key", &Info::openKey}, {"PROCPARA", &Info::pipeName},
        {"ModelID", &Info::modelID}, {"PID", &Info::pID},     {"pfkey", &Info::pfKey},
    };
    for (const std::string& part : SplitAt(argument, ',')) {
        const std::vector<std::string> pair = SplitAt(part, '=');
        for (const auto& [name, field] : Names)
            if (pair.size() == 2 && pair[0] == name)
                info.*field = pair[1];
    }
}

void ReadLauncherValues(std::span<const std::string> arguments, QhGameMsg::QhGameInfo& info,
                        const std::function<void(const std::string& text, bool isError)>& log,
                        const std::function<void()>& quit) {
    if (arguments.size() < 2) {
        log("The game has to be started by the launcher: its launch arguments are missing", true);
        return quit();
    }
    for (const std::string& argument : arguments) {
        const bool isSecret = argument.find("auth_key") != std::string::npos;
        log("arg ee + " + (isSecret ? "auth_key" : argument), false);
        const std::vector<std::string> pair = SplitAt(argument, ':');
        if (pair.size() != 2)
            continue;
        if (pair[0] == "auth_key")
            info.authKey = pair[1];
        else if (pair[0] == "uid")
            info.uid = pair[1];
    }
    log("  uid ++ " + info.uid, false);
}

}

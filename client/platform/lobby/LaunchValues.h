#pragma once

#include <functional>
#include <span>
#include <vector>

#include "client/platform/lobby/LaunchInfo.h"

namespace Ombrin {

// The pieces between the separators, the empty ones too.
std::vector<std::string> SplitAt(const std::string& text, char separator);

// What the lobby says in one argument: "ID=...,Key=...,PROCPARA=...". What is no pair, or has another name, is left.
void ReadLobbyValues(const std::string& argument, QQGameMsg::QQGameInfo& info);

// What the other launcher says in any argument: "auth_key:..." and "uid:...". The program's path comes first; with
// nothing else the game was not started by the launcher, and quits. The key is not logged.
void ReadLauncherValues(std::span<const std::string> arguments, QhGameMsg::QhGameInfo& info,
                        const std::function<void(const std::string& text, bool isError)>& log,
                        const std::function<void()>& quit);

}

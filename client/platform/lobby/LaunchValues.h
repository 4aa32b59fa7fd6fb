#pragma once

#include <functional>
#include <span>
#include <vector>

#include "client/platform/lobby/LaunchInfo.h"

namespace Ombrin {

// The pieces between the separators, the empty ones too.
std::vector<std::string> SplitAt(const std::string& text, char separator);

// What the lobby says in one argument: "ID=...,Key=...,PROCPARA=...". What is no pair, or has another name, is passed by.
void ReadLobbyValues(const std::string& argument, QQGameMsg::QQGameInfo& info);

// What the other launcher says in any argument: "auth_key:..." and "uid:...". The program's path comes first. False when
// there is no argument. The key is not logged.
bool ReadLauncherValues(std::span<const std::string> arguments, QhGameMsg::QhGameInfo& info,
                        const std::function<void(const std::string&)>& log);

}

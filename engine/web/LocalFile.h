#pragma once

#include "engine/web/Transfer.h"

namespace engine {

// The file that a "file://" address or a path into the packaged folder names; none for everything else.
std::optional<std::string> LocalPath(const std::string& address);

// Carries out a request with a local file in place of a server.
NextStep AnswerFromFile(Transfer& transfer, const std::string& path);

}

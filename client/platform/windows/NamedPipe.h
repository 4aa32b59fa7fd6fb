#pragma once

#include "client/platform/lobby/NamedPipeClient.h"

namespace Ombrin {

// The lobby's pipe as Windows has it; none when nobody has made it within the time.
std::unique_ptr<QQGameMsg::Pipe> OpenNamedPipe(const std::string& path, std::chrono::milliseconds limit);

}

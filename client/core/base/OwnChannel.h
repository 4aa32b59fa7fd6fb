#pragma once

#include "engine/base/Service.h"
#include "schema/startup/servers.pb.h"

namespace Ombrin {

// The record of the channel that the client was published on. All defaults until the start has read it.
inline StartUp::ADIDConfig& OwnChannel() {
    return engine::Service<StartUp::ADIDConfig>::Get();
}

}

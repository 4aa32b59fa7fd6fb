#pragma once

#include "client/core/neighbours/Neighbour.h"
#include "schema/startup/servers.pb.h"

namespace Ombrin {

// The server that the player chose.
struct ServerFacts {
    std::int32_t gatewayId = 0;
    std::int32_t serverId = 0;
    std::string name;
    std::string openTime;
};

struct VersionFacts {
    std::string applicationText;
    std::string resourcesText;
};

// What the client learns of its channel and its servers at the start.
class ServerServices : public Neighbour<ServerServices> {
public:
    // The channel that the client was published on; none without these services.
    virtual const StartUp::ADIDConfig* Channel() { return nullptr; }
    // All defaults then.
    const StartUp::ADIDConfig& ChannelValues() {
        const StartUp::ADIDConfig* const channel = Channel();
        return channel ? *channel : StartUp::ADIDConfig::default_instance();
    }
    virtual VersionFacts Versions() { return {}; }

    virtual ServerFacts ActiveServer() { return {}; }
    virtual std::uint32_t GameId() { return 0; }
};

}

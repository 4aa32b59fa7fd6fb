#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace Ombrin {

// Where the client plays, for its reports.
class ServerServices : public Neighbour<ServerServices> {
public:
    virtual std::int32_t GatewayId() { return 0; }
    virtual std::uint32_t GameId() { return 0; }
};

}

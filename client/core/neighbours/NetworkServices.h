#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace google::protobuf {
class Message;
}

namespace Ombrin {

class NetworkServices : public Neighbour<NetworkServices> {
public:
    // Dropped while there is no connection.
    virtual void Send(std::int32_t /*messageId*/, const google::protobuf::Message&) {}
};

}

#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace Ombrin {

// What the channel SDK says of the channel, for the start that looks for its record.
class SdkServices : public Neighbour<SdkServices> {
public:
    virtual std::int32_t getAppID() { return 0; }
    virtual std::string getGID() { return {}; }
    virtual std::string getPID() { return {}; }
};

}

#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace Ombrin {

// The few configuration values that the core's own helpers read.
class ConfigServices : public Neighbour<ConfigServices> {
public:
    // The text of the table "static_string"; the key itself when the table lacks it.
    virtual std::string GetStaticString(const std::string& /*key*/) { return {}; }
    // The lines that a private chat log keeps.
    virtual int PrivateChatLines() { return 100; }
};

}

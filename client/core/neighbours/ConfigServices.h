#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace Ombrin {

// When the client saves power because nobody touches it.
struct PowerSavingSetting {
    float threshold = 30;
    int checkInterval = 100;
    int frameRate = 15;
};

// The few configuration values that the core's own helpers read.
class ConfigServices : public Neighbour<ConfigServices> {
public:
    // The text of the table "static_string"; the key itself when the table lacks it.
    virtual std::string GetStaticString(const std::string& /*key*/) { return {}; }
    // The lines that a private chat log keeps.
    virtual int PrivateChatLines() { return 100; }
    virtual std::optional<PowerSavingSetting> PowerSaving() { return {}; }
};

}

/*
 * Defines the message that travels from Facade to commands and views, along with a set of message
 * names. Controller chooses the receiver by Name alone; Body and Type are for whoever receives it.
 */
#pragma once

#include "engine/life/Value.h"

namespace Voltis::Core {

struct Message {
    std::string Name;
    engine::Value Body{};
    std::string Type;

    std::string Text() const {
        // Stands in for an empty body or type, so "Type:null" is printed; an empty name stays
        // blank.
        const auto orNull = [](const std::string& text) { return text.empty() ? std::string("null") : text; };
        return "Notification Name: " + Name + "\nBody:" + orNull(Body.Text()) + "\nType:" + orNull(Type);
    }
};

}

namespace Ombrin {

// The names of the framework's messages.
struct NotiConst {
    static constexpr const char* START_UP = "StartUp";
    static constexpr const char* DISPATCH_MESSAGE = "DispatchMessage";
    static constexpr const char* UPDATE_MESSAGE = "UpdateMessage";
    static constexpr const char* UPDATE_EXTRACT = "UpdateExtract";
    static constexpr const char* UPDATE_DOWNLOAD = "UpdateDownload";
    static constexpr const char* UPDATE_PROGRESS = "UpdateProgress";
};

}

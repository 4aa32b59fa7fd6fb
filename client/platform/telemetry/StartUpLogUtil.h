#pragma once

namespace Ombrin {

// How far this run got, for the operator. The platform and the publisher have a channel each; their addresses come with
// the channel record, so the first milestones wait for it and are sent, in order, before the next one.
class StartUpLogUtil {
public:
    // To the platform, as the step "new<message>".
    static void AddLog(const std::string& message);
    // To the publisher, by a code such as "n10001".
    static void AddTavoLog(const std::string& eventName);
};

}

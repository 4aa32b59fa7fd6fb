#pragma once

#include "client/core/neighbours/Neighbour.h"
#include "engine/life/Value.h"

namespace Ombrin {

// A call that the Android side could not carry out.
class AndroidError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// The other half of the client on a phone: objects whose methods are called by name. They are the activity that hosts
// the game, and plugins, which go by the name of their class. Main thread only.
//
//     const auto gid = Android::Ask<std::string>(Android::Activity, "getGID");
//
// DesktopAndroid answers unless something else is installed.
class Android : public Neighbour<Android> {
public:
    static constexpr const char* Activity = "activity";
    // The scene object that hears what the Android side has to say.
    static constexpr const char* Listener = "(sdk_callback)";

    // Throws what went wrong, an AndroidError as a rule.
    virtual engine::Value Call(const std::string& object, const std::string& method,
                               const engine::ValueList& arguments) = 0;

    // R's default when the answer is of another kind.
    template <class R, class... Args>
    static R Ask(const std::string& object, const std::string& method, const Args&... args) {
        return Get().Call(object, method, {engine::Value(args)...}).template To<R>();
    }
    template <class... Args>
    static void Tell(const std::string& object, const std::string& method, const Args&... args) {
        Get().Call(object, method, {engine::Value(args)...});
    }
    // For the Android side, from any thread: runs the operation of that name on the listener, in the next frame.
    static void Send(const std::string& message, const std::string& text = {});

private:
    friend class Neighbour<Android>;
    static std::unique_ptr<Android> Default();
};

}

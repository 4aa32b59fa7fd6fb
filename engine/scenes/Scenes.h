#pragma once

#include "engine/frame/Pending.h"

namespace engine {

// Replaces what stands in the scene tree. A scene is a file "town.scene" in a package, written like an object template
// whose children are the roots of the scene.
class Scenes {
public:
    // There without any package.
    static constexpr std::string_view Empty = "empty";

    // Loads the scene out of the packages that are open, or the built-in resources, in the background. Then, in one
    // frame, all objects that are not persistent are destroyed and those of the new scene appear; the packages may
    // close after that. Several loads follow one another.
    //
    // Gives false, with a log line, when there is no such scene; the old one stays.
    static Pending<bool> Load(std::string_view name);

    // The one that was loaded last, "empty" at first.
    static const std::string& Current();

private:
    struct State;
};

}

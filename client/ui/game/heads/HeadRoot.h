#pragma once

#include "engine/object/Transform.h"

namespace Ombrin {

// The canvas in the world that has all head bars. It stays for the whole run, and is shown and hidden with the main
// interface.
class HeadRoot {
public:
    // Made when it is missing.
    static engine::Transform& Get();
    static void SetAllHeadActive(bool active);
};

}

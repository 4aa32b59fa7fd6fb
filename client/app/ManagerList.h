#pragma once

#include "client/core/base/SingleManager.h"

namespace Ombrin {

// The managers that the main loop steps, in their order.
class ManagerList {
public:
    using Managers = std::vector<engine::Ref<SingleManager>>;

    static Managers& Get();
    // Makes them and appends them.
    static void Fill();
    // Those that appear meanwhile are reached too. One that fails is logged and the next goes on.
    static void Update(float frameTime);
};

}

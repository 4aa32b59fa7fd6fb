#pragma once

#include "engine/base/Setting.h"
#include "engine/object/Component.h"

namespace Ombrin {

// Stands on "GameManager" in the first scene and starts the client.
class Main : public engine::Component {
public:
    // The scripts of a 64-bit process come from folders of their own.
    static inline engine::Setting<bool> s_android64{false};
    static inline engine::Setting<bool> s_Enable64{false};

    void Started() override;
};

}

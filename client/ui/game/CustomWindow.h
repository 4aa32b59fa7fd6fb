#pragma once

#include "engine/base/Setting.h"
#include "engine/object/Object.h"

namespace Ombrin {

// Says whose game this is. It is built without any package, and hidden from ordinary use: on the login screen it opens
// when somebody touches the screen for two minutes.
class CustomWindow : public engine::Component {
public:
    // Whether it looks out for such a touch, and how many seconds that has to last.
    static inline engine::Setting<bool> sEnableUpdate{true};
    static inline engine::Setting<float> clickTime{120};

    static void Show();
    // Once a frame, while the login screen is there.
    static void UpdateShow(float deltaTime);
    static void ClearClickTime();

private:
    // Stays for the whole run.
    static inline engine::Ref<engine::Object> sCanvasObj;
    static inline engine::Setting<double> timeLock{0};
};

}

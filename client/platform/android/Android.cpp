#include "client/platform/android/Android.h"

#include "client/platform/android/DesktopAndroid.h"
#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "engine/object/Object.h"

namespace Ombrin {

std::unique_ptr<Android> Android::Default() {
    return std::make_unique<DesktopAndroid>();
}

void Android::Send(const std::string& message, const std::string& text) {
    engine::MainThread::Post([message, text] {
        const auto listener = engine::Object::Find(Listener);
        if (!listener || !listener->Send(message, text))
            engine::LogWarning("Nobody hears the Android side's \"{0}\"", message);
    });
}

}

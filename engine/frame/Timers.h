#pragma once

#include "engine/life/Delegate.h"

namespace engine {

// Calls at a later time of the game, keyed by the callback itself: whoever can name the callback can cancel it. A
// callback whose target has died is dropped. It receives the seconds since it was set. They fire after the per-frame
// hooks, in the order in which they are due.
class Timers {
public:
    using Callback = Delegate<void(float elapsed)>;

    // Setting the same callback again adds another call.
    static void After(double seconds, Callback callback);
    // Every `interval` seconds, for `total` seconds or for ever; then `end`, when it is given.
    static void Every(double interval, Callback callback, double total = 0, Callback end = {});

    static void Cancel(const Callback& callback);
    static void CancelAllOf(const Mortal& target);
};

}

#pragma once

namespace engine {

// Background threads for what would hold up a frame: reading and decoding. Not for work that waits for somebody else,
// a server for example: it would keep the others out.
class Workers {
public:
    // `work` runs on another thread, and `then` after it on the main thread, in the results phase.
    //
    // While frames are stepped by hand, each results phase waits for the work that was begun: a test sees the same
    // every time.
    static void Run(std::function<void()> work, std::function<void()> then);

private:
    struct State;
};

}

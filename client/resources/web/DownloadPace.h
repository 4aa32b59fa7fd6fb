#pragma once

#include <atomic>

namespace Ombrin {

// Lets a download in the background have only so many bytes, so that the game keeps its share of the network. The web
// thread asks, the main thread hands out.
class DownloadPace {
public:
    // What is not used is not saved up.
    void Give(std::int64_t bytes) { m_left = std::min(m_left + bytes, bytes); }
    // What one piece takes too much is missing from the next shares.
    bool MayTake(std::size_t bytes) {
        if (m_left <= 0)
            return false;
        m_left -= static_cast<std::int64_t>(bytes);
        return true;
    }

private:
    std::atomic<std::int64_t> m_left = 0;
};

}

#pragma once

#include <chrono>
#include <thread>

// For what comes from another thread, process or machine:
//
//     for (Patience patience; !hasCome && patience.Lasts();)
//         Frame::Step(0.01);
//
// Lasts for as long as the busiest machine needs. Nothing waits for it when all is well.
class Patience {
public:
    explicit Patience(std::chrono::microseconds pause = std::chrono::milliseconds(1)) : m_pause(pause) {}

    // Lets the others work for a moment.
    bool Lasts() const {
        std::this_thread::sleep_for(m_pause);
        return std::chrono::steady_clock::now() < m_end;
    }

private:
    std::chrono::microseconds m_pause;
    std::chrono::steady_clock::time_point m_end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
};

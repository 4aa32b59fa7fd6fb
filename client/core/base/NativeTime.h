#pragma once

#include "client/core/base/BaseManager.h"

namespace Ombrin {

// A tick that stands still during a frame, and the server's time in seconds by that tick, for the scripts.
class NativeTime : public Singleton<NativeTime> {
public:
    // Milliseconds since the start, of this frame.
    std::int64_t tick_time() const { return m_tickTime; }

    std::int32_t server_time() const {
        return m_serverTime + static_cast<std::int32_t>((m_tickTime - m_serverClip) / 1000);
    }
    void set_server_time(std::int32_t seconds);

    void OnUpdate(float frameTime) override;

    // The device's local date of a Unix time.
    static std::tm GetDateBySeconds(std::uint32_t seconds);

private:
    std::int64_t m_tickTime = 0;
    std::int32_t m_serverTime = 0;
    // The tick at which the server's time was told.
    std::int64_t m_serverClip = 0;
};

}

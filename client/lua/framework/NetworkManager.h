#pragma once

#include <mutex>

#include "client/core/framework/Facade.h"
#include "client/lua/framework/ByteBuffer.h"

namespace Voltis {

// What became of a socket.
struct Protocal {
    static constexpr int Connect = 101;
    static constexpr int Exception = 102;
    static constexpr int Disconnect = 103;
};

// The framework's own road for socket messages: they wait here for the next frame, whatever thread they come from, and
// go out as the message "DispatchMessage".
class NetworkManager : public Core::Manager {
public:
    static void AddEvent(std::int32_t messageId, std::shared_ptr<ByteBuffer> data);

    // A function of the scripts' module "Network".
    void CallMethod(const std::string& function);
    void OnInit() { CallMethod("Start"); }
    void Unload() { CallMethod("Unload"); }

    void EachFrame() override;
    void Destroyed() override;

private:
    using Event = std::pair<std::int32_t, std::shared_ptr<ByteBuffer>>;

    static inline std::mutex m_lockObject;
    static inline std::vector<Event> m_events;
};

}

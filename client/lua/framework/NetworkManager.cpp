#include "client/lua/framework/NetworkManager.h"

#include "client/lua/binding/LuaCalls.h"
#include "engine/base/Log.h"

namespace Voltis {

void NetworkManager::AddEvent(std::int32_t messageId, std::shared_ptr<ByteBuffer> data) {
    const std::lock_guard lock(m_lockObject);
    m_events.emplace_back(messageId, std::move(data));
}

void NetworkManager::EachFrame() {
    std::vector<Event> events;
    {
        const std::lock_guard lock(m_lockObject);
        events.swap(m_events);
    }
    for (const auto& [messageId, data] : events) {
        const engine::ValueList body{messageId, data ? data->ToBytes() : std::string()};
        facade().SendMessageCommand(Ombrin::NotiConst::DISPATCH_MESSAGE, body);
    }
}

void NetworkManager::CallMethod(const std::string& function) {
    Util::Call("Network", function);
}

void NetworkManager::Destroyed() {
    engine::Guarded("Network.Unload", [this] { Unload(); });
    engine::LogInfo("~NetworkManager was destroy");
}

}

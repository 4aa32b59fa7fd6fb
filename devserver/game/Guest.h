#pragma once

#include <functional>
#include <memory>

#include "schema/devserver/world.pb.h"

struct Being;
class Line;

// Somebody who is connected.
struct Guest {
    std::function<void(std::int32_t messageId, const google::protobuf::Message& notice)> tell;
    // Tells him why, and ends the connection.
    std::function<void(int code)> sendAway;
    DevServer::Account* account = nullptr;
    // In a scene: among whom, and who he is there.
    std::shared_ptr<Line> line{};
    std::int32_t entityId = 0;

    // None outside of scenes.
    Being* being() const;
};

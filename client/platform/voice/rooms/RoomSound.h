#pragma once

#include <mutex>

#include "engine/audio/SoundStream.h"

namespace Ombrin {

// The voices of a room, mixed as they come. Where nobody speaks there is silence.
class RoomSound {
public:
    void Add(const std::string& name, engine::Samples samples);
    // 1 is as it was said.
    void SetVolume(float volume);
    void Block(const std::string& name, bool block);
    void Clear();

    // One listener at a time. It may outlive the room.
    static std::unique_ptr<engine::SoundStream> Listen(std::shared_ptr<RoomSound> room);

private:
    class Stream;

    engine::Samples Mix(std::size_t count);

    std::mutex m_lock;
    std::map<std::string, engine::Samples> m_voices;
    std::set<std::string> m_blocked;
    float m_volume = 1;
};

}

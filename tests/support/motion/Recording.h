#pragma once

#include "client/characters/mocap/BodyTables.h"
#include "engine/base/Math.h"

namespace Ombrin {

// A recording of a node "top", the body's root below it, and a thigh that moves.
class Recording {
public:
    Recording& Number(std::int32_t value) { return Add(value); }
    Recording& Name(std::string_view name) {
        Add(static_cast<std::uint8_t>(name.size()));
        m_bytes += name;
        return *this;
    }
    template <class T>
    Recording& Add(T value) {
        m_bytes.append(reinterpret_cast<const char*>(&value), sizeof(T));
        return *this;
    }
    Recording& Header(float frameRate = 30, int keyMode = 0, int bones = 3) {
        return Number(0x20199BA1).Number(1).Add(frameRate).Number(0).Number(keyMode).Number(0).Number(bones);
    }
    // Its size is always 1.
    Recording& Bone(std::string_view name, int parent, int bipId) {
        return Name(name).Number(parent).Number(bipId).Add(engine::Vector3(1));
    }
    Recording& Still() { return Number(0).Number(0); }
    const std::string& Bytes() const { return m_bytes; }

    static Recording Whole(std::string_view root = "root", std::string_view thigh = "thigh") {
        Recording file;
        file.Header().Bone("top", -1, -1).Still().Bone(root, 0, BIP::root).Still();
        file.Bone(thigh, 1, BIP::r_thigh).Number(3);
        for (const int frame : {0, 2, 5})
            file.Add(static_cast<std::uint16_t>(frame));
        // No turn, a quarter about y, and half a turn about y.
        file.Add(std::uint8_t{7});
        file.Add(std::uint8_t{3}).Add(std::int16_t{0}).Add(std::int16_t{7071}).Add(std::int16_t{0});
        file.Add(std::uint8_t{5});
        return file.Number(1).Add(std::uint16_t{0}).Add(engine::Vector3(0, 2, 0));
    }

private:
    std::string m_bytes;
};

}

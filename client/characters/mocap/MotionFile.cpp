/*
 * Parses a recording into a Motion and refuses what breaks its limits. ReadMotion takes the
 * header, the twist pairs and then bone after bone, in exactly the order of the file, since each
 * read moves the position for the next. Channels reads the rotations and positions of a bone and
 * fills the frames between keys. Only when the bones are complete can CheckTree follow their
 * parents and the size of the later clip be judged.
 */
#include "client/characters/mocap/MotionFile.h"

#include "engine/base/ByteFile.h"

namespace Ombrin {

using engine::ByteReader;
using engine::Quaternion;
using engine::Vector3;

namespace {

// The length is given because the mark contains zero bytes, at the first of which it would
// otherwise end.
constexpr std::string_view Mark("\xA1\x9B\x19\x20\x01\0\0\0", 8);
constexpr std::size_t MostBones = 1024, LongestName = 256;
// More than twenty minutes of a whole body.
constexpr std::size_t MostValues = 1 << 20;

// The reason ends the sentence "the motion has ...", so it must be worded to fit.
[[noreturn]] void Refuse(const char* why) {
    throw std::runtime_error(engine::Format("the motion has {0}", why));
}

template <class T>
T Next(ByteReader& file) {
    return file.List<T>(1)[0];
}

// A negative count is taken as zero, which keeps it from turning into a huge unsigned one.
std::size_t Count(ByteReader& file) {
    const auto count = Next<std::int32_t>(file);
    return count > 0 ? static_cast<std::size_t>(count) : 0;
}

// Its length comes first, seven bits in each byte.
std::string Text(ByteReader& file) {
    std::size_t length = 0;
    // The lowest bits come first: 0x85, 0x01 gives 5 + (1 << 7) = 133. Five bytes are the most,
    // with shifts from 0 to 28; a sixth is refused.
    for (int shift = 0;; shift += 7) {
        const auto part = Next<std::uint8_t>(file);
        if (shift > 28)
            Refuse("an endless text");
        length |= static_cast<std::size_t>(part & 0x7F) << shift;
        if (part < 0x80)
            break;
    }
    if (length > LongestName)
        Refuse("too long a name");
    const std::vector<char> text = file.List<char>(length);
    return {text.begin(), text.end()};
}

Vector3 Place(ByteReader& file) {
    const std::vector<float> parts = file.List<float>(3);
    return {parts[0], parts[1], parts[2]};
}

// Three parts of a turn, and a number that tells which one is missing; or that one part is all.
Quaternion Turn(ByteReader& file) {
    const int tag = Next<std::uint8_t>(file);
    float parts[4] = {};
    // Here one part is 1 and the others 0, and no more bytes belong to the turn.
    if (tag >= 4 && tag <= 7) {
        parts[tag - 4] = 1;
    } else {
        constexpr float Precision = 10000;
        const std::vector<std::int16_t> stored = file.List<std::int16_t>(3);
        Vector3 known = Vector3(stored[0], stored[1], stored[2]) / Precision;
        const float square = engine::SquaredLength(known);
        if (square > 1)
            known = known / std::sqrt(square);
        const int missing = std::min(tag, 3);
        // The squares of the four parts add up to 1. Tag 3 with 0, 6000, 0 gives y = 0.6 and w =
        // sqrt(1 - 0.36) = 0.8. Where rounding made the three too long they were shortened above,
        // and the missing one is 0. Tags above 7 count as 3.
        for (int i = 0, next = 0; i < 4; ++i)
            parts[i] = i == missing ? std::sqrt(std::max(1 - square, 0.0f)) : known[next++];
    }
    return {parts[3], parts[0], parts[1], parts[2]};
}

// Of the two spellings of a turn always the same one.
Quaternion Between(Quaternion from, Quaternion to, float part) {
    // A quaternion and its negative are the same turn; the one whose w is not negative is chosen.
    const Quaternion mixed = engine::Lerp(from, to, part);
    return mixed.w < 0 ? -mixed : mixed;
}
Vector3 Between(Vector3 from, Vector3 to, float part) {
    return from + (to - from) * part;
}

// Reads the values of one bone. Where they are keys, the frames between them are filled in.
class Channels {
public:
    Channels(ByteReader& file, bool hasKeys) : m_file(file), m_hasKeys(hasKeys) {}

    template <class T>
    std::vector<T> Read(T (*read)(ByteReader&)) {
        // The frame numbers of the keys stand together before the values, so they must be read
        // first.
        const std::size_t count = Count(m_file);
        const std::vector<std::uint16_t> frames =
            m_hasKeys ? m_file.List<std::uint16_t>(count) : std::vector<std::uint16_t>();
        std::vector<T> values;
        for (std::size_t i = 0; i < count; ++i)
            values.push_back(read(m_file));
        if (m_hasKeys && count > 1)
            values = Fill(frames, values);
        m_values += values.size();
        if (m_values > MostValues)
            Refuse("too many frames");
        return values;
    }

private:
    template <class T>
    std::vector<T> Fill(const std::vector<std::uint16_t>& frames, const std::vector<T>& keys) const {
        // Mixing the first key with itself sends it through the same choice of sign as the rest.
        std::vector<T> filled{Between(keys[0], keys[0], 0)};
        for (std::size_t i = 1; i < keys.size(); ++i) {
            // Keys at frames 0 and 3 with values 0 and 6 give 0, 2, 4, 6. A key that is not later
            // than the one before adds nothing, and the division is then not reached. The number
            // of the first key is not used: its value is always the first frame.
            const int steps = frames[i] - frames[i - 1];
            for (int step = 1; step <= steps; ++step)
                filled.push_back(Between(keys[i - 1], keys[i], static_cast<float>(step) / static_cast<float>(steps)));
            // Checked after each gap, which adds at most 65535 values, so a few keys cannot fill
            // the memory.
            if (m_values + filled.size() > MostValues)
                Refuse("too many frames");
        }
        return filled;
    }

    ByteReader& m_file;
    const bool m_hasKeys;
    // Sums over the bones, so one Channels has to serve the whole file for the limit to hold.
    std::size_t m_values = 0;
};

void CheckTree(const std::vector<Motion::Bone>& bones) {
    const int count = static_cast<int>(bones.size());
    for (const Motion::Bone& bone : bones) {
        int above = bone.parent;
        // Without a loop, fewer steps than there are bones lead to the top, so more than count
        // means that the parents run in a circle.
        for (int steps = 0; above != -1; ++steps) {
            if (above < 0 || above >= count || steps > count)
                Refuse("a bone without a proper parent");
            above = bones[static_cast<std::size_t>(above)].parent;
        }
    }
}

}

std::size_t Motion::FrameCount() const {
    std::size_t count = 0;
    for (const Bone& bone : bones)
        count = std::max({count, bone.rotations.size(), bone.positions.size()});
    return count;
}

Motion ReadMotion(std::string_view bytes) {
    ByteReader file(bytes, Mark, "motion");
    Motion motion;
    motion.frameRate = Next<float>(file);
    if (!std::isfinite(motion.frameRate) || motion.frameRate <= 0)
        Refuse("no frame rate");
    // A number without a meaning.
    file.Number();
    const bool hasKeys = Next<std::int32_t>(file) != -1;
    // Bones that twist with others: nobody needs them, but they must exist.
    const std::vector<std::int32_t> twists = file.List<std::int32_t>(2 * Count(file));
    const std::size_t boneCount = Count(file);
    if (boneCount > MostBones)
        Refuse("too many bones");
    // The pairs come before the number of bones, so they can be checked only now; -1 is allowed.
    for (const std::int32_t bone : twists) {
        if (bone < -1 || bone >= static_cast<std::int32_t>(boneCount))
            Refuse("a twist of no bone");
    }
    Channels channels(file, hasKeys);
    for (std::size_t i = 0; i < boneCount; ++i) {
        Motion::Bone& bone = motion.bones.emplace_back();
        bone.name = Text(file);
        bone.parent = Next<std::int32_t>(file);
        bone.bipId = Next<std::int32_t>(file);
        // Its size stays that of the figure.
        Place(file);
        bone.rotations = channels.Read(Turn);
        bone.positions = channels.Read(Place);
    }
    CheckTree(motion.bones);
    // All bones that move go on for as long as the longest of them.
    const auto moving = std::ranges::count_if(motion.bones, &Motion::Bone::Moves);
    // MakeClip writes the full length for each moving bone. One bone of 100000 frames and twenty
    // of 2 hold just 100040 values, yet would need 2100000 keys in a curve, and are refused here.
    if (static_cast<std::size_t>(moving) * motion.FrameCount() > MostValues)
        Refuse("too many frames");
    return motion;
}

}

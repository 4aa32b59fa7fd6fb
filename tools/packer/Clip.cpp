/*
 * Turns the animations of a glTF model into clips with one curve for each number of a position,
 * rotation or scale. ReadClips parses the file and has a ClipReader go through the channels of
 * each animation; Keys loads a channel's times and values, mirrors them and yields a Curve for
 * each part. In a file with a skin, the rest pose of the bones is set first and the channels come
 * after it. ReadClip is the same for files with exactly one animation.
 */
#include "tools/packer/Clip.h"

#include <cmath>
#include <limits>
#include <stdexcept>

#include "engine/base/Format.h"
#include "tools/packer/Skeleton.h"

using namespace engine;

namespace {

constexpr std::string_view LoopEnding = "-loop";

struct Motion {
    std::string_view name, property;
    int parts;
    // Brings the numbers from the right hand to the left.
    Vector4 mirror;
};
// The mirror turns x round: a position (1, 2, 3) becomes (-1, 2, 3). A rotation keeps x and w and
// changes the sign of y and z. The fourth number of positions and scales isn't used.
constexpr Motion Motions[] = {{"translation", "localPosition", 3, {-1, 1, 1, 0}},
                              {"rotation", "localRotation", 4, {1, -1, -1, 1}},
                              {"scale", "localScale", 3, {1, 1, 1, 0}}};

// The keys of each part of a motion.
class Keys {
public:
    Keys(const GltfFile& file, const tinygltf::AnimationSampler& sampler, const Motion& motion)
        : m_times(file.Numbers(file.AccessorAt(sampler.input))),
          m_values(file.Numbers(file.AccessorAt(sampler.output))), m_isSmooth(sampler.interpolation == "CUBICSPLINE"),
          m_isStepped(sampler.interpolation == "STEP") {
        // CUBICSPLINE stores three values for each time, so 5 times need 15 values; otherwise they
        // need 5. Place relies on this to stay within m_values, and Length on there being a time.
        if (m_times.empty() || m_values.size() != m_times.size() * (m_isSmooth ? 3 : 1))
            throw std::runtime_error("an animation has not one value for each of its times");
        for (Vector4& value : m_values)
            value *= motion.mirror;
        // The two numbers of one rotation: the nearer one, so that nothing turns the long way round.
        for (std::size_t i = 1; motion.parts == 4 && i < m_times.size(); ++i) {
            // A quaternion and its negative are the same rotation. The key before has already been
            // settled, so the choice carries on from key to key and the loop must run forwards.
            if (glm::dot(m_values[Place(i)], m_values[Place(i - 1)]) >= 0)
                continue;
            // Smooth keys turn over together with their slopes, or the curve would leave the key
            // in the wrong direction.
            for (std::size_t at = i * Stride(); at < (i + 1) * Stride(); ++at)
                m_values[at] = -m_values[at];
        }
    }

    Curve OfPart(int part) const {
        std::vector<Curve::Key> keys;
        // For the first key i - 1 wraps round to the largest number, which Slope takes for a
        // missing neighbour in linear and stepped curves.
        for (std::size_t i = 0; i < m_times.size(); ++i)
            keys.push_back({m_times[i].x, m_values[Place(i)][part], Slope(i, i - 1, part), Slope(i, i + 1, part)});
        // The clip knows its length without the others.
        if (std::all_of(keys.begin(), keys.end(),
                        [&](const Curve::Key& key) { return StandsStill(keys.front(), key); }))
            keys.resize(1);
        return Curve(std::move(keys));
    }

    float Length() const { return m_times.back().x; }

private:
    // An infinite slope is a step, and a step between equal values moves nothing.
    static bool StandsStill(const Curve::Key& first, const Curve::Key& key) {
        return key.value == first.value && (key.inSlope == 0 || std::isinf(key.inSlope)) &&
               (key.outSlope == 0 || std::isinf(key.outSlope));
    }

    // Smooth keys have their slopes before and after them.
    std::size_t Stride() const { return m_isSmooth ? 3 : 1; }
    // The value lies in the middle of its group: smooth key 2 has its slopes at 6 and 8 and its
    // value at 7. With a stride of 1 the place is the key itself.
    std::size_t Place(std::size_t key) const { return key * Stride() + Stride() / 2; }

    float Slope(std::size_t key, std::size_t neighbour, int part) const {
        if (m_isSmooth)
            return m_values[neighbour < key ? Place(key) - 1 : Place(key) + 1][part];
        // Comes before the stepped case, so that the outer ends of a curve are flat and not
        // infinite.
        if (neighbour >= m_times.size())
            return 0;
        if (m_isStepped)
            return std::numeric_limits<float>::infinity();
        // Works in both directions, since both differences change their sign: 1 at 0 s and 3 at
        // 0.5 s give 4 from either key. Two keys at the same time would divide by zero and count
        // as flat.
        const float seconds = m_times[neighbour].x - m_times[key].x;
        return seconds == 0 ? 0 : (m_values[neighbour][part] - m_values[key][part]) / seconds;
    }

    std::vector<Vector4> m_times, m_values;
    bool m_isSmooth, m_isStepped;
};

}

namespace {

class ClipReader {
public:
    explicit ClipReader(const GltfFile& file) : m_file(file), m_skeleton(file) {}

    std::unique_ptr<AnimationClip> Read(const tinygltf::Animation& animation) const {
        auto clip = std::make_unique<AnimationClip>();
        float length = 0;
        // Has to come before the channels, whose curves for the same bone and property are to be
        // the last ones set.
        if (m_skeleton.HasSkin())
            HoldBones(*clip);
        for (const tinygltf::AnimationChannel& channel : animation.channels) {
            const auto* const motion = std::find_if(std::begin(Motions), std::end(Motions), [&](const Motion& known) {
                return known.name == channel.target_path;
            });
            const std::optional<std::size_t> bone = m_skeleton.Find(channel.target_node);
            // Leaves out channels such as the weights of morph targets, nodes that the skeleton
            // doesn't have, and bones that Moves excludes. What is left out doesn't lengthen the
            // clip either.
            if (motion == std::end(Motions) || !bone || !Moves(m_skeleton.Bones()[*bone]))
                continue;
            const Keys keys(m_file, animation.samplers.at(static_cast<std::size_t>(channel.sampler)), *motion);
            length = std::max(length, keys.Length());
            for (int part = 0; part < motion->parts; ++part)
                Set(*clip, m_skeleton.Bones()[*bone], *motion, part, keys.OfPart(part));
        }
        clip->SetLength(length);
        return clip;
    }

private:
    // Sockets keep the places that somebody gives them.
    bool Moves(const Skeleton::Bone& bone) const { return bone.carries || !m_skeleton.HasSkin(); }

    // What another clip has moved comes back also where this one lets it stand still.
    void HoldBones(AnimationClip& clip) const {
        for (const Skeleton::Bone& bone : m_skeleton.Bones()) {
            const tinygltf::Node& node = m_file.NodeAt(bone.node);
            // In glTF the place of a node with a skin has no effect on its mesh, so there is
            // nothing to hold.
            if (!bone.carries || node.skin >= 0)
                continue;
            const Quaternion turn = bone.place.turn;
            // In the order of Motions, because the loop uses one index for both. The numbers go in
            // without the mirror, so the skeleton's places must already be left-handed.
            const Vector4 rest[] = {
                Vector4(bone.place.position, 0), {turn.x, turn.y, turn.z, turn.w}, Vector4(bone.place.scale, 0)};
            for (std::size_t i = 0; i < std::size(Motions); ++i) {
                for (int part = 0; part < Motions[i].parts; ++part)
                    Set(clip, bone, Motions[i], part, Curve::Constant(rest[i][part]));
            }
        }
    }

    static void Set(AnimationClip& clip, const Skeleton::Bone& bone, const Motion& motion, int part, Curve curve) {
        // Part 3 of a rotation gives "localRotation.w"; PoseAt in Crowd.cpp finds the part again
        // by this last letter.
        const std::string_view letter = std::string_view("xyzw").substr(static_cast<std::size_t>(part), 1);
        clip.SetCurve({bone.path, Format("{0}.{1}", motion.property, letter), std::move(curve)});
    }

    const GltfFile& m_file;
    Skeleton m_skeleton;
};

}

std::vector<NamedClip> ReadClips(std::string_view bytes, const std::string& folder) {
    const GltfFile file(bytes, folder);
    const ClipReader reader(file);
    std::vector<NamedClip> clips;
    for (const tinygltf::Animation& animation : file.Content().animations) {
        std::string name = animation.name;
        // Asked before the ending is cut off, as the name no longer tells afterwards.
        const bool loops = name.ends_with(LoopEnding);
        if (loops)
            name.resize(name.size() - LoopEnding.size());
        clips.push_back({name, reader.Read(animation)});
        clips.back().clip->loops = loops;
    }
    return clips;
}

std::unique_ptr<AnimationClip> ReadClip(std::string_view bytes, const std::string& folder) {
    std::vector<NamedClip> clips = ReadClips(bytes, folder);
    // Neither an empty file nor a choice between several makes sense here, because the caller
    // names the clip after the file.
    if (clips.size() != 1)
        throw std::runtime_error(Format("holds {0} animations; a clip is one", clips.size()));
    return std::move(clips.front().clip);
}

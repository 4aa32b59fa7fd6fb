#include "tools/packer/Clip.h"

#include <limits>
#include <stdexcept>

#include "engine/base/Format.h"
#include "tools/packer/GltfFile.h"

using namespace engine;

namespace {

struct Motion {
    std::string_view name, property;
    int parts;
    // Brings the numbers from the right hand to the left.
    Vector4 mirror;
};
constexpr Motion Motions[] = {{"translation", "localPosition", 3, {-1, 1, 1, 0}},
                              {"rotation", "localRotation", 4, {1, -1, -1, 1}},
                              {"scale", "localScale", 3, {1, 1, 1, 0}}};

using Paths = std::map<int, std::string>;

void NamePaths(const tinygltf::Model& model, const std::vector<int>& nodes, const std::string& above, Paths& paths) {
    for (const int index : nodes) {
        const tinygltf::Node& node = model.nodes.at(static_cast<std::size_t>(index));
        const auto [path, isNew] = paths.emplace(index, above + node.name);
        if (!isNew)
            throw std::runtime_error("the nodes hold one another");
        NamePaths(model, node.children, path->second + "/", paths);
    }
}

// The keys of each part of a motion.
class Keys {
public:
    Keys(const GltfFile& file, const tinygltf::AnimationSampler& sampler, const Motion& motion)
        : m_times(file.Numbers(file.AccessorAt(sampler.input))),
          m_values(file.Numbers(file.AccessorAt(sampler.output))), m_isSmooth(sampler.interpolation == "CUBICSPLINE"),
          m_isStepped(sampler.interpolation == "STEP") {
        if (m_times.empty() || m_values.size() != m_times.size() * (m_isSmooth ? 3 : 1))
            throw std::runtime_error("an animation has not one value for each of its times");
        for (Vector4& value : m_values)
            value *= motion.mirror;
        // The two numbers of one rotation: the nearer one, so that nothing turns the long way round.
        for (std::size_t i = 1; motion.parts == 4 && i < m_times.size(); ++i) {
            if (glm::dot(m_values[Place(i)], m_values[Place(i - 1)]) >= 0)
                continue;
            for (std::size_t at = i * Stride(); at < (i + 1) * Stride(); ++at)
                m_values[at] = -m_values[at];
        }
    }

    Curve OfPart(int part) const {
        std::vector<Curve::Key> keys;
        for (std::size_t i = 0; i < m_times.size(); ++i)
            keys.push_back({m_times[i].x, m_values[Place(i)][part], Slope(i, i - 1, part), Slope(i, i + 1, part)});
        return Curve(std::move(keys));
    }

private:
    // Smooth keys have their slopes before and after them.
    std::size_t Stride() const { return m_isSmooth ? 3 : 1; }
    std::size_t Place(std::size_t key) const { return key * Stride() + Stride() / 2; }

    float Slope(std::size_t key, std::size_t neighbour, int part) const {
        if (m_isSmooth)
            return m_values[neighbour < key ? Place(key) - 1 : Place(key) + 1][part];
        if (neighbour >= m_times.size())
            return 0;
        if (m_isStepped)
            return std::numeric_limits<float>::infinity();
        const float seconds = m_times[neighbour].x - m_times[key].x;
        return seconds == 0 ? 0 : (m_values[neighbour][part] - m_values[key][part]) / seconds;
    }

    std::vector<Vector4> m_times, m_values;
    bool m_isSmooth, m_isStepped;
};

}

std::unique_ptr<AnimationClip> ReadClip(std::string_view bytes, const std::string& folder) {
    const GltfFile file(bytes, folder);
    const tinygltf::Model& model = file.Content();
    if (model.animations.size() != 1)
        throw std::runtime_error(Format("holds {0} animations; a clip is one", model.animations.size()));
    Paths paths;
    for (const tinygltf::Scene& scene : model.scenes)
        NamePaths(model, scene.nodes, "", paths);

    const tinygltf::Animation& animation = model.animations.front();
    auto clip = std::make_unique<AnimationClip>();
    for (const tinygltf::AnimationChannel& channel : animation.channels) {
        const auto* const motion = std::find_if(std::begin(Motions), std::end(Motions),
                                                [&](const Motion& known) { return known.name == channel.target_path; });
        const auto path = paths.find(channel.target_node);
        if (motion == std::end(Motions) || path == paths.end())
            continue;
        const Keys keys(file, animation.samplers.at(static_cast<std::size_t>(channel.sampler)), *motion);
        for (int part = 0; part < motion->parts; ++part)
            clip->SetCurve({path->second,
                            Format("{0}.{1}", motion->property,
                                   std::string_view("xyzw").substr(static_cast<std::size_t>(part), 1)),
                            keys.OfPart(part)});
    }
    return clip;
}

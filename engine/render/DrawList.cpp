#include "engine/render/DrawList.h"

#include <bit>

namespace engine {

namespace {

// Bits that grow with the number, which may be negative.
std::uint32_t OrderedBits(float number) {
    const auto bits = std::bit_cast<std::uint32_t>(number);
    return bits >> 31 ? ~bits : bits | 1u << 31;
}

// From the left: seen through or not (1 bit), sorting order (16), queue (13). Then for opaque things: how far away,
// roughly (4), so that what is near hides what is far; the material (14), so that it changes seldom; how far away,
// finely (16). For the others: how near (32).
std::uint64_t SortKey(int sortingOrder, int queue, std::uint64_t material, float distance) {
    const auto order = static_cast<std::uint64_t>(std::clamp(sortingOrder, -32768, 32767) + 32768);
    const auto orderedQueue = static_cast<std::uint64_t>(std::clamp(queue, 0, 8191));
    const std::uint64_t head = order << 47 | orderedQueue << 34;
    const std::uint32_t bits = OrderedBits(distance);
    if (queue > Queue::LastOpaque)
        return 1ull << 63 | head | static_cast<std::uint32_t>(~bits);
    const std::uint64_t zone = static_cast<std::uint64_t>(std::clamp(static_cast<int>(bits >> 24) - 190, 0, 15));
    return head | zone << 30 | (material & 0x3fff) << 16 | (bits >> 12 & 0xffff);
}

}

void DrawList::Begin(const DrawGroup& group) {
    m_groups.push_back(group);
}

void DrawList::Add(const Mesh& mesh, int subMesh, const Material& material, std::span<const Matrix4> places,
                   const PropertyBlock* values) {
    if (subMesh < 0 || subMesh >= mesh.SubMeshCount() || mesh.Part(subMesh).indices.empty() || places.empty() ||
        !material.GetShader())
        return;
    m_items.push_back({&mesh, subMesh, &material, m_places.size(), places.size(), values, m_groups.size() - 1});
    m_places.insert(m_places.end(), places.begin(), places.end());
}

void DrawList::Clear() {
    m_groups.clear();
    m_items.clear();
    m_places.clear();
}

const std::vector<const DrawList::Item*>& DrawList::Sorted(Vector3 eye, std::optional<Vector3> direction) {
    m_keys.clear();
    for (std::size_t i = 0; i < m_items.size(); ++i) {
        const Item& item = m_items[i];
        const DrawGroup& group = m_groups[item.group];
        const Vector3 way = group.bounds.centre - eye;
        const float distance = direction ? Dot(way, *direction) : Length(way);
        const Material& material = *item.material;
        m_keys.emplace_back(SortKey(group.sortingOrder, material.GetQueue(), material.InstanceNumber(), distance),
                            static_cast<std::uint32_t>(i));
    }
    std::ranges::sort(m_keys);
    m_sorted.clear();
    for (const auto& [key, index] : m_keys)
        m_sorted.push_back(&m_items[index]);
    return m_sorted;
}

}

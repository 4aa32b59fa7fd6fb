/*
 * Finds the colour at a time by mixing the two keys around it, and reads and writes the keys as
 * JSON. `At` needs them sorted by time, so `Read` builds its result through the sorting
 * constructor.
 */
#include "engine/base/Gradient.h"

namespace engine {

Gradient::Gradient(std::vector<Key> keys) : m_keys(std::move(keys)) {
    // Stable, so keys of the same time keep their order and make a hard edge.
    std::ranges::stable_sort(m_keys, [](const Key& a, const Key& b) { return a.time < b.time; });
}

Colour Gradient::At(float time) const {
    if (m_keys.empty())
        return {};
    // The first key later than `time`; the one before it is not later, so the two differ in time.
    const auto after = std::ranges::find_if(m_keys, [time](const Key& key) { return key.time > time; });
    if (after == m_keys.begin())
        return after->colour;
    const Key& before = *(after - 1);
    return after == m_keys.end() ? before.colour
                                 : Lerp(before.colour, after->colour, InverseLerp(before.time, after->time, time));
}

bool Gradient::Read(const Json& json) {
    // Gathered apart, so an item of the wrong size leaves the gradient as it was.
    std::vector<Key> keys;
    for (const Json& item : json.Items()) {
        // An alpha that is left out is full.
        float numbers[] = {0, 1, 1, 1, 1};
        if (item.Size() < 4 || item.Size() > std::size(numbers))
            return false;
        for (std::size_t i = 0; i < item.Size(); ++i)
            numbers[i] = static_cast<float>(item[i].Number());
        keys.push_back({numbers[0], {numbers[1], numbers[2], numbers[3], numbers[4]}});
    }
    *this = Gradient(std::move(keys));
    return json.IsList();
}

Json Gradient::Write() const {
    Json list{Json::List()};
    for (const Key& key : m_keys)
        list.Add(Json(Json::List{key.time, key.colour.r, key.colour.g, key.colour.b, key.colour.a}));
    return list;
}

}

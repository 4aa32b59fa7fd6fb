/*
 * Turns a navigation plan into bytes and back: the mark, the origin, then areas and layers, each
 * as a count followed by its texts. Both functions must go through the parts in the same order.
 */
#include "engine/navigation/NavigationFile.h"

#include "engine/base/ByteFile.h"

namespace engine {

constexpr std::string_view Mark = "OMBNAVI1";

std::string EncodeNavigation(const NavigationPlan& plan) {
    ByteWriter writer(Mark);
    writer.List(std::array{plan.origin});
    for (const auto* const texts : {&plan.areas, &plan.layers}) {
        writer.Number(texts->size());
        for (const std::string& text : *texts)
            writer.Text(text);
    }
    return std::move(writer.bytes);
}

NavigationPlan DecodeNavigation(std::string_view bytes) {
    ByteReader reader(bytes, Mark, "navigation mesh");
    NavigationPlan plan;
    plan.origin = reader.List<Vector3>(1)[0];
    for (auto* const texts : {&plan.areas, &plan.layers}) {
        const std::uint32_t count = reader.Number();
        for (std::uint32_t i = 0; i < count; ++i)
            texts->push_back(reader.Text());
    }
    // Each area takes one bit of a polygon's 16 flags.
    if (plan.areas.size() > NavigationPlan::MostAreas)
        throw std::runtime_error("the navigation mesh has too many areas");
    return plan;
}

}

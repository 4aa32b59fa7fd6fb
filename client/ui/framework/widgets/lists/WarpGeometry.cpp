/*
 * Turns indices into places and scroll offsets back into lines, for a uniform grid and for rows
 * with precomputed starts.
 */
#include "client/ui/framework/widgets/lists/WarpGeometry.h"

namespace Ombrin {

int WarpGrid::LineAt(float offset) const {
    return Step() > 0 ? static_cast<int>(std::max(offset, 0.0f) / Step()) : 0;
}

// No gap follows the last line: 7 entries, two per line, with a step of 110 and a gap of 10 give
// 440 - 10 = 430.
float WarpGrid::Length(int count) const {
    const int lines = LineCount(count);
    return lines > 0 ? Step() * static_cast<float>(lines) - gap[Axis()] : 0;
}

engine::Vector2 WarpGrid::PositionOf(int index) const {
    const auto line = static_cast<float>(index / Per()), place = static_cast<float>(index % Per());
    const engine::Vector2 step = cell + gap;
    return arrangement == WarpArrangement::Vertical ? engine::Vector2(step.x * place, -step.y * line)
                                                    : engine::Vector2(step.x * line, -step.y * place);
}

float WarpRows::StartOf(int index) const {
    return m_starts[static_cast<std::size_t>(std::clamp(index, 0, static_cast<int>(m_starts.size()) - 1))];
}

// With starts 0, 60 and 110, offset 75 finds 110 and gives row 1; so does 200, held to the last
// start.
int WarpRows::RowAt(float offset) const {
    const auto next = std::upper_bound(m_starts.begin() + 1, m_starts.end(), std::floor(std::max(offset, 0.0f)));
    return static_cast<int>(std::min(next, m_starts.end() - 1) - m_starts.begin()) - 1;
}

}

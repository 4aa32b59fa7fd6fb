#pragma once

#include "engine/base/Math.h"

namespace Ombrin {

enum class WarpArrangement {
    Horizontal, // columns to the right
    Vertical,   // rows downwards
};

// Where the entries of a list stand when all are of one size. A line is a row of a vertical list and a column of a
// horizontal one. Lengths and offsets run from the start of the list to its end.
struct WarpGrid {
    WarpArrangement arrangement = WarpArrangement::Horizontal;
    int perLine = 1;
    engine::Vector2 cell{0}, gap{0};

    int Axis() const { return arrangement == WarpArrangement::Vertical ? 1 : 0; }
    // From one line to the next.
    float Step() const { return cell[Axis()] + gap[Axis()]; }
    int LineCount(int count) const { return (std::max(count, 0) + Per() - 1) / Per(); }
    int LineOf(int index) const { return index / Per(); }
    int LineAt(float offset) const;
    float Length(int count) const;
    // From the upper left corner of the content; y grows upwards.
    engine::Vector2 PositionOf(int index) const;

private:
    int Per() const { return std::max(perLine, 1); }
};

// Where rows of different heights begin.
class WarpRows {
public:
    // The sums are made when somebody asks next, with the answers of `heightOf`.
    void MarkDirty() { m_areDirty = true; }
    template <class HeightOf>
    void Refresh(int count, float gap, const HeightOf& heightOf) {
        if (!std::exchange(m_areDirty, false))
            return;
        // Whoever tells a height may ask for places meanwhile.
        std::vector<float> starts{0};
        starts.reserve(static_cast<std::size_t>(count) + 1);
        float next = 0;
        for (int i = 0; i < count; ++i)
            starts.push_back(next += heightOf(i) + gap);
        m_starts = std::move(starts);
        m_gap = gap;
    }

    float StartOf(int index) const;
    float Length() const { return m_starts.size() > 1 ? m_starts.back() - m_gap : 0; }
    // The last row when the offset is past the end; -1 without rows.
    int RowAt(float offset) const;

private:
    // One more than there are rows.
    std::vector<float> m_starts{0};
    float m_gap = 0;
    bool m_areDirty = true;
};

}

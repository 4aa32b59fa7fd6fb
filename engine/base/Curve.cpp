/*
 * Evaluates a curve as cubic Hermite pieces between neighbouring keys. The constructor and `Add`
 * keep the keys sorted by time, which the binary searches need. `At` first wraps the time into the
 * range of the keys, then finds the two around it.
 */
#include "engine/base/Curve.h"

#include <cmath>

#include "engine/base/Math.h"

namespace engine {

namespace {

bool IsEarlier(const Curve::Key& a, const Curve::Key& b) {
    return a.time < b.time;
}

}

Curve::Curve(std::vector<Key> keys, Wrap wrap) : m_keys(std::move(keys)), m_wrap(wrap) {
    std::ranges::stable_sort(m_keys, IsEarlier);
}

Curve Curve::Line(float fromTime, float fromValue, float toTime, float toValue) {
    // Two keys at the same time would divide by zero.
    const float slope = toTime == fromTime ? 0.0f : (toValue - fromValue) / (toTime - fromTime);
    return Curve({{fromTime, fromValue, slope, slope}, {toTime, toValue, slope, slope}});
}

Curve Curve::Constant(float value) {
    return Curve({{0, value, 0, 0}});
}

void Curve::Add(Key key) {
    // Goes behind keys of the same time.
    m_keys.insert(std::upper_bound(m_keys.begin(), m_keys.end(), key, IsEarlier), key);
}

float Curve::At(float time) const {
    if (m_keys.empty())
        return 0;
    const float start = m_keys.front().time;
    const float length = m_keys.back().time - start;
    // With a length of 0 there is nothing to repeat, so the ends hold.
    if (m_wrap != Wrap::Hold && length > 0 && (time < start || time > start + length))
        time = start + (m_wrap == Wrap::Loop ? Repeat(time - start, length) : PingPong(time - start, length));
    // The first key later than `time`, so `span` below is above zero even where keys share a time.
    const auto after = std::upper_bound(m_keys.begin(), m_keys.end(), Key{time}, IsEarlier);
    if (after == m_keys.begin())
        return m_keys.front().value;
    if (after == m_keys.end())
        return m_keys.back().value;
    const Key& a = *(after - 1);
    const Key& b = *after;
    if (std::isinf(a.outSlope) || std::isinf(b.inSlope))
        return a.value;
    const float span = b.time - a.time;
    const float t = (time - a.time) / span;
    const float t2 = t * t;
    const float t3 = t2 * t;
    // Slopes are per unit of time but `t` runs from 0 to 1, hence the `span`. From 0 to 4 in 2
    // seconds with slopes of 2, `t` = 0.5 gives 0 + 0.5 + 2 - 0.5 = 2.
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.outSlope + (3 * t2 - 2 * t3) * b.value +
           (t3 - t2) * span * b.inSlope;
}

}

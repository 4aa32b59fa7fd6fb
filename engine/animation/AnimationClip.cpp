/*
 * Keeps the curves and events of a clip and tells players which point to show and which events a
 * step has passed. Players hand in seconds since the start, not wrapped; PointAt() and
 * CollectEvents() both fold them into rounds by Length() and Repeats(). Neither keeps any play
 * state, so many players can use one clip.
 */
#include "engine/animation/AnimationClip.h"

#include <cmath>

namespace engine {

void AnimationCurve::Fields(FieldList& fields) {
    fields.Add("path", &AnimationCurve::path);
    fields.Add("property", &AnimationCurve::property);
    fields.Add("curve", &AnimationCurve::curve);
    fields.Add("component", &AnimationCurve::component);
}

void AnimationEvent::Fields(FieldList& fields) {
    fields.Add("time", &AnimationEvent::time);
    fields.Add("function", &AnimationEvent::function);
    fields.Add("text", &AnimationEvent::text);
}

void AnimationClip::Fields(FieldList& fields) {
    fields.Add("length", &AnimationClip::m_length);
    fields.Add("frameRate", &AnimationClip::frameRate);
    fields.Add("loops", &AnimationClip::loops);
    fields.Add("curves", &AnimationClip::m_curves);
    fields.Add("events", &AnimationClip::events);
}

float AnimationClip::Length() const {
    // A set length of 0 or less counts as not set. Without curves the result is then 0.
    float length = m_length;
    if (length <= 0) {
        for (const AnimationCurve& curve : m_curves)
            length = std::max(length, curve.curve.Length());
    }
    return length;
}

// Path, property and component must all be equal to count as the same; the new curve then takes
// the old one's place in the list.
void AnimationClip::SetCurve(AnimationCurve curve) {
    const auto same = std::ranges::find_if(m_curves, [&](const AnimationCurve& other) {
        return other.path == curve.path && other.property == curve.property && other.component == curve.component;
    });
    if (same == m_curves.end())
        m_curves.push_back(std::move(curve));
    else
        *same = std::move(curve);
}

namespace {

// Each slope is that between the two neighbours.
void Smooth(std::vector<Curve::Key>& keys) {
    // The first and last key stand in for their missing neighbour. Values 0, 2, 2 at seconds 0, 1,
    // 2 get the slopes 2, 1 and 0. A single key, or neighbours at one time, leaves no span and
    // gets slope 0.
    for (std::size_t i = 0; i < keys.size(); ++i) {
        const Curve::Key& before = keys[i == 0 ? 0 : i - 1];
        const Curve::Key& after = keys[std::min(i + 1, keys.size() - 1)];
        const float span = after.time - before.time;
        keys[i].inSlope = keys[i].outSlope = span > 0 ? (after.value - before.value) / span : 0;
    }
}

}

void AnimationClip::JoinRotations() {
    std::map<std::string, std::array<AnimationCurve*, 4>> rotations;
    for (AnimationCurve& curve : m_curves) {
        const std::size_t part = std::string_view("xyzw").find(curve.property.back());
        if (curve.property.starts_with("localRotation.") && part < 4)
            rotations[curve.path][part] = &curve;
    }
    for (auto& [path, curves] : rotations) {
        // A rotation is joined only if all four parts are there.
        if (std::ranges::find(curves, nullptr) != curves.end())
            continue;
        std::array<std::vector<Curve::Key>, 4> keys;
        std::ranges::transform(curves, keys.begin(), [](auto* curve) { return curve->curve.Keys(); });
        const std::size_t count = keys[0].size();
        // Keys are paired by their index, so curves with different counts are left as they are.
        if (std::ranges::any_of(keys, [&](const auto& list) { return list.size() != count; }))
            continue;
        // A quaternion and its negative are the same rotation. A negative dot product means that
        // the two keys lie in opposite hemispheres, so all four parts of the later one change
        // sign. Going forward matters: each key is compared with one that has already been turned.
        for (std::size_t i = 1; i < count; ++i) {
            float dot = 0;
            for (const auto& list : keys)
                dot += list[i - 1].value * list[i].value;
            for (auto& list : keys)
                list[i].value = dot < 0 ? -list[i].value : list[i].value;
        }
        for (std::size_t part = 0; part < 4; ++part) {
            Smooth(keys[part]);
            curves[part]->curve = Curve(std::move(keys[part]), curves[part]->curve.WrapMode());
        }
    }
}

bool AnimationClip::Repeats() const {
    constexpr float ShortestRound = 0.001f;
    return loops && Length() >= ShortestRound;
}

float AnimationClip::PointAt(double seconds) const {
    const double length = Length();
    // With a length of 2, second 5 of a loop lies in the round that starts at 4 and shows point 1.
    // Second 4 shows point 0, while a clip that does not repeat stays at 2.
    const double round = Repeats() ? std::floor(seconds / length) * length : 0;
    return static_cast<float>(std::clamp(seconds - round, 0.0, length));
}

void AnimationClip::CollectEvents(double from, double to, std::vector<AnimationEvent>& passed) const {
    const double length = Length();
    if (events.empty() || to <= from || (!loops && from >= length && length > 0))
        return;
    const bool repeats = Repeats();
    // An event at the very end belongs to the round that ends there.
    const double firstRound = repeats ? std::max(std::floor(from / length) - 1, 0.0) : 0;
    // With a length of 2, a `from` of 4 and an event at 2, the walk starts at second 2, so that
    // the event falls on 4 and is found.
    for (double start = firstRound * length; start < to || start == 0; start += length) {
        const auto known = static_cast<std::ptrdiff_t>(passed.size());
        for (const AnimationEvent& event : events) {
            const double at = start + event.time;
            const bool isAtEnd = !repeats && event.time >= length && to >= length;
            // The start counts and the end does not, so an event on the border of two steps comes
            // once, in the later one. A clip that plays once has no later step after its end, so
            // there the end counts too: a step from 1.9 to 2 takes the event at 2.
            if (at >= from && (at < to || isAtEnd))
                passed.push_back(event);
        }
        // Sorts only what this round added, which keeps the rounds, and events gathered earlier
        // from other clips, in their order.
        std::stable_sort(passed.begin() + known, passed.end(), [](auto& a, auto& b) { return a.time < b.time; });
        if (!repeats)
            return;
    }
}

}

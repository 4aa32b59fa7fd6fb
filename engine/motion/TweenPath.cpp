/*
 * Moves an object along the straight stretches between its points. ForgetStart copies the
 * waypoints and empties the way; the next step puts the object's position at that moment in front
 * of them, so a delayed motion begins where the object then stands.
 */
#include "engine/motion/TweenPath.h"

namespace engine {

namespace {

Vector3 PointOn(const std::vector<Vector3>& way, float part) {
    float length = 0;
    for (std::size_t i = 1; i < way.size(); ++i)
        length += Distance(way[i - 1], way[i]);
    float left = length * part;
    for (std::size_t i = 1; i < way.size(); ++i) {
        const float stretch = Distance(way[i - 1], way[i]);
        // With points at 0, 1 and 4 on a line and a part of 0.5, 2 of 4 are left: the first
        // stretch takes 1, and a third of the second gives 2. Stretches without length are passed
        // over, which avoids dividing by zero.
        if (left <= stretch && stretch > 0)
            return Lerp(way[i - 1], way[i], left / stretch);
        left -= stretch;
    }
    return way.back();
}

}

void TweenPath::Fields(FieldList& fields) {
    TweenPlayer::Fields(fields);
    fields.Add("waypoints", &TweenPath::waypoints);
    fields.Operation("RestartFromHere", &TweenPath::RestartFromHere);
}

void TweenPath::ForgetStart() {
    m_points = waypoints;
    m_way.clear();
}

void TweenPath::RestartFromHere(float seconds) {
    const Tween tween = Current();
    m_way.clear();
    tween.SetDelay(seconds);
    tween.Restart();
}

void TweenPath::Step(float part) {
    if (m_way.empty()) {
        m_way.push_back(GetTransform().Position());
        m_way.insert(m_way.end(), m_points.begin(), m_points.end());
    }
    GetTransform().SetPosition(PointOn(m_way, Clamp01(part)));
}

}

/*
 * Finds places in a level and hands them out. Some are children set by the designer, reached by
 * their order, at random or by the number in their name; the formation creates its own, ring by
 * ring, and lends them. Its places are numbered from the middle outwards, so a search from the
 * front meets the inner ones first. A borrowed place stays taken until FreeNearestPoint gets it
 * back.
 */
#include "client/arena/stage/SpawnerPoints.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "engine/base/Text.h"

namespace Vortak {

using engine::Ref;
using engine::Transform;
using engine::Vector3;

Ref<Transform> SpawnerPoints::GetSpawnPoint(int index) const {
    const auto& points = m_points.things;
    // A negative index turns into a huge one here, so -1 also ends up at the first point.
    const auto place = static_cast<std::size_t>(index);
    if (points.empty())
        return {};
    return place < points.size() ? points[place] : points.front();
}

void SceneSpawnerPoints::Created() {
    SpawnerPoints::Created();
    ArenaContext::Get().scenePoints = this;
}

void AvatarSpawnerPoints::Created() {
    ArenaContext::Get().enemyPoints = this;
    for (const Ref<Transform>& child : GetTransform().Children()) {
        // Children whose name is not a number are left out, and of two with the same number the
        // first one stays.
        if (const auto id = engine::ParseInteger32(child->GetObject().Name()))
            m_points.try_emplace(*id, child);
    }
}

Ref<Transform> AvatarSpawnerPoints::GetSpawnPoint(int id) const {
    const auto found = m_points.find(id);
    return found == m_points.end() ? nullptr : found->second;
}

Vector3 MoveSpawnerPoints::PlaceOf(int number) {
    int ring = 0, inRing = 1;
    while (number >= inRing) {
        number -= inRing;
        ++ring;
        // Rings hold 1, 3, 6, 10 places and so on, as two neighbours add up to a square: 4 - 1 =
        // 3, 9 - 3 = 6. Place 5 loses 1 and then 3, which leaves number 1 of the 6 in ring 2, at
        // 60 degrees.
        inRing = (ring + 1) * (ring + 1) - inRing;
    }
    // What whole degrees leave over is a gap before the first.
    const float angle = static_cast<float>(number * (360 / inRing)) * engine::DegreesToRadians;
    return Vector3(std::cos(angle), 0, std::sin(angle)) * static_cast<float>(ring);
}

void MoveSpawnerPoints::Started() {
    for (int i = 0; i < MaxPoint; ++i) {
        Transform& point = engine::Object::Create(std::to_string(i), &GetTransform())->GetTransform();
        point.SetLocalPlace(PlaceOf(i), engine::NoRotation);
        // Added in the order of their numbers, because Lend and NumberOf take the index in this
        // list for the number in PlaceOf.
        m_points.push_back({point});
    }
}

// Marks the place as used before returning it, so the next caller gets another one. Which places
// will do is up to the test, which is given their number.
template <class Fits>
Ref<Transform> MoveSpawnerPoints::Lend(Fits fits) {
    const Ref<ZarnSceneManager> manager = ArenaContext::Get().manager;
    if (!manager || manager->usePhysic)
        return {};
    for (int i = 0; i < static_cast<int>(m_points.size()); ++i) {
        MovePoint& point = m_points[static_cast<std::size_t>(i)];
        if (!point.used && fits(i)) {
            point.used = true;
            return point.trans;
        }
    }
    return {};
}

Ref<Transform> MoveSpawnerPoints::GetNearestPoint() {
    return Lend([](int) { return true; });
}

Ref<Transform> MoveSpawnerPoints::GetNearestPoint(Vector3 direction) {
    // The direction counts in the formation's own axes. The middle gives 0 and is therefore not
    // lent for any direction.
    return Lend([&](int i) { return engine::Dot(PlaceOf(i), direction) > 0; });
}

Ref<Transform> MoveSpawnerPoints::GetNearestPoint(const Ref<Transform>& held, Vector3 direction) {
    const int number = NumberOf(held);
    const auto depth = [](int of) { return static_cast<int>(std::sqrt(static_cast<float>(of))); };
    // Without a held place the number counts as 0, and nothing is found. The held place stays
    // taken, and the caller has to free it.
    return Lend([&](int i) { return engine::Dot(PlaceOf(i), direction) > 0 && depth(i) < depth(std::max(number, 0)); });
}

void MoveSpawnerPoints::FreeNearestPoint(const Ref<Transform>& held) {
    const int number = NumberOf(held);
    if (number >= 0)
        m_points[static_cast<std::size_t>(number)].used = false;
}

// Gives -1 for null and for a place of another formation, so that freeing one of those changes
// nothing.
int MoveSpawnerPoints::NumberOf(const Ref<Transform>& point) const {
    const auto found = std::ranges::find(m_points, point, &MovePoint::trans);
    return point && found != m_points.end() ? static_cast<int>(found - m_points.begin()) : -1;
}

}

#pragma once

#include "client/arena/stage/ShuffleBag.h"
#include "engine/object/Object.h"

namespace Vortak {

// Places that a level's designer marks with children.
class SpawnerPoints : public engine::Component {
public:
    void Created() override { m_points.things = GetTransform().Children(); }

    // The first one for an index outside the list; none out of an empty one.
    engine::Ref<engine::Transform> GetSpawnPoint(int index) const;
    // From now on every point may come again.
    void RestRandomIdx() { m_points.Restart(); }
    engine::Ref<engine::Transform> GetRandomSpawnPoint() { return m_points.Draw().value_or(nullptr); }

private:
    ShuffleBag<engine::Ref<engine::Transform>> m_points;
};

// Where things lie on each tile.
class SceneSpawnerPoints final : public SpawnerPoints {
public:
    void Created() override;
};

// The same for pick-ups.
class CollectSpawnerPoints final : public SpawnerPoints {};

// Where enemies come from: the children, each called by its number. On the player's object they go with him.
class AvatarSpawnerPoints final : public engine::Component {
public:
    void Created() override;
    // None when no child has this number.
    engine::Ref<engine::Transform> GetSpawnPoint(int id) const;

private:
    std::map<int, engine::Ref<engine::Transform>> m_points;
};

// A formation of rings around its own object, whose places are lent to those who stand in it. They are not while the
// level's enemies keep apart by themselves.
class MoveSpawnerPoints final : public engine::Component {
public:
    int MaxPoint = 300;

    static void Fields(engine::FieldList& fields) { fields.Add("MaxPoint", &MoveSpawnerPoints::MaxPoint); }
    void Started() override;

    // Where the n-th place is; the first one is the middle.
    static engine::Vector3 PlaceOf(int number);
    // The innermost free place, at all or on one side. None when all are taken.
    engine::Ref<engine::Transform> GetNearestPoint();
    engine::Ref<engine::Transform> GetNearestPoint(engine::Vector3 direction);
    // One on that side that is further in than the one that is held now.
    engine::Ref<engine::Transform> GetNearestPoint(const engine::Ref<engine::Transform>& held,
                                                   engine::Vector3 direction);
    void FreeNearestPoint(const engine::Ref<engine::Transform>& held);

private:
    struct MovePoint {
        engine::Ref<engine::Transform> trans;
        bool used = false;
    };

    int NumberOf(const engine::Ref<engine::Transform>& point) const;
    template <class Fits>
    engine::Ref<engine::Transform> Lend(Fits fits);

    std::vector<MovePoint> m_points;
};

// A way through the level, for its designer.
class ZarnPath final : public engine::Component {
public:
    std::vector<engine::Ref<engine::Transform>> waypointList;
    static void Fields(engine::FieldList& fields) { fields.Add("waypointList", &ZarnPath::waypointList); }
};

// Content marks things with them.
class PlayerControl final : public engine::Component {};
class Movement final : public engine::Component {};

}

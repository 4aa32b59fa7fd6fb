#pragma once

#include "client/arena/base/ObjectPoolManager.h"
#include "client/arena/stage/TileRing.h"
#include "client/entities/manager/EntityBatches.h"
#include "engine/render/MeshRenderer.h"

namespace Vortak {

struct KeyWeight {
    int Key = 0, Weight = 0;
    static void Fields(engine::FieldList& fields);
};

// The root of a level. It keeps the time table, lays an endless floor around the player with things to find on it,
// draws the crowds, and lets him be seen behind what stands before him. It rests while the game is paused.
class ZarnScene final : public engine::Component {
public:
    // What lies on a new tile: how many pick-ups and things, see DrawnPlace, and which; `Key` is a pick-up's ID or the
    // place of a thing in the manager's list.
    std::vector<int> CollectsCountWeights, SceneItemCountWeights;
    std::vector<KeyWeight> CollectsWeights, SceneItemWeights;
    int CollectWeightSum = 0, ItemWeightSum = 0;
    // Experience that lies about at the start.
    int FreeExp = 0;
    // Seconds after the start: the boss's walls come or go, the field is cleared, the camera goes elsewhere, and bosses
    // use an ability, `Key` its time and `Weight` its id. Each happens once.
    std::vector<float> bossWallTime, cleatAllTime, camZoomTime, camZoomVal;
    std::vector<KeyWeight> bossSkillTime;

    static void Fields(engine::FieldList& fields);
    void Created() override;
    void EachFrame() override;

    // Begins to lay the floor, out of copies of this tile.
    void OnPrefabLoaded(engine::Transform& floor, const engine::Object& tile,
                        const engine::Ref<engine::Transform>& player, engine::Vector2 tileSize);
    // Before the level goes: gives back what it has scattered.
    void TakeDown();

private:
    struct Tile {
        engine::Ref<engine::Object> ground;
        std::vector<ObjectPoolManager::Loan> scattered;
    };

    void KeepTimeTable(float elapsed);
    void LaunchBossSkill(int id) const;
    void DrawCrowds();
    void ShowPlayer();
    void FollowPlayer();
    void Place(Tile& tile, TileIndex index);
    void Scatter(Tile& tile, engine::Vector3 centre);
    void Lay(Tile& tile, const ObjectPoolManager::Template& thing, int layer, engine::Vector3 place,
             engine::Quaternion turn);
    void ScatterFreeExp();
    static void TakeAway(Tile& tile);

    double m_startTime = 0;
    std::map<int, Ombrin::EntityCrowd> m_crowds;
    std::vector<engine::Ref<engine::MeshRenderer>> m_faded;

    engine::Ref<engine::Transform> m_player;
    engine::Vector2 m_tileSize{50};
    std::map<TileIndex, Tile> m_tiles;
    TileIndex m_centre;
};

}

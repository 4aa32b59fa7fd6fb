/*
 * Runs a level's timed events and its moving floor. In each frame without a pause it draws the
 * units grouped by avatar, fades what hides the player, fires the events that have come due, and
 * shifts floor tiles once the player has crossed to another one. Created takes the start time from
 * which events are counted; OnPrefabLoaded hands over the player and lays the tiles, and until
 * then nobody is followed. A tile holds the loans of the pooled objects scattered on it, and
 * TakeAway settles these before the tile is used elsewhere.
 */
#include "client/arena/stage/ZarnScene.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/stage/Collectible.h"
#include "client/arena/stage/SpawnerPoints.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "client/arena/units/ZarnUtility.h"
#include "engine/frame/Clock.h"
#include "engine/physics/Physics.h"

namespace Vortak {

using engine::Ref;
using engine::Vector3;

namespace {

// 0 when none is that likely.
int DrawKey(const std::vector<KeyWeight>& list, int sum) {
    if (list.empty())
        return 0;
    const int roll = engine::Random::Range(0, sum);
    // A weight is the roll at which its entry begins, not its share, so the list must ascend.
    // Searching from the back finds the last entry reached: with weights 0, 60 and 90, a roll of
    // 75 gives the second.
    const auto found =
        std::find_if(list.rbegin(), list.rend(), [roll](const KeyWeight& each) { return each.Weight <= roll; });
    return found == list.rend() ? 0 : found->Key;
}

int DrawCount(const std::vector<int>& thresholds) {
    const int sum = std::accumulate(thresholds.begin(), thresholds.end(), 0);
    return thresholds.empty() ? 0 : DrawnPlace(thresholds, engine::Random::Range(0, sum));
}

// Each time that has come is marked as past, and told with its place in the list.
template <class Happens>
void FireDue(std::vector<float>& times, float elapsed, Happens happens) {
    for (std::size_t i = 0; i < times.size(); ++i) {
        // Zero and negative times never fire, so the -1 of a past one keeps it from firing twice.
        // After a long frame several can come at once: 5 and 10 both fire when elapsed jumps from
        // 4 to 12.
        if (times[i] > 0 && times[i] < elapsed) {
            times[i] = -1;
            happens(i);
        }
    }
}

void SetAlpha(engine::MeshRenderer& renderer, float alpha) {
    for (std::size_t i = 0; i < renderer.Materials().size(); ++i) {
        if (const Ref<engine::Material> material = renderer.OwnMaterial(i)) {
            engine::Colour colour = material->MainColour();
            colour.a = alpha;
            material->SetMainColour(colour);
        }
    }
}

}

void ZarnScene::Created() {
    // The manager enters itself in ArenaContext in its own Created, which must have run before;
    // otherwise the start time stays 0.
    const Ref<ZarnSceneManager> manager = ArenaContext::Get().manager;
    if (!manager)
        return;
    // Spawners read it next.
    manager->CurrTime = m_startTime = engine::Clock::RealTime();
    if (manager->BossWalls)
        manager->BossWalls->SetActive(false);
}

void ZarnScene::EachFrame() {
    const ArenaContext& arena = ArenaContext::Get();
    if (arena.IsPaused())
        return;
    DrawCrowds();
    ShowPlayer();
    // Subtracted as doubles and only then narrowed: near 500,000 seconds a float moves in steps of
    // 1/32 second.
    KeepTimeTable(static_cast<float>(arena.Time() - m_startTime));
    if (m_player)
        FollowPlayer();
}

void ZarnScene::DrawCrowds() {
    // An avatar whose units are gone keeps an empty crowd. Without the clearing, last frame's
    // units would be drawn again.
    for (auto& [avatarId, crowd] : m_crowds)
        crowd.Clear();
    for (const Ref<Unit>& unit : ArenaContext::Get().units.GetAllUnitList()) {
        if (unit && unit->avatarId > 0) {
            m_crowds[unit->avatarId].Add(
                {unit->GetTransform().LocalToWorld(), unit->curFrame, unit->nextFrame, unit->framePassed, unit->isHit});
        }
    }
    for (const auto& [avatarId, crowd] : m_crowds) {
        if (const auto figure = Ombrin::BakedFigures::Get().Find(avatarId))
            crowd.Draw(*figure);
    }
}

void ZarnScene::ShowPlayer() {
    constexpr float Reach = 100, Faint = 0.2f;
    const ArenaContext& arena = ArenaContext::Get();
    const Ref<UnitPlayer> player = arena.Player();
    std::vector<Ref<engine::MeshRenderer>> inTheWay;
    if (player && arena.manager->cam) {
        const Vector3 eye = arena.manager->cam->GetTransform().Position();
        const engine::Ray sight{eye, engine::Normalized(player->GetTransform().Position() - eye)};
        const auto hit = engine::Physics::CastRay(sight, Reach, engine::LayerMask::Of(ArenaLayer::SceneTransparent),
                                                  engine::Triggers::Include);
        if (hit && hit->object)
            inTheWay = hit->object->GetComponentsInChildren<engine::MeshRenderer>();
    }
    if (inTheWay == m_faded)
        return;
    // Back to opaque first, then faint: a renderer in both lists would otherwise end up opaque.
    // One faded earlier may be gone by now, hence the check.
    for (const auto& renderer : m_faded) {
        if (renderer)
            SetAlpha(*renderer, 1);
    }
    for (const auto& renderer : inTheWay)
        SetAlpha(*renderer, Faint);
    m_faded = std::move(inTheWay);
}

void ZarnScene::KeepTimeTable(float elapsed) {
    ArenaContext& arena = ArenaContext::Get();
    FireDue(cleatAllTime, elapsed, [&](std::size_t) { arena.units.DestroyAll(); });
    FireDue(camZoomTime, elapsed, [&](std::size_t i) {
        // Times and values pair up by place; a time without a value is used up and changes
        // nothing.
        if (i < camZoomVal.size())
            arena.manager->CamZoom(camZoomVal[i]);
    });
    // Each due time flips the walls. As Created hid them, times of 60 and 90 let them stand from
    // the first to the second.
    FireDue(bossWallTime, elapsed, [&](std::size_t) {
        if (const Ref<engine::Object>& walls = arena.manager->BossWalls)
            walls->SetActive(!walls->IsActive());
    });
    // Works like FireDue, but with whole seconds beside the ability's ID: a key of 30 fires in the
    // first frame past 30 seconds.
    for (KeyWeight& skill : bossSkillTime) {
        if (skill.Key > 0 && static_cast<float>(skill.Key) < elapsed) {
            skill.Key = -1;
            LaunchBossSkill(skill.Weight);
        }
    }
}

void ZarnScene::LaunchBossSkill(int id) const {
    const ArenaContext& arena = ArenaContext::Get();
    const auto units = arena.units.GetAllUnitList();
    for (const Ref<Unit>& unit : units) {
        // Each boss gets a clone of its own, which must be initialised for it before the launch.
        const std::shared_ptr<Ability> skill = unit && unit->IsBoss() ? arena.Abilities().CloneItem(id) : nullptr;
        if (skill) {
            skill->Init(*unit);
            unit->LaunchAbility(*skill);
        }
    }
}

void ZarnScene::OnPrefabLoaded(engine::Transform& floor, const engine::Object& tile,
                               const Ref<engine::Transform>& player, engine::Vector2 tileSize) {
    m_player = player;
    m_tileSize = tileSize;
    m_centre = {};
    int number = 0;
    for (const TileIndex index : m_centre.Ring()) {
        Tile& laid = m_tiles[index];
        laid.ground = tile.Copy(&floor);
        laid.ground->SetName(std::to_string(++number));
        laid.ground->SetLayer(ArenaLayer::Terrain);
        laid.ground->SetActive(true);
        Place(laid, index);
    }
    ScatterFreeExp();
}

void ZarnScene::FollowPlayer() {
    const TileIndex centre = TileIndex::At(m_player->LocalPosition(), m_tileSize);
    if (std::exchange(m_centre, centre) == centre)
        return;
    // Tiles inside both the old and the new ring go across untouched, with what lies on them; the
    // rest stay in `left`.
    std::map<TileIndex, Tile> left = std::exchange(m_tiles, {});
    const auto ring = centre.Ring();
    for (const TileIndex index : ring) {
        if (auto stays = left.extract(index))
            m_tiles.insert(std::move(stays));
    }
    // As many have left the ring as are to come.
    for (const TileIndex index : ring) {
        if (m_tiles.contains(index))
            continue;
        // Takes whichever tile comes first. `left` must not be empty here, so the map has to hold
        // a tile for each place of the ring, as OnPrefabLoaded fills it.
        Tile& moved = m_tiles[index] = std::move(left.extract(left.begin()).mapped());
        // Must come before Place, which adds the new things to the same list; afterwards they
        // would be given back too.
        TakeAway(moved);
        Place(moved, index);
    }
}

void ZarnScene::Place(Tile& tile, TileIndex index) {
    const Vector3 centre = index.Place(m_tileSize);
    tile.ground->GetTransform().SetLocalPosition(centre);
    Scatter(tile, centre);
}

void ZarnScene::Scatter(Tile& tile, Vector3 centre) {
    const Ref<ZarnSceneManager> manager = ArenaContext::Get().manager;
    const Ref<SceneSpawnerPoints> points = ArenaContext::Get().scenePoints;
    if (!points || !manager)
        return;
    // A point's position counts as an offset from the tile's centre: (3, 0, 4) on a tile at (50,
    // 0, 0) gives (53, 0, 4). A missing template uses up no point.
    const auto layAtPoint = [&](const ObjectPoolManager::Template& thing, int layer) {
        if (const Ref<engine::Transform> point = thing ? points->GetRandomSpawnPoint() : nullptr)
            Lay(tile, thing, layer, centre + point->Position(), point->Rotation());
    };
    points->RestRandomIdx();
    for (int i = DrawCount(CollectsCountWeights); i > 0; --i) {
        const int position = manager->GetCollectIdxById(DrawKey(CollectsWeights, CollectWeightSum));
        layAtPoint(manager->GetCollect(position), ArenaLayer::Collectible);
    }
    points->RestRandomIdx();
    for (int i = DrawCount(SceneItemCountWeights); i > 0; --i) {
        // The key is a place in the list, so DrawKey's fallback of 0 means the first thing; for
        // pick-ups above, 0 is looked up as an ID.
        const int item = DrawKey(SceneItemWeights, ItemWeightSum);
        layAtPoint(ZarnSceneManager::At(manager->sceneItems, item), ArenaLayer::Terrain);
    }
}

void ZarnScene::Lay(Tile& tile, const ObjectPoolManager::Template& thing, int layer, Vector3 place,
                    engine::Quaternion turn) {
    // Spawned under the scene and not under the tile's ground, so moving the ground does not carry
    // it along. The loan noted below is what lets TakeAway return it.
    const Ref<engine::Object> copy = ObjectPoolManager::Spawn(thing, place, turn, -1, &GetTransform());
    copy->SetLayer(layer);
    tile.scattered.push_back(ObjectPoolManager::LoanOf(*copy));
}

void ZarnScene::ScatterFreeExp() {
    constexpr int Experience = 1;
    constexpr float Reach = 6;
    const Ref<ZarnSceneManager> manager = ArenaContext::Get().manager;
    if (!manager || manager->FreeExpPoints.empty())
        return;
    const ObjectPoolManager::Template thing = manager->GetCollect(manager->GetCollectIdxById(Experience));
    const Ref<engine::Transform> point = engine::Random::OneOf(manager->FreeExpPoints);
    if (!thing || !point)
        return;
    for (int i = 0; i < FreeExp; ++i)
        Lay(m_tiles[m_centre], thing, ArenaLayer::Collectible,
            ZarnUtility::GetRandPosFromPoint(point->Position(), Reach), engine::NoRotation);
}

void ZarnScene::TakeAway(Tile& tile) {
    // The list is emptied first, so a later call cannot return the same loans again. A box that is
    // left lying is from then on no tile's to return.
    for (const ObjectPoolManager::Loan& loan : std::exchange(tile.scattered, {})) {
        const Ref<Collectible> collectible = loan.Object() ? loan.Object()->GetComponent<Collectible>() : nullptr;
        // The interface leads the player to it.
        if (!collectible || !collectible->isBox)
            loan.Return();
    }
}

void ZarnScene::TakeDown() {
    // EachFrame must not follow the player any more once there are no tiles to move.
    m_player = nullptr;
    for (const auto& [index, tile] : std::exchange(m_tiles, {})) {
        if (tile.ground)
            tile.ground->Destroy();
    }
    // Reaches the boxes that TakeAway left as well, since they were spawned under this transform.
    ObjectPoolManager::UnspawnBelow(GetTransform());
}

void KeyWeight::Fields(engine::FieldList& fields) {
    fields.Add("Key", &KeyWeight::Key);
    fields.Add("Weight", &KeyWeight::Weight);
}

void ZarnScene::Fields(engine::FieldList& fields) {
    fields.Add("CollectsCountWeights", &ZarnScene::CollectsCountWeights);
    fields.Add("CollectsWeights", &ZarnScene::CollectsWeights);
    fields.Add("SceneItemCountWeights", &ZarnScene::SceneItemCountWeights);
    fields.Add("SceneItemWeights", &ZarnScene::SceneItemWeights);
    fields.Add("CollectWeightSum", &ZarnScene::CollectWeightSum);
    fields.Add("ItemWeightSum", &ZarnScene::ItemWeightSum);
    fields.Add("FreeExp", &ZarnScene::FreeExp);
    fields.Add("bossWallTime", &ZarnScene::bossWallTime);
    fields.Add("cleatAllTime", &ZarnScene::cleatAllTime);
    fields.Add("camZoomTime", &ZarnScene::camZoomTime);
    fields.Add("camZoomVal", &ZarnScene::camZoomVal);
    fields.Add("bossSkillTime", &ZarnScene::bossSkillTime);
}

}

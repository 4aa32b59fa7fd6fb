#pragma once

#include "client/arena/base/ObjectPoolManager.h"
#include "client/arena/stage/ShuffleBag.h"
#include "client/arena/units/UnitAI.h"
#include "client/characters/shadows/SimpleShadow.h"

namespace Vortak {

enum class SpawnType {
    // Around a point, each by himself.
    Circle,
    // All at one point.
    Point,
    // A wide ring that runs to where the player was.
    CircleMove,
    // A block that flies past.
    CircleFly
};

// Sends waves of one kind of enemy, each time when its interval is over, within its part of the game. Whoever gets them
// in his way is the level designer's business: all settings come from the level.
class AvatarSpawner final : public engine::Component {
public:
    SpawnType sTyp = SpawnType::Point;
    // Of each enemy: its size, the radius of its capsule, its creature, what it is (see Unit::avatarType; those of type
    // 2 are announced) and what it can do.
    float scale = 1, pengzhuang = 1;
    UnitAI::_Behaviour behavTyp = UnitAI::_Behaviour::Aggressive;
    int avatar = 0, typ = 1;
    float speed = 5;
    int hp = 100, bornFx = -1;
    // Below 0 it does not shoot.
    int bulletTyp = -1, bulletDamage = 0;
    float bulletCD = 0;
    int contactDamage = 0;
    float contactCD = 0;
    int explodeDamage = 0;
    // Hits that do nothing at first.
    int spawnImmuHits = 0;
    // Ids of effects that its touch gives.
    std::vector<int> contactEffects;
    float antiBeatBack = 0;
    // A pick-up's ID, below 0 none.
    int drop = 0;
    float dropRate = 0, dropNum = 0;
    // Numbers of places in the level: where a flying wave goes, and where waves come from.
    int moveToSpawnId = 0;
    std::vector<int> spawnIds;
    // Seconds after the spawner's start.
    float startTime = 0, endTime = 10, intervalTime = 1;
    int numPerSpawn = 10, numPerSpawnNP = 10;
    float lifeTime = -1;
    std::string anim = "run";
    // They have no bodies: all of them are drawn at once.
    bool useBatch = false;

    static void Fields(engine::FieldList& fields);
    void Started() override;
    void EachFrame() override;

    // One enemy that looks at the player; whoever asks for it starts it. None when the creature is unknown.
    engine::Ref<UnitAI> SpawnUnit(engine::Vector3 place);

private:
    // Somewhere that several run to. It goes back to its pool when the last of them is gone.
    class Goal;

    bool IsDue(double now) const;
    void SpawnWave(engine::Transform& player);
    void SpawnAround();
    void SpawnAtPoint();
    void SpawnRing(engine::Vector3 player);
    void SpawnFlight(const engine::Transform& player);
    void Start(engine::Vector3 place);
    engine::Task Announce(engine::Vector3 place, int count);
    // The next place that waves come from: the spawner itself when there is none.
    engine::Vector3 GenSpawnPos();

    engine::Ref<UnitAI> MakeUnit();
    void Equip(UnitAI& unit) const;
    void Follow(UnitAI& unit, const std::shared_ptr<Goal>& goal) const;
    void UnitDestroy(Unit& unit);

    double m_startRealTime = 0;
    // The first wave waits for nobody.
    double m_lastSpawnTime = std::numeric_limits<double>::lowest();
    ShuffleBag<int> m_places;
    // As places in the level's tables.
    std::vector<int> m_contactEffects;
    int m_drop = -1;
    std::map<engine::Ref<Unit>, Ombrin::SimpleShadow> m_shadows;
};

}

/*
 * Sends enemies into the arena in waves while a game runs. EachFrame asks IsDue and hands the wave
 * to one of four ways of placing it. Each of them gets its units from SpawnUnit, which builds a
 * unit, aims it at the player and gives it its settings and a shadow. The unit is started only
 * afterwards, so a ring or a flight can still change its goal and life time in between. Started
 * has to come before the first frame, because it fills the bag of places and looks up the pick-up
 * and the effects.
 */
#include "client/arena/stage/AvatarSpawner.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/stage/GameControl.h"
#include "client/arena/stage/SpawnPlaces.h"
#include "client/arena/stage/SpawnerPoints.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "client/arena/units/ZarnUtility.h"
#include "client/config/SheetCfgManager.h"
#include "client/entities/kinds/CreatureBody.h"
#include "schema/config/creature.pb.h"

namespace Vortak {

using engine::Ref;
using engine::Vector3;

// Holds one object of the pool for as long as it lives: the constructor takes it, the destructor
// gives it back. It cannot be copied, since two copies would give back the same object twice.
class AvatarSpawner::Goal {
public:
    Goal(const ObjectPoolManager::Template& place, Vector3 at) : m_object(ObjectPoolManager::Spawn(place, at)) {}
    Goal(const Goal&) = delete;
    Goal& operator=(const Goal&) = delete;
    ~Goal() { ObjectPoolManager::Unspawn(m_object); }

    // Gives nothing when the manager has no StaticTargetPos; Follow then leaves the unit without a
    // tarTrans.
    static std::shared_ptr<Goal> At(Vector3 place) {
        const Ref<ZarnSceneManager> manager = ArenaContext::Get().manager;
        return manager->StaticTargetPos ? std::make_shared<Goal>(manager->StaticTargetPos, place) : nullptr;
    }
    engine::Transform& Place() const { return m_object->GetTransform(); }

private:
    Ref<engine::Object> m_object;
};

void AvatarSpawner::Started() {
    const ArenaContext& arena = ArenaContext::Get();
    m_startRealTime = arena.Time();
    m_places.things = spawnIds;
    for (const int id : contactEffects)
        m_contactEffects.push_back(arena.Effects().GetEffectIndex(id));
    m_drop = drop >= 0 && arena.manager ? arena.manager->GetCollectIdxById(drop) : drop;
}

void AvatarSpawner::EachFrame() {
    const ArenaContext& arena = ArenaContext::Get();
    if (arena.IsPaused())
        return;
    const Ref<UnitPlayer> player = arena.Player();
    if (arena.isInZarnGame && IsDue(arena.Time())) {
        // The time is noted even when there is no player, so that wave is dropped and not made up
        // for later.
        m_lastSpawnTime = arena.Time();
        if (player)
            SpawnWave(player->GetTransform());
    }
    for (const auto& [unit, shadow] : m_shadows)
        shadow.OnUpdate();
}

// Both ends of the span count. Started at 100 with startTime 3, endTime 10 and intervalTime 2,
// waves come between 103 and 110, at least 2 seconds apart. The interval runs from the frame that
// really sent the last wave, so a late frame shifts those that follow, and a long one still brings
// a single wave.
bool AvatarSpawner::IsDue(double now) const {
    return now >= m_startRealTime + startTime && now <= m_startRealTime + endTime &&
           now >= m_lastSpawnTime + intervalTime;
}

void AvatarSpawner::SpawnWave(engine::Transform& player) {
    switch (sTyp) {
    case SpawnType::Circle:
        return SpawnAround();
    case SpawnType::Point:
        return SpawnAtPoint();
    case SpawnType::CircleMove:
        return SpawnRing(player.Position());
    case SpawnType::CircleFly:
        return SpawnFlight(player);
    }
}

namespace {

constexpr int Announced = 2;

Ref<engine::Transform> PlaceCalled(int id) {
    const Ref<AvatarSpawnerPoints> points = ArenaContext::Get().enemyPoints;
    return points ? points->GetSpawnPoint(id) : nullptr;
}

}

void AvatarSpawner::SpawnAround() {
    constexpr float Reach = 3;
    for (int i = 0; i < numPerSpawn; ++i) {
        // Every unit draws a place of its own, so one wave can spread over several of the
        // spawnIds.
        const Vector3 place = ZarnUtility::GetRandPosFromPoint(GenSpawnPos(), Reach);
        if (typ == Announced)
            StartTask(Announce(place, 1));
        else
            Start(place);
    }
}

void AvatarSpawner::SpawnAtPoint() {
    // Drawn once, so the whole wave comes from the same place.
    const Vector3 place = GenSpawnPos();
    if (typ == Announced) {
        StartTask(Announce(place, numPerSpawn));
        return;
    }
    for (int i = 0; i < numPerSpawn; ++i)
        Start(place);
}

// Shows the effect once for each unit, waits half a second and then starts them. The place is
// passed by value because the task outlives the call that began it.
engine::Task AvatarSpawner::Announce(Vector3 place, int count) {
    constexpr double Seconds = 0.5;
    for (int i = 0; i < count; ++i)
        ArenaContext::Get().manager->PlaySpwanEffect(place);
    co_await engine::Seconds(Seconds);
    // The game may have ended during the wait, and then nobody comes any more.
    for (int i = 0; i < count && ArenaContext::Get().isInZarnGame; ++i)
        Start(place);
}

void AvatarSpawner::Start(Vector3 place) {
    if (const Ref<UnitAI> unit = SpawnUnit(place))
        unit->DoStart();
}

void AvatarSpawner::SpawnRing(Vector3 player) {
    // One goal is shared by the whole ring and set where the player is now; it does not move with
    // him.
    const std::shared_ptr<Goal> goal = Goal::At(player);
    for (int i = 0; i < numPerSpawnNP; ++i) {
        const Vector3 way = SpawnPlaces::OnCircle(i, numPerSpawnNP);
        const Ref<UnitAI> unit = SpawnUnit(player + way);
        if (!unit)
            continue;
        // Replaces the life time from Equip by one that depends on the distance to the middle and
        // the speed, so it has to stand after SpawnUnit.
        unit->liftTime = SpawnPlaces::TimeToPass(engine::Length(way), speed);
        Follow(*unit, goal);
        unit->DoStart();
    }
}

void AvatarSpawner::SpawnFlight(const engine::Transform& player) {
    constexpr float Seconds = 20;
    const Vector3 from = GenSpawnPos();
    const Ref<engine::Transform> anchor = PlaceCalled(moveToSpawnId);
    const Vector3 to = anchor ? anchor->Position() : player.Position();
    for (int i = 0; i < numPerSpawnNP; ++i) {
        // Start and goal are shifted by the same amount, so all fly in parallel and the block
        // keeps its shape. On a flight from x 0 to x 40, a unit shifted by 2 goes from 2 to 42.
        const Vector3 inBlock = SpawnPlaces::InBlock(i);
        const Ref<UnitAI> unit = SpawnUnit(from + inBlock);
        if (!unit)
            continue;
        Follow(*unit, Goal::At(to + inBlock));
        unit->liftTime = Seconds;
        unit->colliderMove = false;
        // It flies above the player, but he is hit.
        unit->chr->SetCentre({0, -6, 0});
        unit->DoStart();
    }
}

// Whoever runs there keeps it until he is gone.
void AvatarSpawner::Follow(UnitAI& unit, const std::shared_ptr<Goal>& goal) const {
    unit.tarTrans = goal ? &goal->Place() : nullptr;
    // The callback does nothing when called. What matters is the copy of the goal inside it, which
    // keeps the object out of the pool, and tarTrans valid, while a unit still holds it.
    unit.SetDestroyCallback(Unit::DestroyCallback([goal](Unit&) {}));
}

Vector3 AvatarSpawner::GenSpawnPos() {
    const std::optional<int> id = m_places.Draw();
    const Ref<engine::Transform> point = id ? PlaceCalled(*id) : nullptr;
    // The spawner's own place serves when the bag gives no number or no point belongs to it.
    return (point ? *point : GetTransform()).Position();
}

Ref<UnitAI> AvatarSpawner::SpawnUnit(Vector3 place) {
    constexpr float OverGround = 0.5f;
    const Ref<UnitAI> unit = MakeUnit();
    const Ref<UnitPlayer> player = ArenaContext::Get().Player();
    if (!unit || !player)
        return unit;
    unit->target = player;
    unit->tarTrans = player->GetTransform();
    engine::Transform& transform = unit->GetTransform();
    // They are seen with the arena, and go with it.
    transform.SetParent(&ArenaContext::Get().manager->GetTransform());
    transform.SetPosition(place + engine::Up * OverGround);
    // Multiplies what the model brings along: a model of scale 2 with a setting of 1.5 ends at 3.
    transform.SetLocalScale(transform.LocalScale() * scale);
    transform.SetForward(player->GetTransform().Position() - transform.Position());
    unit->GetObject().SetLayer(ArenaLayer::AIUnit);
    Equip(*unit);
    m_shadows[unit].Init(transform);
    unit->SetDestroyCallback(engine::Bind<&AvatarSpawner::UnitDestroy>(this));
    return unit;
}

Ref<UnitAI> AvatarSpawner::MakeUnit() {
    using Ombrin::Common::Config::CfgCreatureSheet;
    const auto* const sheet = Ombrin::Common::FindSheet<CfgCreatureSheet>(avatar);
    if (!sheet || !sheet->has_client_info())
        return {};
    // A batch unit is a bare object with just the creature's id and an animation; no character is
    // created for it.
    if (useBatch) {
        const Ref<UnitAI> unit = engine::Object::Create("o")->AddComponent<UnitAI>();
        unit->avatarId = avatar;
        unit->PlayAnimtion(anim, true);
        return unit;
    }
    Ombrin::CreatureBody::Wish wish;
    wish.initialAnimation = "attack01";
    const Ref<Ombrin::Common::CharacterInstance> body = Ombrin::CreatureBody::Create(sheet, wish);
    if (!body)
        return {};
    body->PlayAnimation(anim);
    const Ref<UnitAI> unit = body->GetObject().GetOrAddComponent<UnitAI>();
    unit->npcInstance = body;
    return unit;
}

void AvatarSpawner::Equip(UnitAI& unit) const {
    unit.chr = unit.GetObject().GetOrAddComponent<engine::CapsuleCollider>();
    unit.chr->SetRadius(pengzhuang);
    // A height of twice the radius makes the capsule a ball. With pengzhuang 1 it reaches from
    // -0.1 to 1.9, so it dips a little below the unit's origin.
    unit.chr->SetHeight(2 * pengzhuang);
    unit.chr->SetCentre({0, pengzhuang - 0.1f, 0});
    unit.bodyScale = scale;
    unit.hitPointFull = hp;
    unit.behaviour = behavTyp;
    unit.moveSpeed = speed;
    unit.liftTime = lifeTime;
    unit.spawnImmuHits = static_cast<float>(spawnImmuHits);
    unit.avatarType = typ;
    unit.dropObject = m_drop;
    unit.dropChance = dropRate;
    unit.dropCount = dropNum;
    unit.antiBeatBack = antiBeatBack;
    unit.bornEffectId = bornFx;
    unit.defaultAnim = anim;
    unit.contactEffects = m_contactEffects;

    unit.enableContactAttack = contactDamage > 0;
    unit.contactAttackStats.damage = static_cast<float>(contactDamage);
    unit.contactCooldown = contactCD;
    // Type 0 is a bullet too, but without damage there is no shooting either.
    unit.enableRangeAttack = bulletTyp >= 0 && bulletDamage > 0;
    unit.attackStats.damage = static_cast<float>(bulletDamage);
    unit.cooldown = bulletCD;
    unit.explodeDamage = explodeDamage;
    if (explodeDamage > 0)
        unit.destroyedEffectObj = ZarnSceneManager::At(ArenaContext::Get().manager->explodeEffect, 0);
}

// The shadow goes with its unit. The end of a boss wins the game, provided there is a control to
// tell.
void AvatarSpawner::UnitDestroy(Unit& unit) {
    m_shadows.erase(unit);
    const Ref<GameControl> control = ArenaContext::Get().control;
    if (unit.IsBoss() && control)
        control->MiniGameWin();
}

void AvatarSpawner::Fields(engine::FieldList& fields) {
    // These names stand in the order of SpawnType; a new kind has to take the same position in
    // both.
    fields.Add("sTyp", &AvatarSpawner::sTyp, {"Circle", "Point", "CircleMove", "CircleFly"});
    fields.Add("scale", &AvatarSpawner::scale);
    fields.Add("pengzhuang", &AvatarSpawner::pengzhuang);
    fields.Add("behavTyp", &AvatarSpawner::behavTyp, {"StandGuard", "Aggressive", "Aggressive_Trigger", "Passive"});
    fields.Add("avatar", &AvatarSpawner::avatar);
    fields.Add("typ", &AvatarSpawner::typ);
    fields.Add("speed", &AvatarSpawner::speed);
    fields.Add("hp", &AvatarSpawner::hp);
    fields.Add("bornFx", &AvatarSpawner::bornFx);
    fields.Add("bulletTyp", &AvatarSpawner::bulletTyp);
    fields.Add("bulletDamage", &AvatarSpawner::bulletDamage);
    fields.Add("bulletCD", &AvatarSpawner::bulletCD);
    fields.Add("contactDamage", &AvatarSpawner::contactDamage);
    fields.Add("contactCD", &AvatarSpawner::contactCD);
    fields.Add("explodeDamage", &AvatarSpawner::explodeDamage);
    fields.Add("spawnImmuHits", &AvatarSpawner::spawnImmuHits);
    fields.Add("contactEffects", &AvatarSpawner::contactEffects);
    fields.Add("antiBeatBack", &AvatarSpawner::antiBeatBack);
    fields.Add("drop", &AvatarSpawner::drop);
    fields.Add("dropRate", &AvatarSpawner::dropRate);
    fields.Add("dropNum", &AvatarSpawner::dropNum);
    fields.Add("moveToSpawnId", &AvatarSpawner::moveToSpawnId);
    fields.Add("spawnIds", &AvatarSpawner::spawnIds);
    fields.Add("startTime", &AvatarSpawner::startTime);
    fields.Add("endTime", &AvatarSpawner::endTime);
    fields.Add("intervalTime", &AvatarSpawner::intervalTime);
    fields.Add("numPerSpawn", &AvatarSpawner::numPerSpawn);
    fields.Add("numPerSpawnNP", &AvatarSpawner::numPerSpawnNP);
    fields.Add("lifeTime", &AvatarSpawner::lifeTime);
    fields.Add("anim", &AvatarSpawner::anim);
    fields.Add("useBatch", &AvatarSpawner::useBatch);
}

}

/*
 * Builds a small arena for each test, adds enemies through a callback that sets their fields, then
 * hits, kills or clears them and compares hit points, object trees and the unit list. ApplyAttack
 * and Die act at once, so their results are checked right after the call. What needs time, such as
 * spawned successors on the move or an animator reacting to a hit, shows after world.Pass. The
 * player belongs to the same world and is both the attacker and the one who gets rewards.
 */
#include "client/arena/stage/Collectible.h"
#include "client/arena/units/UnitAnimation.h"
#include "client/core/base/ClientEventManager.h"
#include "tests/support/arena/ArenaWorld.h"

using namespace Vortak;
using engine::Ref;
using engine::Vector3;
using testing::ElementsAre;

namespace {

class UnitTest : public testing::Test {
protected:
    // With both bounds of the random part at zero, a hit takes exactly its computed damage, so hit
    // points can be compared for equality.
    UnitTest() { world.manager->DamageFloatCeil = world.manager->DamageFloatFloor = 0; }

    AttackInstance AttackBy(const Ref<Unit>& unit, float damage) const { return {unit, {.damage = damage}}; }

    // Must stay the first member: player below is taken from it, and members are initialised in
    // the order of their declaration.
    ArenaWorld world;
    ArenaContext& arena = ArenaContext::Get();
    UnitPlayer& player = *world.player;
};

}

// Two immune hits let the first two blows of 3 leave the 10 hit points alone, and the third brings
// them to 7. ApplyAttack returns true for a swallowed blow as well, so its result does not prove
// that anything was lost; isHit does.
TEST_F(UnitTest, ItsFirstHitsMayDoNothing) {
    world.manager->ImmuEffect = ArenaWorld::Template(R"({"name": "shield"})");
    const Ref<UnitAI> enemy = world.AddEnemy({9, 0, 0}, [](UnitAI& unit) { unit.spawnImmuHits = 2; });
    // The shield hangs below the enemy as its only child, so the child count tells whether it is
    // still there.
    EXPECT_EQ(enemy->GetTransform().ChildCount(), 1);
    for (const int hitPoints : {10, 10, 7}) {
        EXPECT_TRUE(enemy->ApplyAttack(AttackBy(player, 3), nullptr));
        EXPECT_EQ(enemy->hitPoint, hitPoints);
        EXPECT_EQ(enemy->isHit, hitPoints < 10);
    }
    EXPECT_EQ(enemy->GetTransform().ChildCount(), 0) << "the shield is gone";
}

TEST_F(UnitTest, AnAttackCountsWithOrWithoutWhoMadeIt) {
    world.AddEffect(1).duration = 5;
    const Ref<UnitAI> enemy = world.AddEnemy({9, 0, 0});
    // The multiplier belongs to the attacker: 10 * 1.5 takes 15 and leaves 85. The same attack
    // without an attacker takes the plain 10 and leaves 75.
    player.powerAttackMul = 1.5f;
    enemy->ApplyAttack(AttackBy(player, 10), nullptr);
    EXPECT_EQ(enemy->hitPoint, 85);
    enemy->ApplyAttack(AttackBy(nullptr, 10), nullptr);
    EXPECT_EQ(enemy->hitPoint, 75);
    AttackInstance weak = AttackBy(player, 0);
    weak.aStats.effectID = 1;
    weak.aStats.Init();
    // An attack without damage returns false, yet its effect is applied. Callers must not read
    // false as "nothing happened".
    EXPECT_FALSE(enemy->ApplyAttack(weak, nullptr));
    EXPECT_TRUE(enemy->HasEffect(1)) << "it takes hold all the same";
}

TEST_F(UnitTest, OneSeesWhatItLost) {
    engine::ValueList heard;
    auto& events = Ombrin::Common::ClientEvent::ClientEventManager::GetInstance();
    // The handler copies the parameters out while the event is being delivered, since the check
    // comes later. Of the parameters, 0, 3, 4, 6 and 7 are looked at.
    events.RegisterEvent(10603, Ombrin::Common::ClientEvent::EventDelegate([&](const auto& event) {
                             heard = {event.template GetParameter<Vector3>(0).x, event.template GetParameter<int>(3),
                                      event.template GetParameter<std::string>(4),
                                      event.template GetParameter<engine::Colour>(6).g,
                                      event.template GetParameter<bool>(7)};
                         }));
    const Ref<UnitAI> enemy = world.AddEnemy({9, 0, 0});
    const AbilityData fire{.hitColor = {1, 0.5f, 0, 1}};
    // A chance of 2 lies above certainty, so the outcome does not depend on luck: the damage of 10
    // is shown as 20. The green part of 0.5 comes from the ability's hitColor.
    enemy->ApplyAttack({player, {.damage = 10, .critChance = 2}}, &fire);
    events.Update(0.02f);
    EXPECT_EQ(engine::Format("{0} {1} {2} {3} {4}", heard), "9 3 20 0.5 True");
}

TEST_F(UnitTest, HealingEndsAtTheFullMeasure) {
    std::vector<float> losses;
    const auto heard = arena.events.onPlayerDamaged.Subscribe(
        engine::Event<float>::Handler([&](float loss) { losses.push_back(loss); }));
    player.hitPoint = 90;
    // The result is what was really added: from 90 only 10 of the 50 fit below 100.
    EXPECT_EQ(player.GainHitPoint(50), 10);
    EXPECT_EQ(player.hitPoint, 100);
    // A negative gain is a loss and is reported with its sign. The gain before it raised no event,
    // so -5 stands alone in the list.
    player.GainHitPoint(-5);
    EXPECT_THAT(losses, ElementsAre(-5));
    // The player starts this loop at 95. The huge part is capped at 100, and not-a-number must
    // leave the hit points as they are, because once stored it would spoil each later sum and
    // comparison.
    for (const float part : {1e9f, std::numeric_limits<float>::quiet_NaN(), 0.1f}) {
        player.GainPart(part);
        EXPECT_EQ(player.hitPoint, 100) << part;
    }
    // Someone above the full measure is not cut down to it by healing; the gain is simply nothing.
    player.hitPoint = 120;
    player.GainPart(0.1f);
    EXPECT_EQ(player.hitPoint, 120) << "the full measure has shrunk since";
    player.energy = 4;
    EXPECT_EQ(player.GainEnergy(3), 6);
    EXPECT_EQ(player.energy, 7);
}

// The kill gives a tenth of 100 hit points, so 50 becomes 60, and launches ability 5. That blast
// would find the enemy already dead and cannot earn the reward a second time, which would show as
// 70.
TEST_F(UnitTest, AKillIsRewardedAfterTheDeath) {
    Effect& thirst = world.AddEffect(1);
    thirst.duration = -1;
    thirst.addHpOnKill = 0.1f;
    player.ApplyEffect(world.arena.Effects().CloneItem(1), nullptr);
    AbilityData& blast = world.AddAbility(5);
    blast.type = _AbilityType::All;
    // The long cooldown is the trace of the launch: it is still running when IsCDOk is asked.
    blast.cooldown = 1000;
    player.AddAbility(5);
    blast.aStats.damage = 10;
    player.hitPoint = 50;
    const Ref<UnitAI> enemy = world.AddEnemy({9, 0, 0}, 5);
    AttackInstance deadly = AttackBy(player, 10);
    deadly.aStats.onKillSkill = 5;
    EXPECT_TRUE(enemy->ApplyAttack(deadly, nullptr));
    EXPECT_EQ(player.hitPoint, 60);
    EXPECT_FALSE(player.LaunchAbilityById(5)->IsCDOk());
    EXPECT_FALSE(enemy->ApplyAttack(deadly, nullptr)) << "it is dead";
}

TEST_F(UnitTest, LeavesPickUpsAndOthersBehind) {
    world.manager->collects = engine::MakeAsset<Collectible_DB>();
    for (int i = 0; i < 3; ++i)
        world.manager->collects->objList.push_back(ArenaWorld::Template(
            R"({"name": "gem", "components": [{"type": "Vortak.Collectible", "fields": {"exp": 7, "hitPoint": 8}}]})"));
    // The drop index picks the template and also which value the count overwrites: exp for 0 and
    // 1, hitPoint for 2. The other value stays as in the template, 8 or 7.
    const struct { int drop, exp, hitPoint; } cases[] = {{0, 3, 8}, {1, 3, 8}, {2, 7, 3}};
    for (const auto& row : cases) {
        world
            .AddEnemy({9, 1, 0},
                      [&](UnitAI& unit) {
                          unit.dropObject = row.drop;
                          unit.dropChance = 2;
                          // The fraction is cut off, not rounded, so 3.9 is worth 3.
                          unit.dropCount = 3.9f;
                      })
            ->Die();
        const auto gem = engine::Object::FindComponent<Collectible>();
        ASSERT_TRUE(gem);
        EXPECT_EQ(gem->exp, row.exp);
        EXPECT_EQ(gem->hitPoint, row.hitPoint);
        EXPECT_LT(engine::Distance(gem->GetTransform().Position(), {9, 0, 0}), 1e-3f) << "on the floor";
        // Destroyed at once, or FindComponent could return this gem in the next round.
        gem->GetObject().DestroyNow();
    }

    const auto slime = ArenaWorld::Template(R"({"name": "slime", "components": [{"type": "Vortak.UnitAI"}]})");
    world.Pass(1);
    EXPECT_EQ(arena.units.GetUnitCount(), 0);
    world.AddEnemy({9, 0, 0}, [&](UnitAI& unit) { unit.spawnUponDestroy = slime; })->Die();
    world.Pass(1);
    ASSERT_EQ(arena.units.GetUnitCount(), 2);
    for (const Ref<Unit>& unit : arena.units.GetAllUnitList()) {
        EXPECT_EQ(unit->GetObject().Layer(), ArenaLayer::AIUnit);
        // It died at distance 9, so being nearer than 8 after one second shows that both
        // successors walk towards the middle.
        EXPECT_LT(engine::Length(unit->GetTransform().Position()), 8) << "it comes";
    }
}

TEST_F(UnitTest, AfterTheGameTheyJustGo) {
    const auto slime = ArenaWorld::Template(R"({"name": "slime", "components": [{"type": "Vortak.UnitAI"}]})");
    int told = 0;
    const auto prepare = [&](UnitAI& unit) {
        unit.explodeDamage = 50;
        unit.spawnUponDestroy = slime;
        // Only the bomb is prepared this way, hence a single call is expected for three destroyed
        // units.
        unit.SetDestroyCallback(Unit::DestroyCallback([&](Unit&) { ++told; }));
    };
    const Ref<UnitAI> boss = world.AddEnemy({30, 0, 0}, [](UnitAI& unit) { unit.avatarType = Unit::Boss; });
    boss->Die();
    world.Pass(1);
    EXPECT_TRUE(boss) << "he plays his death";
    const Ref<UnitAI> bomb = world.AddEnemy({1, 0, 0}, prepare), dying = world.AddEnemy({20, 0, 0}, 5);
    dying->Die();
    // Has to be cleared before the units are destroyed. The bomb stands one step from the player,
    // yet it neither explodes nor leaves a slime; its callback is still called.
    arena.isInZarnGame = false;
    arena.units.DestroyAllAndBoss();
    world.Pass(0.04);
    EXPECT_FALSE(bomb);
    EXPECT_FALSE(dying);
    EXPECT_FALSE(boss);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(arena.units.GetUnitCount(), 0);
    EXPECT_EQ(player.hitPoint, 100);
}

TEST_F(UnitTest, ClearingTheFieldSparesBosses) {
    const auto boss = [](UnitAI& unit) { unit.avatarType = Unit::Boss; };
    // The pair marks the edge of the near range: 29.9 is cleared by DestroyNearAll, while 30 is
    // not.
    const Ref<UnitAI> near = world.AddEnemy({29.9f, 0, 0}), far = world.AddEnemy({0, 0, 30}),
                      chief = world.AddEnemy({5, 0, 0}, boss);
    // Adding a unit that is already listed changes nothing, and neither does the scan below: three
    // stay three, in the same order.
    arena.units.AddUnit(*far);
    EXPECT_EQ(arena.units.GetUnitCount(), 3);
    arena.units.ScanForUnit();
    EXPECT_THAT(arena.units.GetAllUnitList(), ElementsAre(near, far, chief));
    EXPECT_EQ(arena.units.GetNearestUnit({0, 0, 29}), far);
    arena.units.DestroyNearAll();
    EXPECT_THAT(arena.units.GetAllUnitList(), ElementsAre(far, chief));
    arena.units.DestroyAll();
    EXPECT_THAT(arena.units.GetAllUnitList(), ElementsAre(chief));
    world.Pass(1);
    EXPECT_FALSE(near || far);
}

TEST_F(UnitTest, ItsAnimatorPlaysItsOwnClips) {
    // The curve is flat, since only the length matters: it tells the clips apart later.
    const auto clip = [](float seconds) {
        const auto made = engine::MakeAsset<engine::AnimationClip>();
        made->SetCurve({"", "localPosition.y", engine::Curve::Line(0, 0, seconds, 0)});
        return made;
    };
    const Ref<UnitAI> enemy = world.AddEnemy({9, 0, 0});
    // Kept inactive while it is put together, so that the driver starts with its animator and clip
    // already set.
    enemy->GetObject().SetActive(false);
    const auto animator = enemy->AddComponent<engine::Animator>();
    const auto layout = engine::MakeAsset<engine::AnimatorController>();
    layout->states = {{"stand", clip(1), "ZarnDummyIdle"}, {"flinch", clip(1), "ZarnDummyHit"}};
    layout->transitions = {{"stand", "flinch", {{"Hit"}}, -1, 0}};
    animator->SetController(layout);
    const auto driver = enemy->AddComponent<UnitAnimation>();
    driver->animator = animator;
    // Takes the place of the one second ZarnDummyHit clip, so the flinch state lasts 3. No idle
    // clip is given, and the standing state keeps its length of 1.
    driver->clipHit = clip(3);
    enemy->GetObject().SetActive(true);
    world.Pass(0.04);
    EXPECT_EQ(animator->CurrentState().length, 1);
    enemy->ApplyAttack(AttackBy(player, 5), nullptr);
    world.Pass(0.04);
    EXPECT_EQ(animator->CurrentState().length, 3);
}

TEST_F(UnitTest, OneSeesItGo) {
    const auto smoke = ArenaWorld::Template(R"({"name": "smoke"})");
    world.AddEnemy({9, 0, 0}, [&](UnitAI& unit) { unit.destroyedEffectObj = smoke; })->Die();
    const Ref<engine::Object> shown = engine::Object::Find("smoke(Clone)");
    ASSERT_TRUE(shown);
    EXPECT_LT(engine::Distance(shown->GetTransform().Position(), {9, 0, 0}), 0.2f);
    world.Pass(2.1);
    // The smoke is switched off rather than destroyed, so the reference can still be followed.
    EXPECT_FALSE(shown->IsActive());
}

/*
 * Tests the arena's place behind a panel: the figure that stands there and the waves that pass it.
 * The fixture registers the types, writes a small arena scene, opens its panel and loads until
 * UIMiniGameScene is the current scene. Tests then ask the host, or the scene manager above it,
 * for a figure and give the world time to load it. The figure hangs below host->instance, whose
 * position also serves as the middle of the waves.
 */
#include "client/arena/ArenaTypes.h"
#include "client/arena/base/ArenaContext.h"
#include "client/arena/host/UIMiniGameScene.h"
#include "client/arena/stage/AvatarSpawner.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "client/config/ConfFSMUtils.h"
#include "client/entities/kinds/PlayerCopies.h"
#include "client/entities/modules/MagicWeaponModule.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/WingModule.h"
#include "engine/physics/Physics.h"
#include "tests/support/stages/StageWorld.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace Vortak;
using engine::Ref;
using engine::Vector3;
using Ombrin::EAniStateType;
using Ombrin::MiniGamePlayerEntity;

namespace {

// An arena without a level behind a panel, and a player in the world before it.
class HostTest : public testing::Test {
protected:
    // The types are added before the scene is written and opened, since its text names components
    // by them. Sheet 7 gives the animator the two states that the first test moves between.
    HostTest() {
        AddArenaTypes();
        engine::AddPhysicsTypes();
        m_world.AddSheet<Ombrin::Common::Config::ConfFSMInfo>(
            "id: 7 stateList { stateType: 5 nextStateType: 5 } stateList { stateType: 9 nextStateType: 9 }");
        m_world.WriteScene("arena", "Vortak.UIMiniGameScene", R"(
            {"name": "rules", "components": [{"type": "Vortak.ZarnSceneManager"}, {"type": "Vortak.GameControl"}]},
            {"name": "player", "components": [{"type": "Vortak.UnitPlayer"}]}, {"name": "scene"}, {"name": "floor"})");
        m_world.AnnouncePlayer();
        m_world.Open("ArenaPanel", "arena");
        m_world.Ready("ArenaPanel", "arena");
        m_world.Load();
        host = m_world.scenes.Current<UIMiniGameScene>();
    }
    // Looks through the entities afresh at each call, because the hero is replaced during a test.
    // Gives null when there is none.
    MiniGamePlayerEntity* Hero() {
        MiniGamePlayerEntity* found = nullptr;
        m_world.entities().ForEach<MiniGamePlayerEntity>([&](MiniGamePlayerEntity& hero) { found = &hero; });
        return found;
    }

    StageWorld m_world;
    Ref<UIMiniGameScene> host;
};

}

TEST_F(HostTest, SomebodyLikeThePlayerStandsThere) {
    host->CreatePlayerEntity(5, 11, 1, 0, 1);
    // The figure is not there at once: loading needs some frames before its display can be asked
    // for.
    m_world.Pass(0.5);
    ASSERT_TRUE(Hero());
    // Held as a Ref, so it turns empty by itself when the first hero's body is destroyed, which is
    // checked further down.
    const Ref<engine::Transform> body = Hero()->entityDisplay().ActorInstance()->GetTransform();
    EXPECT_TRUE(body->IsBelow(*host->instance));
    EXPECT_EQ(Hero()->wingModule()->WingId(), 1);
    EXPECT_TRUE(Hero()->mountModule().mountInstance());
    Hero()->stateManager().animator().InitStateInfo(Ombrin::Common::ConfFSMUtils::GetConFsmInfo(7));
    const auto state = [&] { return Hero()->stateManager().animator().curStateID(); };
    // The order matters: the unknown "waltz" has to leave the state of "death" standing, and
    // "stand" then shows that the animator still changes.
    for (const auto& [animation, shown] : {std::pair("death", EAniStateType::Death),
                                           {"waltz", EAniStateType::Death},
                                           {"stand", EAniStateType::ZhanLi}}) {
        host->PlayInstanceAnim(animation);
        EXPECT_EQ(state(), shown) << animation;
    }
    // Asking for a second hero removes the first. This one is made with a zero as its last
    // argument and has no mount.
    host->CreatePlayerEntity(5, 10, 0, 0, 0);
    m_world.Pass(0.5);
    EXPECT_FALSE(body) << "there is one at a time";
    EXPECT_FALSE(Hero()->mountModule().mountInstance());
    m_world.Close("ArenaPanel");
    EXPECT_FALSE(Hero());
}

TEST_F(HostTest, APanelMayPutAFigureThere) {
    constexpr int MiniGame = 25;
    // A figure asked for by a panel is a bare CharacterInstance below host->instance, not an
    // entity, so it is searched for as a component.
    m_world.scenes.Show3DModel(MiniGame, 0, 0, true, 0);
    m_world.Load();
    const auto figure = host->instance->GetObject().GetComponentInChildren<Ombrin::Common::CharacterInstance>();
    ASSERT_TRUE(figure);
    host->InstanceAnim(true, "hit");
    EXPECT_EQ(figure->GetCurPlayAnimationName(), "hit");
    host->DestroyEntityObj();
    m_world.Load(2);
    EXPECT_FALSE(figure);
}

TEST_F(HostTest, WavesRunPastThePlayer) {
    const Ref<ZarnSceneManager> manager = ArenaContext::Get().manager;
    // The goal is an empty object, enough to give the units something to walk to.
    manager->StaticTargetPos = engine::MakeAsset<engine::ObjectTemplate>(
        engine::ObjectContent::Read(*engine::Json::Parse(R"({"name": "goal"})"), [](auto&&...) { return nullptr; }));
    const auto spawner = engine::Object::Create("ring", &manager->GetTransform())->AddComponent<AvatarSpawner>();
    spawner->sTyp = SpawnType::CircleMove;
    spawner->avatar = EntityWorld::Wolf;
    spawner->useBatch = true;
    spawner->speed = 20;
    spawner->numPerSpawnNP = 4;
    // Far longer than the test, so there is a single wave of four units.
    spawner->intervalTime = 100;
    host->instance->SetPosition({10, 0, 0});
    // The units start on a circle of 40 around the instance. They may have moved up to 2 towards
    // it by now at 20 a second, hence the tolerance of 3.
    m_world.Pass(0.1);
    const auto units = ArenaContext::Get().units.GetAllUnitList();
    ASSERT_EQ(units.size(), 4u);
    for (const Ref<Unit>& unit : units)
        EXPECT_NEAR(engine::Distance(unit->GetTransform().Position(), {10, 0, 0}), 40, 3);
    // Moved after the wave has started. The 40 take two seconds at a speed of 20, so after 2.2
    // more the units have to be near the old place, which shows that their goal was fixed at the
    // start.
    host->instance->SetPosition({100, 0, 0});
    m_world.Pass(2.2);
    for (const Ref<Unit>& unit : units)
        EXPECT_LT(engine::Distance(unit->GetTransform().Position(), {10, 0, 0}), 2) << "where he was then";
}

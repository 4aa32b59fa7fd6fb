/*
 * Places a lever, a mine or a gate in the world and walks a visitor in and out of its box.
 * Entering and leaving reach Lua as calls, which the tests collect after each walk. The visitor is
 * a bare object with a character controller, and its layer decides whether it counts as the
 * player. All things use the same entity id, so one has to be removed before the next is placed.
 */
#include "client/core/utilities/LayerUtils.h"
#include "client/entities/kinds/CharacterEntity.h"
#include "client/entities/manager/EntityPoolManager.h"
#include "engine/physics/CharacterController.h"
#include "schema/config/creature.pb.h"
#include "tests/support/entities/EntityWorld.h"

namespace Ombrin {

using namespace Common::Config;
using testing::ElementsAre;
using testing::IsEmpty;

// Things in boxes of 2 units, 10 units to the east, and somebody who walks by.
class SceneObjectsTest : public testing::Test {
protected:
    static constexpr std::int32_t Id = 5;
    // The values are the ids of the creature sheets added below, 30 to 32, since Place writes them
    // into the announcement as they are.
    enum Thing { Lever = 30, Mine, Gate };

    SceneObjectsTest() {
        // With the pool on, a removed entity may serve again for the next one, and nothing of its
        // former life may remain.
        EntityPoolManager::s_UsePool = true;
        // A box of 2 around a thing at x 10 reaches from 9 to 11, so a visitor at 0 is outside and
        // one at 10 is in the middle.
        m_world.AddSheet<CfgCreatureArtSheet>(
            R"(id: 21 prefab_name: "wolf" control_info { type: 1 center: "[0,1,0]" size: "[2,2,2]" })");
        m_world.AddSheet<CfgCreatureSheet>("id: 30 creature_type: 5 client_info { art_id: 21 }");
        // Differs from the lever in trigger_dead alone, and that makes it die when it is entered.
        m_world.AddSheet<CfgCreatureSheet>("id: 31 creature_type: 5 client_info { art_id: 21 trigger_dead: true }");
        m_world.AddSheet<CfgCreatureArtSheet>(
            R"(id: 22 prefab_name: "wolf" layer: 1 control_info { center: "[0,1,0]" size: "[2,2,2]" })");
        m_world.AddSheet<CfgCreatureSheet>("id: 32 creature_type: 3 client_info { art_id: 22 }");
        m_visitor->AddComponent<engine::CharacterController>();
    }
    CharacterEntity* Place(Thing thing) {
        auto* const placed = m_world.Announce<CharacterEntity>(
            Id, EEntityType::NPC, engine::Format("sheet_id: {0} pos {{ x: 10 }}", static_cast<int>(thing)));
        // The figure and its box need a moment to appear. The calls from the arrival are then
        // dropped, so that GoTo returns those of the walk alone.
        m_world.Pass(0.5);
        m_world.lua().TakeCalls();
        return placed;
    }
    // What the scripts hear when he comes there.
    std::vector<std::string> GoTo(float x, int layer = LayerUtils::UserLayer) {
        // The layer is set before the move, so the box meets him already as who he is meant to be.
        m_visitor->SetLayer(layer);
        m_visitor->GetTransform().SetPosition({x, 0, 0});
        m_world.Pass(0.2);
        return m_world.lua().TakeCalls();
    }

    EntityWorld m_world;
    engine::Ref<engine::Object> m_visitor = engine::Object::Create("visitor");
};

TEST_F(SceneObjectsTest, TheScriptsHearWhenThePlayerComesNearAndGoes) {
    for (const Thing thing : {Lever, Gate}) {
        const CharacterEntity* const placed = Place(thing);
        EXPECT_EQ(placed->IsOperationNpc(), thing == Lever);
        const int layer = placed->entityDisplay().ActorInstance()->GetObject().Layer();
        EXPECT_EQ(layer == LayerUtils::TeleportLayer, thing == Gate) << "whatever its figure's own is";
        EXPECT_THAT(GoTo(10, LayerUtils::PlayerLayer), IsEmpty()) << "somebody else";
        // He has to step out first: entering is reported when he crosses the border, not while he
        // stands inside.
        GoTo(0);
        EXPECT_THAT(GoTo(10), ElementsAre("CallMethodFromCS.OnEntityTriggerEnter(5)"));
        EXPECT_FALSE(placed->IsDead());
        EXPECT_THAT(GoTo(0), ElementsAre("CallMethodFromCS.OnEntityTriggerExit(5)"));
        m_world.entities().RemoveEntity(Id);
    }
}

TEST_F(SceneObjectsTest, SomeDieOfTheFirstVisit) {
    const auto visit = [&] {
        const CharacterEntity* const mine = Place(Mine);
        GoTo(10);
        EXPECT_TRUE(mine->IsDead());
        GoTo(0);
        // It is dead already, so a second visit must not report the death again.
        EXPECT_THAT(GoTo(10), testing::Not(testing::Contains("CallMethodFromCS.UpdateEntityState(5, 1)")));
        GoTo(0);
        m_world.entities().RemoveEntity(Id);
    };
    visit();
    // The next one has a life of its own.
    visit();
}

}

/*
 * Runs one wolf through a small world and compares where it stands with what the server told.
 * Messages go in through the entity or its MoveModule, Pass lets time go by, and the position is
 * read afterwards. The cases cover ordinary walking, forced moves that take precedence over it,
 * holds that delay it, and pooled entities that must not inherit it. The expected places follow
 * from speed times time, so the lengths of the waits matter.
 */
#include "client/core/base/Account.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/manager/EntityPoolManager.h"
#include "client/entities/modules/DongzuoModule.h"
#include "client/entities/modules/MoveModule.h"
#include "engine/physics/Collider.h"
#include "schema/config/client_setting.pb.h"
#include "schema/config/creature.pb.h"
#include "schema/config/state_machine.pb.h"
#include "tests/support/entities/EntityWorld.h"

namespace Ombrin {

using engine::Vector3;

class MovementTest : public testing::Test {
protected:
    static constexpr Vector3 East{1, 0, 0}, NoFlight{0};
    static constexpr std::int32_t Id = 5;

    MoveModule& Moves() { return m_wolf->moveModule(); }

    // The world has to be declared before the wolf: the wolf is announced in it, and its reference
    // is given up first at the end.
    EntityWorld m_world;
    engine::Ref<NPCEntity> m_wolf = m_world.AnnounceWolf(Id);
};

TEST_F(MovementTest, SmallHeightsOnTheGroundAreTheClientsOwn) {
    // A height of -1.5 is ignored and y stays 0, while -2 is taken over. The border lies between
    // the two.
    Moves().ServerSetEntityMoveData({1, -1.5f, 0}, East, 1, NoFlight);
    EXPECT_EQ(Moves().curReal().pos.y, 0);
    Moves().ServerSetEntityMoveData({1, -2, 0}, East, 1, NoFlight);
    EXPECT_EQ(Moves().curReal().pos.y, -2);
}

TEST_F(MovementTest, OnALedgeItStaysUpUnlessTheServerWantsThePlainGround) {
    // The ground lies 9 below, which is more than the limit of 2, so the wolf keeps its height of
    // 0 instead of dropping.
    m_world.SetConfig<Common::Config::CfgClientSettingConfig>("client_setting", "common { drop_height_limit: 2 }");
    const auto ground = engine::Object::Create("valley");
    ground->SetLayer(LayerUtils::TerrainLayer);
    ground->GetTransform().SetPosition({0, -9, 0});
    ground->AddComponent<engine::BoxCollider>()->SetSize({10, 0, 10});
    m_world.Pass(0.1);
    m_wolf->ForceSetPostion({0, 0, 0});
    EXPECT_NEAR(m_wolf->GetPositionHeight(), 0, 0.1f);
    // With this flag set, the height is that of the ground, however deep it lies.
    Account::Get().isDebug = 1;
    EXPECT_NEAR(m_wolf->GetPositionHeight(), -9, 0.1f);
}

TEST_F(MovementTest, ItWalksOnByWhatTheServerToldLast) {
    // An angle of 0 points along x, so a speed of 2 leads to x = 2 after one second.
    m_wolf->SetServerMoveData({0, 0, 0}, 0, 2, NoFlight);
    m_world.Pass(1);
    EXPECT_NEAR(m_wolf->position().x, 2, 0.01f);
    // Half a unit ahead of it: it catches up, and then keeps the pace.
    m_wolf->SetServerMoveData({2.5f, 0, 0}, 0, 2, NoFlight);
    m_world.Pass(1);
    // The server's wolf goes from 2.5 to 4.5 in this second. The tolerance leaves room for a small
    // rest that is not caught up.
    EXPECT_NEAR(m_wolf->position().x, 4.5f, 0.11f);
    // Too far behind: it is put there.
    m_wolf->SetServerMoveData({20, 0, 0}, 0, 2, NoFlight);
    EXPECT_EQ(m_wolf->position().x, 20);
}

TEST_F(MovementTest, ItComesToItsPlaceWhenTheServerSaysThatItStands) {
    m_world.Pass(0.1);
    // A gap of 0.08 is closed within the call, without a frame in between.
    m_wolf->SetServerMoveData({0.08f, 0, 0}, 0, 0, NoFlight);
    EXPECT_FLOAT_EQ(m_wolf->position().x, 0.08f);
    EXPECT_FALSE(Moves().IsClientMoving());

    // A gap of 0.5 is walked: 0.1 seconds cover 0.25 of it, from 0.08 to 0.33, and the next 0.15
    // seconds are more than the rest needs.
    m_wolf->SetServerMoveData({0.58f, 0, 0}, 0, 0, NoFlight);
    m_world.Pass(0.1);
    EXPECT_NEAR(m_wolf->position().x, 0.33f, 0.01f);
    m_world.Pass(0.15);
    EXPECT_FLOAT_EQ(m_wolf->position().x, 0.58f);
    EXPECT_FALSE(Moves().IsClientMoving());
}

TEST_F(MovementTest, ItRunsWhenItIsInAHurry) {
    using namespace Common::Config;
    m_world.AddSheet<ConfFSMInfo>(R"(id: 1 stateList { stateType: 1 animation: "run" nextStateType: -1 levelType: 2 }
        stateList { stateType: 3 animation: "walk" nextStateType: -1 levelType: 2 }
        stateList { stateType: 5 animation: "stand" nextStateType: -1 levelType: 2 })");
    // The speed_limit of 3 lies between the two paces below: 2 gives Zou and 4 gives Pao.
    m_world.AddSheet<CfgCreatureArtSheet>(R"(id: 21 prefab_name: "wolf" fsm_id: 1 speed_limit: 3)");
    m_world.AddSheet<CfgCreatureSheet>("id: 3 client_info { art_id: 21 }");
    auto* const wolf = m_world.Announce<NPCEntity>(6, EEntityType::NPC, "sheet_id: 3");
    const auto paceAt = [&](float speed) {
        // It is told its own position, so that only the speed changes and no gap has to be closed.
        wolf->SetServerMoveData(wolf->position(), 0, speed, NoFlight);
        m_world.Pass(0.3);
        return wolf->stateManager().animator().curStateID();
    };
    using enum EAniStateType;
    EXPECT_EQ(paceAt(2), Zou);
    EXPECT_EQ(paceAt(4), Pao);
    EXPECT_EQ(paceAt(2), Zou);
    EXPECT_EQ(paceAt(0), ZhanLi);
}

TEST_F(MovementTest, WhatIsNoNumberMovesNobody) {
    const float nan = std::nanf("");
    // Each call has just one bad value, and the whole message has to be dropped for it. If the
    // good parts were used, x would become 1.
    Moves().ServerSetEntityMoveData({nan, 0, 0}, East, 1, NoFlight);
    Moves().ServerSetEntityMoveData({1, 0, 0}, nan, 1, NoFlight);
    Moves().ServerSetEntityMoveData({1, 0, 0}, East, INFINITY, NoFlight);
    Moves().ServerForceMove({nan, 0, 0}, 1, 0, 1);
    m_world.Pass(0.2);
    EXPECT_EQ(m_wolf->position(), Vector3(0));
}

TEST_F(MovementTest, NothingInterruptsAForcedMove) {
    constexpr int InTheAir = 1, Linear = 1;
    m_wolf->ForceMove2Position({4, 0, 0}, 1, InTheAir, Linear);
    EXPECT_EQ(Moves().forcedMove().ease, engine::Ease::OutSine) << "without a curve it slows down";
    m_world.Pass(0.5);
    // Half of the time covers sin(pi / 4), about 0.71, of the way with this ease, so x is near
    // 2.83. The arc is at its peak of 0.5 then.
    EXPECT_NEAR(m_wolf->position().x, 4 * std::sin(engine::Pi / 4), 0.3f);
    EXPECT_NEAR(m_wolf->position().y, 0.5f, 0.05f);

    EXPECT_FALSE(m_wolf->MoveToPosition({9, 0, 9}, East));
    m_wolf->SetServerMoveData({4, 0, 0}, 0, 2, NoFlight);
    EXPECT_TRUE(Moves().IsPassiveMove());
    // Then it goes on as the server told meanwhile.
    m_world.Pass(1.5);
    // The forced move ends at 4 after one second. The second that is left, at the speed of 2 told
    // meanwhile, leads to 6.
    EXPECT_NEAR(m_wolf->position().x, 6, 0.2f);
    EXPECT_NEAR(m_wolf->position().y, 0, 0.01f);
}

TEST_F(MovementTest, WhoWasHeldAfterAForcedMoveGoesOnWhenHeIsFree) {
    m_wolf->ForceMove2Position({4, 0, 0}, 0.2f);
    m_wolf->dongzuoModule().SetDongzuoControl(true);
    // This comes while the forced move runs and the wolf is held. It must wait for both: x stays 4
    // until the hold ends and becomes 2 afterwards.
    m_wolf->SetServerMoveData({2, 0, 0}, engine::Pi, 0, NoFlight);
    m_world.Pass(0.5);
    EXPECT_EQ(m_wolf->position().x, 4);
    m_wolf->dongzuoModule().SetDongzuoControl(false);
    m_world.Pass(0.5);
    EXPECT_EQ(m_wolf->position().x, 2);
}

TEST_F(MovementTest, WhoIsPutElsewhereStaysThere) {
    // An empty hold marks the case without a server message, where the place is set directly.
    const struct {
        const char* what;
        std::function<void(bool)> hold;
    } holds[] = {{"runs", [](bool) {}},
                 {"dies", [&](bool on) { on ? Moves().HoldBack() : void(Moves().Resume()); }},
                 {"acts", [&](bool on) { m_wolf->dongzuoModule().SetDongzuoControl(on); }},
                 {"is placed by a script", {}}};
    for (const auto& [what, hold] : holds) {
        m_wolf->SetServerMoveData({0, 0, 0}, 0, 4, NoFlight);
        m_world.Pass(0.2);
        if (hold) {
            hold(true);
            // The earlier order to walk from 0 at speed 4 must not come back when the hold ends.
            m_wolf->SetServerForceMovingData({50, 0, 50}, 0, 0);
            m_world.Pass(0.2);
            hold(false);
        } else {
            m_wolf->SetServerMoveData({0, 0, 0}, 0, 0, NoFlight);
            m_wolf->ForceSetPostion({50, 0, 50});
        }
        m_world.Pass(0.5);
        EXPECT_EQ(m_wolf->position(), Vector3(50, 0, 50)) << what;
    }
}

TEST_F(MovementTest, AForcedMoveEndsWithTheLifeThatItMoved) {
    // With the pool on, the next wolf may get the object of the removed one. The old move had 0.8
    // seconds left, and the wait of 1.5 would show it.
    EntityPoolManager::s_UsePool = true;
    m_wolf->ForceMove2Position({4, 0, 0}, 1);
    m_world.Pass(0.2);
    m_world.entities().RemoveEntity(Id);
    m_world.Pass(0.1);
    NPCEntity* const next = m_world.AnnounceWolf(6, "pos { x: 30 }");
    m_world.Pass(1.5);
    EXPECT_EQ(next->position(), Vector3(30, 0, 0));
    EXPECT_FALSE(next->moveModule().IsPassiveMove());
}

}

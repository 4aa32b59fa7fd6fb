/*
 * Checks how a character gets to a place: through portals between scenes, on foot over the mesh,
 * or flying. The fixtures build on each other: WalkTest gives a ground with a hole, a user and a
 * controller, ErrandTest adds somebody to visit and a server, and FlightTest a wall in the air. An
 * action is begun on the controller, time is fed to it in small steps with Walk, and the results
 * are read from the user's place, the notes of both sides, the calls heard by Lua and the messages
 * sent.
 */
#include "client/config/CurrentScene.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/world/navigation/NavMeshManager.h"
#include "client/world/navigation/PortalManager.h"
#include "client/world/ways/AIController.h"
#include "client/world/ways/FlyManager.h"
#include "engine/base/Log.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/physics/Physics.h"
#include "schema/config/creature.pb.h"
#include "schema/protocol/dungeon.pb.h"
#include "schema/protocol/fly.pb.h"
#include "schema/protocol/message_ids.pb.h"
#include "schema/protocol/scene.pb.h"
#include "schema/protocol/task.pb.h"
#include "tests/support/navigation/Ground.h"
#include "tests/support/net/GamePeer.h"
#include "tests/support/world/WorldFixture.h"

namespace Ombrin {

using engine::Vector3;
using testing::ElementsAre;
using testing::IsEmpty;

// The scenes form a small graph whose weights hold the special cases: equal prices, a weight left
// out, a negative one, and a portal into a scene that does not exist. Each portal has its own
// posX, except one that no test takes, so a way can be read as a list of these numbers.
class PortalTest : public WorldFixture {
protected:
    PortalTest() {
        Configure({}, {{"CfgScenePortalConfig", "scene_portal_config", R"(
            scene { scene_id: 1 portal { scene_id: 2 weight: 5 posX: 1 } portal { scene_id: 2 weight: 3 posX: 2 }
                    portal { scene_id: 2 weight: 3 posX: 3 } portal { scene_id: 3 weight: 4 } }
            scene { scene_id: 2 portal { scene_id: 4 weight: 1 posX: 4 } }
            scene { scene_id: 3 portal { scene_id: 4 weight: 0 posX: 5 } }
            scene { scene_id: 4 }
            scene { scene_id: 5 portal { scene_id: 9 } portal { scene_id: 1 } }
            scene { scene_id: 6 portal { scene_id: 7 weight: 2 posX: 6 } }
            scene { scene_id: 7 portal { scene_id: 6 weight: -3 posX: 7 } portal { scene_id: 4 posX: 8 } })"}});
    }
    // The places of the portals; none without a way.
    static std::vector<float> Way(int from, int to) {
        const auto path = Portal::PortalManager::GetInstance().GetProtalPath(from, to);
        std::vector<float> places;
        // A missing path gives an empty list here, so "no way" and "already there" look alike. The
        // log tells them apart.
        for (const auto* const portal : path ? path->cfgPortalList : decltype(path->cfgPortalList)())
            places.push_back(portal->posx());
        return places;
    }
};

TEST_F(PortalTest, TheCheapestWayIsTakenAndAmongEqualsTheFirst) {
    engine::LogCapture log;
    // The portals to scene 2 cost 5, 3 and 3, and the first of the two cheap ones has posX 2.
    EXPECT_THAT(Way(1, 2), ElementsAre(2));
    // Through scene 2 it costs 3 + 1 and through scene 3 it costs 4 + 0. Both make 4, so the one
    // found first stays.
    EXPECT_THAT(Way(1, 4), ElementsAre(2, 4)) << "the other way is not cheaper";
    EXPECT_THAT(Way(1, 1), IsEmpty());
    // From 6 to 7 and back costs 2 - 3 = -1, so each round would make the way cheaper. The search
    // must still end, and without a warning.
    EXPECT_THAT(Way(6, 4), ElementsAre(6, 8)) << "nobody gains by going in a circle";
    EXPECT_EQ(log.Count(engine::LogLevel::Warning), 0u);
    EXPECT_THAT(Way(4, 1), IsEmpty());
    EXPECT_TRUE(log.Contains("Can't find the valid path!!! startSceneID:4    targetSceneID:1"));
    // The second portal of scene 5 leads straight to 1, but the unknown scene 9 behind the first
    // one ends the search.
    EXPECT_THAT(Way(5, 1), IsEmpty());
    EXPECT_TRUE(log.Contains("Scene ID : 9 don't exist, please check the config"));
    EXPECT_THAT(Way(8, 1), IsEmpty());
    EXPECT_TRUE(log.Contains("Can't find the start node!!!"));
}

class WalkTest : public WorldFixture {
protected:
    WalkTest() {
        surface->mesh = engine::MakeAsset<engine::NavigationMesh>(Ground::Plan());
        Configure(
            {{"CfgSceneSheet", "scene", R"(record { id: 1 } record { id: 2 })"},
             {"CfgCreatureSheet", "creature", R"(record { id: 9 interview_distance: 2 radius: 1 })"}},
            {{"CfgScenePortalConfig", "scene_portal_config", R"(
                    scene { scene_id: 1 portal { scene_id: 2 posX: 8 posZ: 8 weight: 1 } } scene { scene_id: 2 })"},
             {"CfgClientSettingConfig", "client_setting",
              R"(navmesh_setting { new_block: true sample_dis: 1 force_exit_time: 5 point_offset: 0.1 first_point_offset: 0.5 recalc_distance: 2 })"}});
        // Enter looks the scene up in its sheet, so the sheets have to be configured before.
        Enter(1);
        entities.user->place = {-8, 0, 0};
        for (const int event : {Common::ClientEvent::CE_FindingPath_Start, Common::ClientEvent::CE_FindingPath_End}) {
            const auto note = [this](const Common::ClientEvent::ClientEvent& told) {
                // One function notes both events, and the number 2003 tells the beginning from the
                // end.
                notes.push_back(told.eventID() == 2003 ? "begins" : "ends");
            };
            Common::ClientEvent::ClientEventManager::GetInstance().RegisterEvent(
                event, Common::ClientEvent::EventDelegate(note));
        }
    }
    static void Enter(std::int32_t scene) { SetCurrentScene(Common::FindSheet<Common::Config::CfgSceneSheet>(scene)); }
    // The controller is driven directly, without frames of the world, so nothing but the steps of
    // 0.05 seconds moves the user. Walk(0.05) is exactly one step.
    void Walk(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.05)
            controller().DoUpdate(0.05f);
    }
    AIController& controller() { return m_controller; }
    // The notes are handed over and cleared, so each look sees only what happened since the last
    // one.
    std::vector<std::string> Take() { return std::exchange(notes, {}); }

    const engine::Ref<engine::NavigationSurface> surface =
        engine::Object::Create("ground")->AddComponent<engine::NavigationSurface>();
    TestWalker& user = *entities.user;
    std::vector<std::string> notes;

private:
    AIController m_controller{entities.User()};
};

TEST_F(WalkTest, ItWalksAroundTheHoleAndSaysSo) {
    int frames = 0;
    controller().DoMoveAction({{}, {}, {8, 0, 0}}, {});
    EXPECT_TRUE(controller().IsFindingPath());
    EXPECT_EQ(controller().curExecuteActionType(), EAIAction_YiDong);
    float side = 0;
    // 200 steps are 10 seconds, a limit that keeps a walk without an end from hanging the test.
    for (; controller().IsFindingPath() && frames < 200; ++frames) {
        Walk(0.05);
        side = std::max(side, std::abs(user.place.z));
        EXPECT_FALSE(std::abs(user.place.x) < 1.9f && std::abs(user.place.z) < 1.9f) << "he runs through the hole";
    }
    // The straight line runs along z 0, so he must have gone more than 2 to the side to get around
    // the hole.
    EXPECT_GT(side, 2);
    EXPECT_NEAR(user.place.x, 8, 0.01);
    EXPECT_THAT(Take(), ElementsAre("begins", "ends"));
    EXPECT_THAT(user.notes, ElementsAre("stands"));
    EXPECT_EQ(controller().GetFindInfo(), "[Stop]");
}

TEST_F(WalkTest, WhoIsThereAlreadyArrivesAtOnce) {
    // He is 1 unit away and an offset of 1 is allowed. No walk begins, yet the end is told, since
    // others may wait for it.
    controller().DoMoveAction({{}, {}, {-7, 0, 0}}, {.offset = 1});
    EXPECT_FALSE(controller().IsFindingPath());
    EXPECT_THAT(Take(), ElementsAre("ends"));
}

TEST_F(WalkTest, ANewWalkReplacesTheOldOneUnlessItGoesToTheSamePlace) {
    const AIController::Destination far{{}, {}, {8, 0, 8}};
    controller().DoMoveAction(far, {});
    Take();
    controller().DoMoveAction(far, {});
    EXPECT_THAT(Take(), IsEmpty());
    // A tenth of a unit already makes it another place. The old walk is ended before the new one
    // begins.
    controller().DoMoveAction({{}, {}, {8, 0, 7.9f}}, {});
    EXPECT_THAT(Take(), ElementsAre("ends", "begins"));
}

TEST_F(WalkTest, AWalkBegunOnArrivalIsNotTakenForTheOldOne) {
    NavMeshController mover(entities.User());
    const auto goOn = [&](bool isThere) {
        EXPECT_TRUE(isThere);
        // This runs inside the mover's own arrival. What the mover does after the call must not
        // clear the walk that was begun here.
        mover.Start({.position = {0, 0, 8}}, false);
    };
    mover.Start({.position = {-8, 0, 4}, .onMoveArrived = engine::Delegate<void(bool)>(goOn)}, false);
    for (int i = 0; i < 200 && mover.IsWalking(); ++i)
        mover.Update(0.05f);
    EXPECT_NEAR(user.place.x, 0, 0.01);
    EXPECT_NEAR(user.place.z, 8, 0.01);
}

TEST_F(WalkTest, AnErrandBegunWhenAnotherOneIsStoppedIsKept) {
    using namespace Common::ClientEvent;
    controller().DoMoveAction({{}, {}, {8, 0, 0}}, {});
    bool isFirst = true;
    const auto goElsewhere = [&](const ClientEvent&) {
        // The flag is cleared before the new errand begins, because starting one can end another
        // and so call this again.
        if (std::exchange(isFirst, false))
            controller().DoMoveAction({2, {}, {-8, 0, 8}}, {.track = true});
    };
    ClientEventManager::GetInstance().RegisterEvent(CE_FindingPath_End, EventDelegate(goElsewhere));
    controller().Stop(5);
    // The errand begun during the stop is the one that remains. Stop may not wipe it out after the
    // event has been raised.
    EXPECT_EQ(controller().GetFindInfo(), "[2, (-8.00, 0.00, 8.00), EAIAction_YiDong]");
    EXPECT_TRUE(controller().IsFindingPath());
}

TEST_F(WalkTest, ATakeOffThatIsRefusedIsNotTriedAgainOnTheWay) {
    lua.Run("CallMethodFromCS = {CanAutoFly = function() return true end}");
    // The second round shows that the refusal counts for one errand only: a new destination lets
    // him take off again.
    for (int leg = 0; leg < 2; ++leg) {
        controller().DoMoveAction({{}, {}, {8, 0, static_cast<float>(leg)}}, {});
        EXPECT_TRUE(user.IsFlying());
        // The server brings him back, and the way is looked for anew.
        user.flyState = PBProto::EFlyState_Normal;
        controller().ReCalculatePath();
        EXPECT_FALSE(user.IsFlying());
        EXPECT_TRUE(controller().IsFindingPath());
    }
}

TEST_F(WalkTest, WhoCannotGoOnStopsInTheEnd) {
    engine::LogCapture log;
    controller().DoMoveAction({{}, {}, {8, 0, 0}}, {});
    user.isBlocked = true;
    // The settings give up after 5 seconds without progress. After 4.9 he still tries, and after
    // 5.1 he has stopped.
    Walk(4.9);
    EXPECT_TRUE(controller().IsFindingPath());
    Walk(0.2);
    EXPECT_FALSE(controller().IsFindingPath());
    EXPECT_TRUE(log.Contains("UpdateForceExit"));
    EXPECT_THAT(controller().DebugStopStr(),
                testing::HasSubstr("last stop code:3, start pos:(-8.0000, 0.0000, 0.0000)"));

    // This place is far outside the ground, and the player is told so with a message code.
    controller().DoMoveAction({{}, {}, {100, 0, 0}}, {});
    EXPECT_TRUE(lua.Heard("CallMethodFromCS.ParseMsgCode(53005, {})"));
}

TEST_F(WalkTest, AnAttackFollowsItsTarget) {
    Quarry wolf{{6, 0, 6}, 70};
    entities.byId[70] = wolf;
    controller().DoAttackAction(4, wolf.place, 2.3f, 70);
    Walk(0.5);
    // The action was given the old place, so the controller has to look the target up by its id to
    // follow it.
    entities.byId[70].place = {-8, 0, 8};
    Walk(5);
    EXPECT_THAT(user.notes, ElementsAre("casts 4", "stands"));
    // He stops a little inside the range of 2.3 that the attack was given.
    EXPECT_NEAR(engine::Distance(user.place, {-8, 0, 8}), 2, 0.3);
}

TEST_F(WalkTest, WhoStandsBesideTheGroundIsFoughtFromItsEdge) {
    lua.Run("CallMethodFromCS = {CheckCanFly = function() return true end}");
    // The wolf stands in the hole, about 1.3 from its edge near x -2. That is within the range of
    // 2.3, so he can fight from the ground and need not fly, though he could.
    const Quarry wolf{{-0.7f, 0, 0}, 70};
    entities.byId[70] = wolf;
    controller().DoAttackAction(4, wolf.place, 2.3f, 70);
    EXPECT_FALSE(user.IsFlying());
    Walk(3);
    EXPECT_THAT(user.notes, ElementsAre("casts 4", "stands"));
}

TEST_F(WalkTest, AnotherSceneIsReachedThroughItsPortal) {
    using namespace Common::ClientEvent;
    controller().DoMoveAction({2, {}, {-8, 0, 8}}, {.track = true});
    Walk(0.5);
    // The server puts him elsewhere on his way, and on another line.
    for (const int event : {CE_SameSceneTeleport, CE_SceneEnter_Ready}) {
        user.place = {-8, 0, -8};
        ClientEventManager::Raise(event);
    }
    Walk(7);
    EXPECT_NEAR(engine::Distance(user.place, {8, 0, 8}), 0, 0.2) << "he stands at the portal";
    // The scene and the place are set before the event, because the controller takes up the rest
    // of the way when it is raised.
    Enter(2);
    user.place = {0, 0, 8};
    ClientEventManager::Raise(CE_SceneEnter_Ready);
    Walk(6);
    EXPECT_NEAR(user.place.x, -8, 0.01);

    // Somewhere else than the portal leads: nobody runs to a point of another scene.
    Enter(1);
    controller().DoMoveAction({2, {}, {-8, 0, 8}}, {.track = true});
    Enter(3);
    ClientEventManager::Raise(CE_SceneEnter_Ready);
    EXPECT_EQ(controller().GetFindInfo(), "[Stop]");
}

TEST_F(WalkTest, TheMeshAnswersAsExactlyAsStepsNeedIt) {
    EXPECT_FALSE(NavMeshManager::IsBlock({-9.37f, 0, 3.21f}));
    EXPECT_TRUE(NavMeshManager::IsBlock({0, 0, 0}));
    // He would go 1 unit but has to keep 2 away from the end, so he stays where he is.
    EXPECT_EQ(NavMeshManager::GetFinalPos({-8, 0, 0}, {1, 0, 0}, 1, 2), Vector3(-8, 0, 0));
    // The direction is 3 long and must not stretch the 10 units. He is stopped by the hole near x
    // -2 and keeps 0.5 away from it, which gives -2.5.
    EXPECT_NEAR(NavMeshManager::GetFinalPos({-8, 0, 0}, {3, 0, 0}, 10, 0.5f).x, -2.5, 0.51);
    Vector3 end;
    // The answer is false when nothing stood in the way, and the end is then the full distance: -8
    // + 10 = 2.
    EXPECT_FALSE(NavMeshManager::GetFinalPosGround({-8, 0, 8}, {1, 0, 0}, end, 10, 0));
    EXPECT_EQ(end, Vector3(2, 0, 8));
    const Vector3 a(1, 0, 0), b(2, 0, 0);
    // Only neighbours that are equal become one. The last point equals the first and stays, since
    // a way may come back to a place.
    EXPECT_THAT(NavMeshManager::RemoveSamePoint({a, a, b, b, a}), ElementsAre(a, b, a));
    EXPECT_NE(NavMeshManager::MoveEdge({-2.1f, 0, 0}, {-1.9f, 0, 0.3f}, {1, 0, 1}, NavMeshManager::GetCanWalkLayer()),
              Vector3(-2.1f, 0, 0))
        << "he slides along the edge";
}

TEST_F(WalkTest, SwimmingIsToldWhenItChanges) {
    using namespace Common::ClientEvent;
    int told = 0;
    ClientEventManager::GetInstance().RegisterEvent(CE_Swim_Change, EventDelegate([&](const ClientEvent&) { ++told; }));
    FlyManager& water = FlyManager::GetInstance();
    // Of the four calls only the third repeats what is so already, and the first says what holds
    // from the start. That leaves two changes.
    for (const bool swims : {false, true, true, false})
        water.SetSwim(swims);
    EXPECT_EQ(told, 2);
    water.SetSwim(true);
    water.Clear();
    EXPECT_FALSE(water.is_swim()) << "another role";
}

TEST_F(WalkTest, InTheAirTheStraightWayIsTheBest) {
    user.flyState = PBProto::EFlyState_Fly;
    user.place = {-8, 5, 0};
    controller().DoMoveAction({{}, {}, {8, 6, 0}}, {});
    // The way consists of its two ends alone, though the hole lies below it.
    EXPECT_THAT(controller().GetAllPaths(), ElementsAre(Vector3(-8, 5, 0), Vector3(8, 6, 0)));
    Walk(4);
    EXPECT_NEAR(user.place.y, 6, 0.1);
    EXPECT_FALSE(controller().IsFindingPath());
}

TEST_F(WalkTest, WhoStandsThereIsInTheWayUntilHeGoes) {
    Common::Config::CfgDynamicBlockInfo size;
    size.set_block_type(2);
    const Vector3 place(-6, 0, 6);
    const engine::Ref<engine::Object> guard = engine::Object::Create("guard");
    guard->GetTransform().SetPosition(place);
    NavMeshManager::AddDynamicBlock(*guard, size);
    // The mesh takes up a new or a removed obstacle only while loading goes on, so both changes
    // are followed by this.
    FigureWorld::Load();
    EXPECT_TRUE(NavMeshManager::IsBlock(place));
    const engine::AreaMask areas = NavMeshManager::GetCanWalkLayer();
    // A ray answers with the point where it was stopped, and with nothing when the line is free.
    const auto edge = NavMeshManager::RayCast({-9, 0, 6}, {-3, 0, 6}, areas);
    ASSERT_TRUE(edge);
    EXPECT_LT(edge->x, -6);
    NavMeshManager::DelDynamicBlock(*guard);
    FigureWorld::Load();
    EXPECT_FALSE(NavMeshManager::IsBlock(place));
    EXPECT_FALSE(NavMeshManager::RayCast({-9, 0, 6}, {-3, 0, 6}, areas));
    // The ground begins between 2 and 3 units from here, so a radius of 3 finds it and a radius of
    // 1 does not. Should the point be missing, the 0 put in its place fails the comparison.
    EXPECT_NEAR(NavMeshManager::GetNearByPoint({-12, 0, 6}, 3, areas).value_or(Vector3(0)).x, -9.5f, 0.5f);
    EXPECT_FALSE(NavMeshManager::GetNearByPoint({-12, 0, 6}, 1, areas));
}

// Somebody with sheet 9 stands 8 units away.
class ErrandTest : public WalkTest {
protected:
    static constexpr Vector3 There{-8, 0, 8};
    static constexpr std::int32_t Here = 1, Npc = 9;

    ErrandTest() {
        entities.places[Npc] = There;
        using namespace Common::ClientEvent;
        ClientEventManager::GetInstance().RegisterEvent(
            CE_StopToGather, EventDelegate([this](const ClientEvent&) { notes.push_back("gathers"); }));
    }
    // Each errand starts from the same place with the user's notes cleared, so several can follow
    // one another in a test. It must really set out, and be over after 3 seconds.
    void Do(const std::function<void()>& errand) {
        user.place = {-8, 0, 0};
        user.notes.clear();
        errand();
        EXPECT_TRUE(controller().IsFindingPath());
        Walk(3);
        EXPECT_FALSE(controller().IsFindingPath());
        // The creature's sheet gives an interview distance of 2 and a radius of 1, together 3.
        EXPECT_LE(engine::Distance(user.place, There), 3);
    }

    GamePeer server;
};

TEST_F(ErrandTest, EachIsDoneThere) {
    constexpr int UsesItem = 102;
    const struct {
        const char* heard;
        std::function<void()> errand;
    } cases[] = {
        {"OpenNPCFunc(9, 3)", [&] { controller().DoNpcTalkAction(Here, Npc, 3, {}); }},
        {"StopDialogAction(9, 4)", [&] { controller().DoDialogAction(Here, Npc, 4, {}); }},
        {"SetAutoGatherStatus(9)", [&] { controller().DoCollectAction(Here, Npc, {}); }},
        {"SetAutoGatherStatus(9)", [&] { controller().DoCollectAction(Here, Npc, There, {}); }},
        {"PushClientEvent(102, true, 0, {77})", [&] { controller().DoUseItemAction(Here, There, 77, {}); }},
    };
    // The expected text has the number written out, and this keeps it equal to the event's.
    static_assert(Common::ClientEvent::CE_Task_UseItem == UsesItem);
    for (const auto& [heard, errand] : cases) {
        // Two cases expect the same call, so the earlier ones are taken away first. Otherwise the
        // second would pass on the call of the first.
        lua.TakeCalls();
        Do(errand);
        EXPECT_TRUE(lua.Heard("CallMethodFromCS." + std::string(heard))) << heard;
    }
    EXPECT_EQ(std::ranges::count(notes, "gathers"), 2);

    // A fight is not looked for among the Lua calls but in what the entities were told, and so it
    // stands apart from the table.
    Do([&] { controller().DoFightAutoAction(Here, Npc, {}, /*auto_target=*/false); });
    EXPECT_EQ(entities.fought, Npc);
}

TEST_F(ErrandTest, SomeEndWithARequest) {
    using namespace PBProto;
    // Each errand carries a different number, which has to come back in the request sent on
    // arrival.
    Do([&] { controller().DoDungeonAction(Here, There, 5, {}); });
    EXPECT_EQ(server.Await<PBMsgDungeonEnterRequest>(MSGID_DUNGEON_ENTER_REQUEST).scene_id(), 5);
    Do([&] { controller().DoFBAction(Here, Npc, 6, {}); });
    EXPECT_EQ(server.Await<PBMsgTaskExceptionReport>(MSGID_TASK_EXCEPTION_REPORT).task_id(), 6);
    Do([&] { controller().DoSwitchLineAction(Here, There, 2, {}); });
    EXPECT_EQ(server.Await<PBMsgSceneSwitchLineRequest>(MSGID_SCENE_SWITCH_LINE_REQUEST).line_id(), 2);
}

TEST_F(ErrandTest, AFlyerWhoSeesNoWayAsksTheServerForOne) {
    using namespace PBProto;
    engine::AddPhysicsTypes();
    const engine::Ref<engine::Object> wall = engine::Object::Create("wall");
    wall->AddComponent<engine::BoxCollider>()->SetSize({1, 900, 900});
    user.flyState = EFlyState_Fly;
    user.place = {-8, 5, 0};
    controller().DoMoveAction({{}, {}, {300, 5, 0}}, {});
    const auto asked = server.Await<PBMsgSceneHelpFindPathRequest>(MSGID_SCENE_HELP_FIND_PATH_REQUEST);
    EXPECT_EQ(asked.mark_position().x(), 300);
    Walk(1);
    // While he waits for the answer he stays exactly where he was.
    EXPECT_EQ(user.place, Vector3(-8, 5, 0));
    // The answer is a place on his own side of the wall, which he can reach in a straight line.
    controller().ContinueFindingPath({-8, 9, 8});
    Walk(3);
    EXPECT_NEAR(engine::Distance(user.place, {-8, 9, 8}), 0, 1.1f);
}

TEST_F(ErrandTest, OnlyARefusalChangesHowHeFlies) {
    using namespace PBProto;
    // The handler must be registered before the responses arrive.
    engine::Service<FlyMsgHandler>::Get().RegisterMsgHandler();
    FlyMsgHandler::SendChangeFlyStateRequest(EFlyState_Fly);
    EXPECT_EQ(server.Await<PBMsgFlyChangeStateRequest>(MSGID_FLY_CHANGE_STATE_REQUEST).fly_state(), EFlyState_Fly);
    // Code 0 accepts and 9 refuses. The accepting response goes first, so if it left a note of its
    // own, the list below would show it.
    for (const int code : {0, 9}) {
        PBMsgFlyChangeStateResponse response;
        response.set_return_code(code);
        response.set_fly_state(code == 0 ? EFlyState_Fly : EFlyState_Normal);
        server.Send(TestPeer::Response(MSGID_FLY_CHANGE_STATE_RESPONSE, Encode(response)));
    }
    EXPECT_TRUE(StepUntil([&] { return !user.notes.empty(); }));
    EXPECT_THAT(user.notes, ElementsAre("fly state " + std::to_string(EFlyState_Normal)));
    EXPECT_TRUE(lua.Heard("CallMethodFromCS.ParseMsgCode(9, {})"));
}

TEST_F(ErrandTest, NobodyIsSoughtInVain) {
    // Nobody has the number 10 in the sheet. Below, 9 is in the sheet but has no place. In both
    // cases the action is refused before a walk begins.
    EXPECT_FALSE(controller().DoNpcTalkAction(Here, /*npcID=*/10, 3, {}));
    entities.places.clear();
    EXPECT_FALSE(controller().DoNpcTalkAction(Here, Npc, 3, {}));
    EXPECT_FALSE(controller().IsFindingPath());
}

// Behind a wall.
class FlightTest : public WalkTest {
protected:
    FlightTest() {
        engine::Layers::SetNames({{"Building", 9}, {"Fly", 10}});
        // The wall reaches from 11 to 29 in height, and the user flies at 25 behind it.
        Place(LayerUtils::BuildingLayer, {0, 20, 0}, {1, 18, 30});
        user.flyState = PBProto::EFlyState_Fly;
        user.place = {-8, 25, 0};
    }
    static engine::Ref<engine::BoxCollider> Place(int layer, Vector3 where, Vector3 size) {
        const auto box = engine::Object::Create("box")->AddComponent<engine::BoxCollider>();
        box->GetObject().SetLayer(layer);
        box->GetTransform().SetPosition(where);
        box->SetSize(size);
        return box;
    }
};

TEST_F(FlightTest, WhoHasAskedForAWayWaitsUntilThereIsNone) {
    controller().DoMoveAction({{}, {}, {8, 25, 0}}, {});
    Walk(1);
    EXPECT_TRUE(controller().IsFindingPath());
    // Without this he would go on waiting. The wait ends with the next update, not in the call
    // itself.
    controller().ExpectNoHelp();
    Walk(0.05);
    EXPECT_FALSE(controller().IsFindingPath());
    EXPECT_THAT(controller().DebugStopStr(), testing::HasSubstr("last stop code:5"));
}

TEST_F(FlightTest, APlaneLeadsOverItThatStopsNobody) {
    // The plane lies at 30, just above the wall's top at 29. As a trigger it can be found by a
    // search without being an obstacle to the flyer.
    Place(LayerUtils::FlyLayer, {0, 30, 0}, {20, 0.1f, 20})->SetTrigger(true);
    controller().DoMoveAction({{}, {}, {8, 30, 0}}, {});
    EXPECT_TRUE(controller().IsFlyUp());
    Walk(6);
    EXPECT_NEAR(engine::Distance(user.place, {8, 30, 0}), 0, 0.2);

    // Something holds him below it.
    user.place = {-8, 25, 0};
    user.isBlocked = true;
    // The same destination is accepted again because the first walk is over.
    controller().DoMoveAction({{}, {}, {8, 30, 0}}, {});
    // The limit of 5 seconds without progress holds for the climb to the plane as well.
    Walk(5.1);
    EXPECT_THAT(controller().DebugStopStr(), testing::HasSubstr("last stop code:3"));
}

TEST_F(FlightTest, WhoSeesNoWayAfterALegDoesNotGoOnWithTheOldOne) {
    NavMeshController mover(entities.User());
    // The first leg stays on his side of the wall, but the second would lead through it. It is
    // begun inside the arrival, when the corners of the finished leg could still be at hand.
    const auto goOn = [&](bool) { mover.Start({.position = {8, 25, 0}}, false); };
    mover.Start({.position = {-8, 25, 4}, .onMoveArrived = engine::Delegate<void(bool)>(goOn)}, false);
    while (user.place.z < 3.9f)
        mover.Update(0.05f);
    // These two updates take him over the arrival and one step beyond. With no way found he must
    // not be walking then.
    mover.Update(0.05f);
    mover.Update(0.05f);
    EXPECT_FALSE(mover.IsWalking());
}

}

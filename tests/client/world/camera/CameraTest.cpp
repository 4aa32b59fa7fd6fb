/*
 * Checks the camera that follows the player, first its arithmetic alone and then CameraControl in
 * a running world. The geometry tests hand numbers to small types and need no scene.
 * GameCameraTest sets up the rig and a hero as target; its tests change a state, an input or an
 * obstacle and let time pass, because the camera eases towards most goals. What they measure is
 * largely the distance to a look point above the hero, the angles and, for obstacles, the
 * materials.
 */
#include "client/core/base/ClientEventManager.h"
#include "client/resources/loading/ResourceManager.h"
#include "client/world/camera/CameraCollider.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/camera/CameraShake.h"
#include "client/world/input/CustomManager.h"
#include "client/world/nature/SceneTriggers.h"
#include "engine/assets/ObjectTemplate.h"
#include "engine/assets/PackageFile.h"
#include "engine/assets/PackageStore.h"
#include "engine/effects/Blur.h"
#include "engine/effects/PencilDrawing.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/MeshRenderer.h"
#include "tests/support/world/CameraRig.h"
#include "tests/support/world/WorldFixture.h"

namespace Ombrin {

using engine::Ref;
using engine::Vector3;
using testing::FloatNear;

TEST(CameraGeometryTest, AnglesAreLimitedWithoutWholeTurns) {
    // Whole turns are dropped before the limits apply: 725 becomes 5 and fits.
    EXPECT_EQ(CameraStateExtensions::ClampAngleVal(725, -40, 80), 5);
    // The sign is kept when turns are dropped: -500 becomes -140 and ends at the lower limit.
    // Taken as 220, it would end at 80 instead.
    EXPECT_EQ(CameraStateExtensions::ClampAngleVal(-500, 0, 80), 0);
    EXPECT_EQ(CameraStateExtensions::HalfTurn(350), -10);
}

TEST(CameraGeometryTest, ObstaclesLowerTheLookPointAndKeepTheCameraBeforeThem) {
    const float nearest = 3, distance = 10;
    const struct {
        std::optional<float> hit;
        float height, distance;
    } cases[] = {{{}, 2, 10}, {3.5f, 1, 3.25f}, {10, 1 + 6.5f / 7, 9.75f}};
    // The camera stands 0.25 before what was hit: 3.5 gives 3.25, and 10 gives 9.75. The look
    // point sinks from 2 towards 1 as the room shrinks from 10 to 3, and here 0.5 is taken off the
    // hit: 3.5 leaves 3 and thus height 1, 10 leaves 9.5 and thus 1 + (9.5 - 3) / 7. With no hit
    // both values stay as they were.
    for (const auto& seen : cases) {
        const auto find = [&](const engine::Ray&, float) { return seen.hit; };
        const CameraOrbit orbit = AvoidObstacles({{}, 2, {0, 0, -1}, distance}, {1, nearest}, find);
        EXPECT_FLOAT_EQ(orbit.height, seen.height);
        EXPECT_FLOAT_EQ(orbit.distance, seen.distance);
    }
    // Nearest and farthest are equal here, so the share between them would be a division by zero;
    // the lower height is the answer.
    EXPECT_EQ(LookHeight(2, 1, 5, distance, distance), 1) << "there is no room between the two distances";
}

TEST(CameraGeometryTest, TheLockedZoomGoesThroughItsBands) {
    CameraStateInfo state;
    CameraZoom zoom{10, 80, 45};
    // Each step takes 0.2 off the distance. Yaw holds still in the first step and loses 1.55 in
    // the second, so the angles depend on how far the zoom has come.
    zoom.Step(true, state, state);
    EXPECT_FLOAT_EQ(zoom.distance, 9.8f);
    EXPECT_FLOAT_EQ(zoom.yaw, 80);
    zoom.Step(true, state, state);
    EXPECT_FLOAT_EQ(zoom.distance, 9.6f);
    EXPECT_FLOAT_EQ(zoom.yaw, 78.45f);
    EXPECT_FLOAT_EQ(zoom.pitch, 44.75f);
}

TEST(CameraGeometryTest, APulseSwingsOutAndBack) {
    // Height 1, two seconds for one swing, two swings. With steps of half a second the top comes
    // at every second step of a swing and the zero at every fourth; the ninth step shows that a
    // finished pulse keeps giving 0.
    ZoomPulse pulse{1, 2, 2};
    for (const float offset : {0.5f, 1.0f, 0.5f, 0.0f, 0.5f, 1.0f, 0.5f, 0.0f, 0.0f})
        EXPECT_FLOAT_EQ(pulse.Advance(0.5f), offset);
    EXPECT_FALSE(pulse.IsRunning());
}

TEST(CameraGeometryTest, AShakeDiesDownFromCycleToCycle) {
    // The first shake loses 0.05 per cycle: 0.2, 0.15, 0.1. The second would fall from 0.1 below
    // zero and ends after one cycle, though three were asked for. With no cycles, or cycles of no
    // length, a shake never becomes active.
    const struct {
        CameraShakeData shake;
        std::vector<float> peaks;
    } cases[] = {{{0.2f, 0.4f, 0, 3, -0.05f}, {0.2f, 0.15f, 0.1f}},
                 {{0.1f, 0.4f, 0, 3, -0.2f}, {0.1f}},
                 {{0.1f, 0.4f, 0, 0, 0}, {}},
                 {{0.1f, 0, 0, 3, 0}, {}}};
    for (const auto& played : cases) {
        CameraShakeInfo axis;
        axis.SetShakeInfo(played.shake);
        std::vector<float> peaks;
        // A little more than a quarter of the 0.4 cycle, so four calls make one cycle and the
        // second of each four meets the peak. The limit of 100 frames keeps a shake that won't end
        // from hanging the test.
        for (int frame = 0; axis.IsActiveCameraShake() && frame < 100; ++frame) {
            const float offset = axis.GetOffsetVal(0.1001f);
            if (frame % 4 == 1)
                peaks.push_back(offset);
        }
        // One sample from beyond the last cycle may slip in and is dropped. Just one: a shake that
        // runs on longer still fails, as Pointwise also compares the lengths.
        if (!peaks.empty() && peaks.size() > played.peaks.size())
            peaks.pop_back();
        EXPECT_THAT(peaks, testing::Pointwise(testing::FloatNear(0.002f), played.peaks));
    }
}

class GameCameraTest : public WorldFixture {
protected:
    GameCameraTest() {
        // The file is written under the built-in folder for the caustics test, which finds the
        // object by the name given here. The rig has to be made before camera() is used, since
        // that dereferences the instance.
        engine::ReplaceFile(engine::Folders::BuiltIn() + "/common/caustics.object", R"({"name":"light"})");
        engine::AddPhysicsTypes();
        MakeCameraRig();
        camera().SetTarget(&hero->GetTransform());
    }
    static CameraControl& camera() { return *CameraControl::Instance(); }
    // Runs whole frames of 0.05 seconds, so Pass(0.05) is exactly one.
    void Pass(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.05)
            FigureWorld::Frame(0.05);
    }
    // The default of 1.5 is the look point's height in the normal view; the state "High" looks at
    // 4 instead.
    float DistanceToLookPoint(float height = 1.5f) {
        return engine::Distance(camera().GetTransform().Position(),
                                hero->GetTransform().Position() + Vector3(0, height, 0));
    }

    Ref<engine::Object> hero = engine::Object::Create("Hero");
};

TEST_F(GameCameraTest, ItStaysBehindWhomItFollows) {
    Pass(1);
    EXPECT_NEAR(DistanceToLookPoint(), 10, 0.01);
    hero->GetTransform().SetPosition({50, 3, -20});
    // A single frame is enough: the camera goes along with a jump of the hero without easing. At a
    // pitch of 30 degrees it stands 10 * cos(30) = 8.66 behind him, so at z = -28.66.
    Pass(0.05);
    EXPECT_NEAR(DistanceToLookPoint(), 10, 0.01);
    EXPECT_NEAR(camera().GetTransform().Position().z, -20 - 10 * std::cos(engine::Pi / 6), 0.01);

    camera().ChangeCameraState("High", true);
    Pass(4);
    EXPECT_NEAR(DistanceToLookPoint(4), 10, 0.1) << "a state that is only higher blends too";
    // The name still reads "Normal" after the view has changed, so it can't be used to tell
    // whether "High" is in effect. An unknown state, below, changes nothing.
    EXPECT_EQ(camera().GetCurCameraStateName(), "Normal");
    camera().ChangeCameraState("nothing", false);
    EXPECT_EQ(camera().GetCurCameraStateName(), "Normal");
}

TEST_F(GameCameraTest, APlaceOfTheSceneHasItsOwnView) {
    const Ref<engine::Object> scene = Make(R"({"children":[
        {"name":"stairs","components":[{"type":"Ombrin.SceneTrigger","fields":{"type":"camera","state":"High"}}]},
        {"name":"hall","components":[{"type":"Ombrin.SceneTrigger","fields":{"type":"camera","state":"Normal_L"}}]},
        {"name":"player","components":[{"type":"engine.SphereCollider"}]}]})");
    const std::vector<Ref<SceneTrigger>> places = scene->GetComponentsInChildren<SceneTrigger>();
    const Ref<engine::Collider> player = scene->GetComponentInChildren<engine::Collider>();
    player->GetObject().SetLayer(29);
    // The hall is entered first and the stairs second, and the later one decides the view.
    places[1]->TriggerEntered(*player);
    places[0]->TriggerEntered(*player);
    Pass(4);
    EXPECT_NEAR(DistanceToLookPoint(4), 10, 0.1);
    // The hall was never left, yet the view goes back to distance 10, and not to the 14 that
    // Normal_L has in the test of the lock.
    places[0]->TriggerLeft(*player);
    Pass(4);
    EXPECT_NEAR(DistanceToLookPoint(), 10, 0.1) << "as before the first of them";
}

TEST_F(GameCameraTest, SwipesAndPinchesMoveItUnlessTheViewIsLocked) {
    const struct {
        engine::Vector2 swipe;
        float yaw, pitch;
    } swipes[] = {{{3, 3}, 0, 21}, {{4, -3}, 12, 21}, {{0, -100}, 12, 80}};
    for (const auto& swipe : swipes) {
        camera().SetCameraDir(swipe.swipe);
        EXPECT_FLOAT_EQ(camera().yaw(), swipe.yaw);
        EXPECT_FLOAT_EQ(camera().pitch(), swipe.pitch);
    }
    camera().viewDis = 5;
    // One call moves the distance by 0.25 towards the goal, not all the way to 10.
    camera().SetFixedViewDistance(10);
    EXPECT_FLOAT_EQ(camera().viewDis, 5.25f);
    camera().SetJoystickDrag(true);
    // While the joystick is dragged, a new distance is ignored, so the value stays where it was.
    camera().SetViewDistance(20);
    EXPECT_FLOAT_EQ(camera().viewDis, 5.25f);

    camera().SetLockSetting(true);
    EXPECT_EQ(camera().GetCurCameraStateName(), "Normal_L");
    Pass(4);
    // Unlocked, this swipe would turn the view by 15 degrees.
    camera().SetCameraDir({5, 0});
    EXPECT_NEAR(camera().yaw(), 0, 2.5);
    EXPECT_NEAR(DistanceToLookPoint(), 14, 0.3);
}

TEST_F(GameCameraTest, ItTurnsBehindAWalkerWhoTurnsFarEnough) {
    // The follow is asked for anew in each frame, as a walking hero would do it.
    const auto walk = [this](double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.05) {
            camera().StartCameraFollow(30, 5, 6);
            FigureWorld::Frame(0.05);
        }
    };
    // 20 degrees are less than the 30 from which the camera starts to turn. With 40 it does turn,
    // and stops once it is within 5 of the hero's direction, hence the tolerance of 5.1.
    hero->GetTransform().SetEulerAngles({0, 20, 0});
    walk(2);
    EXPECT_NEAR(camera().yaw(), 0, 0.1);
    hero->GetTransform().SetEulerAngles({0, 40, 0});
    walk(4);
    EXPECT_NEAR(camera().yaw(), 40, 5.1);
}

TEST_F(GameCameraTest, TheWorldIsHiddenAsLongAsAnybodyHidesIt) {
    const auto isShown = [&] { return camera().mainCamera()->layers.bits != 0; };
    camera().HideWorld(EWorldHider::Film, true);
    // Hiding twice for the same reason counts once, so a single release of Film is enough. The
    // world stays hidden after it because Panel still holds it.
    camera().HideWorld(EWorldHider::Film, true);
    camera().HideWorld(EWorldHider::Panel, true);
    camera().HideWorld(EWorldHider::Film, false);
    EXPECT_FALSE(isShown());
    camera().HideWorld(EWorldHider::Panel, false);
    EXPECT_TRUE(isShown());
    camera().HideWorld(EWorldHider::Cutscene, true);
    // Drops whatever hiders are left, without a release from each.
    camera().ShowWorld();
    EXPECT_EQ(camera().mainCamera()->layers, engine::LayerMask::All());
}

TEST_F(GameCameraTest, FlightsSkillsAndScenesChangeTheView) {
    // The angle for flying comes from this configuration, so it has to be there before the state
    // changes.
    Configure({}, {{"CfgClientSettingConfig", "client_setting", "common { camera_fly_angle: 50 }"}});
    constexpr bool Flies = true;
    camera().ChangeFlyState(Flies);
    Pass(3);
    EXPECT_NEAR(camera().pitch(), 50, 2.6f);
    camera().ChangeFlyState(!Flies);
    Pass(3);
    EXPECT_NEAR(camera().pitch(), 30, 2.6f);
    camera().SetLockViewDis(1);
    Pass(2);
    EXPECT_NEAR(DistanceToLookPoint(), 9.8f, 0.05f);
    // The pulse is laid over the current distance: after half its second it is at the top, 9.8 + 3
    // = 12.8, and then it comes back by itself.
    camera().StartCameraZoom(/*viewDisOffset=*/3, /*duration=*/1, /*count=*/1);
    Pass(0.5);
    EXPECT_NEAR(DistanceToLookPoint(), 12.8f, 0.4f);
    Pass(1);
    EXPECT_NEAR(DistanceToLookPoint(), 9.8f, 0.05f);

    const Ref<engine::Object> own = engine::Object::Create("DummyCamera");
    camera().SetDunmmyCameraActive(false);
    EXPECT_FALSE(own->IsActive());
    // The object is inactive at this point, and the call must still reach it.
    camera().SetDunmmyCameraActive(true);
    EXPECT_TRUE(own->IsActive());
}

TEST_F(GameCameraTest, FingersTurnItOnlyWhileItShowsTheWorld) {
    CustomManager::GetInstance().touches();
    // Raises a swipe from start to end, so none is left open for the next check, and gives the
    // change of yaw.
    const auto turnedBy = [&](const engine::Gesture& gesture) {
        const float before = camera().yaw();
        engine::Gestures::SwipeStarted().Raise(gesture);
        engine::Gestures::Swiped().Raise(gesture);
        engine::Gestures::SwipeEnded().Raise(gesture);
        return camera().yaw() - before;
    };
    const engine::Gesture aside{.swipe = {90, 0}};
    EXPECT_NE(turnedBy(aside), 0);
    const auto pinchedTo = [&](engine::Gestures::Heard& way) {
        way.Raise({.pinch = 40});
        return camera().viewDis;
    };
    // The distance goes from 10 to 8 when the fingers part and back when they close: 40 of pinch
    // make 2 of distance.
    EXPECT_FLOAT_EQ(pinchedTo(engine::Gestures::PinchedOut()), 8);
    EXPECT_FLOAT_EQ(pinchedTo(engine::Gestures::PinchedIn()), 10);
    camera().HideWorld(EWorldHider::Panel, true);
    EXPECT_EQ(turnedBy(aside), 0);
}

TEST_F(GameCameraTest, LightPlaysUnderWaterAlsoWithoutAPackageOfIt) {
    camera().LoadCaustics();
    // Switched on before the loading has run through, so the wish has to hold until the object is
    // there.
    camera().EnableCaustics(true);
    FigureWorld::Load();
    EXPECT_TRUE(engine::Object::Find("light(Clone)"));
    camera().EnableCaustics(false);
    EXPECT_FALSE(engine::Object::Find("light(Clone)"));
}

TEST_F(GameCameraTest, ADrawingBetweenTwoScenesTakesTwoSeconds) {
    int ended = 0;
    camera().ShowCameraFilterPackDrawingPaper3(0.6f, 1, engine::Delegate<void()>([&] { ++ended; }));
    Pass(1.8);
    EXPECT_EQ(ended, 0);
    Pass(0.5);
    // Counting the calls, rather than setting a flag, also shows that the end is reported just
    // once.
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(camera().isShowDrawingPaper3());
}

TEST_F(GameCameraTest, WhatStandsBetweenFadesAndIsWholeAgain) {
    engine::Layers::SetNames({{"Default", 0}, {"Building", 14}, {"SmallObject", 15}, {"Object", 16}, {"Block", 21}});
    const Ref<engine::Shader> shader(static_cast<engine::Shader&>(engine::Assets::Keep(
        std::make_unique<engine::Shader>("name Xj/Scene/GradualTransparent\nvertex:\nvoid main() {}\nfragment:\n"))));
    const Ref<engine::Material> paint(
        static_cast<engine::Material&>(engine::Assets::Keep(std::make_unique<engine::Material>())));
    // Puts a wall 5 in front of the camera, about halfway to the hero. Both of its material slots
    // get the same paint, so a slot forgotten in the exchange shows. Walls are placed by where the
    // camera is now, which is why it gets time to settle before the first one.
    const auto build = [&](int layer) {
        const Ref<engine::Object> wall = engine::Object::Create("Wall");
        wall->SetLayer(layer);
        wall->GetTransform().SetPosition(camera().GetTransform().Position() + 5.0f * camera().GetTransform().Forward());
        wall->AddComponent<engine::BoxCollider>();
        const Ref<engine::MeshRenderer> renderer = wall->AddComponent<engine::MeshRenderer>();
        renderer->SetMaterials({paint, paint});
        return renderer;
    };
    Pass(0.5);
    // Both stand in the same place; only the layer differs. The house is on Building and fades,
    // the ghost is on Default and keeps its paint.
    const auto house = build(14), ghost = build(0);
    Pass(0.2);
    EXPECT_NE(house->MainMaterial(), paint);
    EXPECT_EQ(house->Materials()[1]->Get<float>("_MinTransparent"), 0.4f);
    EXPECT_EQ(ghost->MainMaterial(), paint);
    // It is drawn over the names behind it, and not before them.
    EXPECT_GT(house->SortingOrder(), 10);
    house->GetTransform().SetPosition({0, 500, 0});
    Pass(0.2);
    EXPECT_THAT(house->Materials(), testing::ElementsAre(paint, paint));
    EXPECT_EQ(house->SortingOrder(), 0);

    // A house with a door that has a collider of its own: they come and go one after the other.
    const auto whole = build(14), door = build(14);
    door->GetTransform().SetParent(&whole->GetTransform());
    Pass(0.2);
    // The door's renderer is a child of the whole house. When the house gets its paint back, the
    // door must not, as its own collider is still in the way.
    whole->GetComponent<engine::BoxCollider>()->SetEnabled(false);
    Pass(0.2);
    EXPECT_EQ(whole->MainMaterial(), paint);
    EXPECT_NE(door->MainMaterial(), paint);
    door->GetComponent<engine::BoxCollider>()->SetEnabled(false);
    Pass(0.2);
    EXPECT_EQ(door->MainMaterial(), paint);

    const auto hut = build(14);
    Pass(0.2);
    EXPECT_NE(hut->MainMaterial(), paint);
    // Another camera shows the world for a while.
    camera().GetObject().SetActive(false);
    // The hut leaves the view while the camera is off, so no frame of the camera can notice it. It
    // must have its paint back as soon as the camera is on again, without another frame.
    hut->GetTransform().SetPosition({0, 500, 0});
    Pass(0.2);
    camera().GetObject().SetActive(true);
    EXPECT_EQ(hut->MainMaterial(), paint);

    const auto barn = build(14);
    Pass(0.2);
    EXPECT_NE(barn->MainMaterial(), paint);
    // The barn is still in the way and no frame passes, so it is the unloading itself that gives
    // the paint back.
    Common::ResourceManager::UnLoadAllRes(false);
    EXPECT_EQ(barn->MainMaterial(), paint);
}

}

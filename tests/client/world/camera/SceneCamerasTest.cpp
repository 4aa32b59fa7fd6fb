/*
 * Checks the cameras that come with a scene's content: PersonCamera, CameraSmoothFollow and the
 * corners of a camera's near plane. The scenes made by MakeScene have a hero at (3, 0, 4) with his
 * neck 1.5 higher, and the cameras' positions are measured from there. Both cameras ease towards
 * their goal, so Pass runs frames of 0.02 seconds before a result is read. The settings file is
 * written before any camera is made, and one test deletes it again to see the values used without
 * it.
 */
#include <gmock/gmock.h>

#include "client/world/camera/CameraSmoothFollow.h"
#include "client/world/camera/PersonCamera.h"
#include "engine/physics/Physics.h"
#include "tests/support/world/WorldFixture.h"

namespace Ombrin {

using engine::Object;
using engine::Ref;
using engine::Vector3;

// Cameras that a scene brings along.
class SceneCamerasTest : public WorldFixture {
protected:
    SceneCamerasTest() {
        engine::AddPhysicsTypes();
        // A holder without fields, so what the cameras read from it are the defaults of that type.
        engine::ReplaceFile(Settings, R"({"type":"Ombrin.DataHolder"})");
    }
    // With somebody to look at.
    static Ref<Object> MakeScene(const std::string& camera) {
        // The text is put into the list of children after the hero, so it may hold several objects
        // separated by commas, but no trailing comma.
        return Make(
            R"({"children":[{"name":"hero","position":[3,0,4],"children":[{"name":"neck","position":[0,1.5,0]}]},)" +
            camera + "]}");
    }
    // Members are initialised before the constructor's body runs, so the path is ready there
    // although it is declared further down.
    const std::string Settings = engine::Folders::BuiltIn() + "/dataHolder.data";

    static void Pass(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.02)
            FigureWorld::Frame(0.02);
    }
};

TEST_F(SceneCamerasTest, APersonIsFollowedFromBehind) {
    MakeScene(R"({"name":"rig","components":[{"type":"Ombrin.PersonCamera",
            "fields":{"target":"hero","view":1,"distance":6,"pitch":0}}],
        "children":[{"name":"eye","components":[{"type":"engine.Camera"}]}]})");
    PersonCamera& camera = *PersonCamera::instance();
    // An unknown state must not disturb the following: the distance of 6 from the fields still
    // holds afterwards.
    camera.ChangeState("nobody knows it", false);
    Pass(3);
    const Vector3 look = Vector3(3, 1.5f, 4);
    EXPECT_NEAR(engine::Distance(camera.GetTransform().Position(), look), 6, 0.05);
    EXPECT_LT(camera.GetTransform().Position().z, 4) << "behind him";

    // The swipes add up at 3 degrees a unit, and only the larger direction counts. {3, 1} turns by
    // 9; {2, -2} is a tie and goes to the pitch, giving 6; the last would give 303 and is held at
    // 80.
    const struct {
        engine::Vector2 swipe;
        float yaw, pitch;
    } cases[] = {{{3, 1}, 9, 0}, {{2, -2}, 9, 6}, {{0, -99}, 9, 80}};
    for (const auto& each : cases) {
        camera.SetRotation(each.swipe);
        Pass(3);
        // The look point lies on the line between them, so the offset tells the angles.
        const Vector3 back = engine::Normalized(camera.GetTransform().Position() - look);
        const Vector3 expected = OrbitDirection(CameraStateInfo(), engine::Euler({each.pitch, each.yaw, 0}));
        EXPECT_LT(engine::Distance(back, expected), 0.02f) << each.yaw << " " << each.pitch;
    }
    // Pinches far beyond any real one show the two limits, 3.7 at the near end and 15 at the far
    // end.
    for (const float pinch : {1000.0f, -1000.0f}) {
        camera.SetDistance(pinch);
        Pass(0.1);
        EXPECT_NEAR(engine::Distance(camera.GetTransform().Position(), look), pinch > 0 ? 3.7 : 15, 0.05);
    }
}

TEST_F(SceneCamerasTest, FingersTurnTheOneThatFollowsSmoothly) {
    engine::Screen::SetSize(1280, 720);
    const auto make = [](const std::string& isFixed) {
        const std::string fields = R"({"pivot":"hero/neck","isFixed":)" + isFixed + "}";
        return MakeScene(R"({"name":"eye","components":[{"type":"engine.Camera"},
            {"type":"Ombrin.CameraSmoothFollow","fields":)" +
                         fields + "}]}")
            ->GetComponentInChildren<CameraSmoothFollow>();
    };
    const Ref<CameraSmoothFollow> camera = make("false");
    // Waits until the easing is over and rounds away what is left of it. The remainder brings the
    // angles into half a turn either way, so 350 reads as -10.
    const auto angles = [&] {
        Pass(1.5);
        const Vector3 now = camera->GetTransform().EulerAngles();
        return std::pair(std::lround(std::remainder(now.x, 360)), std::lround(std::remainder(now.y, 360)));
    };
    EXPECT_EQ(angles(), std::pair(10L, 10L));
    camera->OnCustomDragEvent.Raise({25, 0});
    EXPECT_EQ(angles(), std::pair(10L, 10L)) << "the finger was put down elsewhere";
    // Two units turn it by 28 degrees, and the smaller direction is dropped. The tilt goes the
    // other way round and faster: -0.5 below raises it from 10 to 48.
    camera->OnCustomDragEvent.Raise({2, 1});
    EXPECT_EQ(angles(), std::pair(10L, 38L)) << "one way at a time";
    camera->OnCustomDragEvent.Raise({0, -0.5f});
    EXPECT_EQ(angles(), std::pair(48L, 38L));
    EXPECT_NEAR(engine::Distance(camera->GetTransform().Position(), {3, 1.5f, 4}), 10, 0.05);

    const Ref<CameraSmoothFollow> still = make("true");
    // The same drag turned the other camera by 28 degrees; a fixed one stays at 10.
    still->OnCustomDragEvent.Raise({2, 0});
    Pass(1);
    EXPECT_NEAR(still->GetTransform().EulerAngles().y, 10, 0.5);

    EXPECT_TRUE(CameraSmoothFollow::IsCanFallow({1, 1}));
    EXPECT_FALSE(CameraSmoothFollow::IsCanFallow({0, -1}));
}

TEST_F(SceneCamerasTest, TheSmoothOneHasValuesOfItsOwnWhereContentHasNone) {
    // Has to happen before the scene is made, as the fixture has already written the file.
    engine::DeleteFile(Settings);
    engine::Screen::SetSize(1280, 720);
    const Ref<CameraSmoothFollow> camera = MakeScene(R"({"name":"eye","components":[{"type":"engine.Camera"},
        {"type":"Ombrin.CameraSmoothFollow","fields":{"pivot":"hero/neck","isFixed":false}}]})")
                                               ->GetComponentInChildren<CameraSmoothFollow>();
    Pass(0.5);
    camera->OnCustomDragEvent.Raise({0, 1});
    Pass(1.5);
    // An angle such as 327.8 is the same direction as -32.2, and DeltaAngle gives the shorter way.
    EXPECT_NEAR(engine::DeltaAngle(0, camera->GetTransform().EulerAngles().x), -32.2, 0.1);
}

TEST_F(SceneCamerasTest, APersonIsLookedAtFromBeforeAWallAndBesideAnother) {
    const Ref<Object> scene = MakeScene(R"({"name":"DummyCamera","position":[0,9,0],"rotation":[90,0,0],
            "components":[{"type":"engine.Camera","fields":{"fieldOfView":33}}]},
        {"name":"wall","position":[3,1.5,0],"components":[{"type":"engine.BoxCollider","fields":{"size":[20,20,1]}}]},
        {"name":"foe","position":[20,1.5,4]},
        {"name":"rig","components":[{"type":"Ombrin.PersonCamera",
            "fields":{"target":"hero","view":1,"distance":9,"pitch":0,"avoidsObstacles":true}}],
        "children":[{"name":"eye","components":[{"type":"engine.Camera"}]}]})");
    PersonCamera& camera = *PersonCamera::instance();
    Pass(3);
    // Without the wall the camera would stand 9 behind the hero, at z = -5. The wall reaches from
    // -0.5 to 0.5, so the camera has to stay on the hero's side of it.
    EXPECT_GT(camera.GetTransform().Position().z, 0.5f) << "the wall is behind it";
    scene->GetTransform().Find("wall")->GetObject().DestroyNow();
    // No frame runs between this call and the check: it puts the camera in place without easing.
    camera.SetCameraInfo();
    EXPECT_LT(camera.GetTransform().Position().z, -3) << "at once";

    // The locked view comes back to the angles of its state.
    camera.SetRotation({30, 0});
    // One swipe comes before the lock and one after it, 90 degrees each by the rate above. Neither
    // may be left over once the view has settled on the angles of a default state.
    camera.SetCameraView(PersonCamera::LockView);
    camera.SetRotation({30, 0});
    Pass(8);
    const Vector3 back = engine::Normalized(camera.GetTransform().Position() - Vector3(3, 1.5f, 4));
    const CameraStateInfo usual;
    EXPECT_LT(engine::Distance(back, OrbitDirection(usual, engine::Euler({usual.m_MouseY, usual.m_MouseX, 0}))), 0.1f);

    // Takes over the place and the field of view of the dummy and switches it off, so that the two
    // don't both draw.
    camera.CopyDummySetting();
    EXPECT_EQ(camera.GetTransform().LocalPosition(), Vector3(0, 9, 0));
    EXPECT_EQ(camera.GetObject().GetComponentInChildren<engine::Camera>()->fieldOfView, 33);
    EXPECT_FALSE(scene->GetTransform().Find("DummyCamera")->GetObject().IsActive());
}

TEST_F(SceneCamerasTest, ACameraSeesAsFarAsItsNearPlaneReaches) {
    engine::Screen::SetSize(1280, 720);
    const Ref<Object> scene = Make(R"({"rotation":[0,90,0],"components":[{"type":"engine.Camera",
        "fields":{"fieldOfView":90,"nearPlane":2}}]})");
    // Turned by 90 degrees, the camera looks along x, so its near plane lies at 10 + 2 = 12. Half
    // the height is 2 * tan(45) = 2, half the width is that times 16 / 9, and the left side is
    // towards positive z.
    const ClipPlanePoints corners = ClipPlanePoints::At(*scene->GetComponent<engine::Camera>(), {10, 0, 0});
    EXPECT_LT(engine::Distance(corners.UpperLeft, {12, 2, 2 * 16 / 9.0f}), 0.001f);
    EXPECT_LT(engine::Distance(corners.LowerRight, {12, -2, -2 * 16 / 9.0f}), 0.001f);
}

TEST_F(SceneCamerasTest, TheSmoothOneComesNearerInsteadOfSinkingIntoTheGround) {
    engine::Screen::SetSize(1280, 720);
    MakeScene(R"({"name":"eye","tag":"MainCamera","components":[{"type":"engine.Camera"},
        {"type":"Ombrin.CameraSmoothFollow","fields":{"pivot":"hero/neck","isFixed":false}}]})");
    CameraSmoothFollow& camera = *CameraSmoothFollow::instance();
    const auto distance = [&] {
        Pass(2);
        return engine::Distance(camera.GetTransform().Position(), {3, 1.5f, 4});
    };
    EXPECT_NEAR(distance(), 10, 0.1f);
    const auto tilt = [&](float by) { camera.OnCustomDragEvent.Raise({0, by}); };
    // At the 76 degrees a unit seen above, this lowers the tilt from 10 to about -5, which puts
    // the camera some 0.6 above the ground.
    tilt(0.2f);
    distance();
    EXPECT_LT(camera.GetTransform().Position().y, 1.1f);
    // At full distance the tilt would now be near -13 and the camera about 0.7 below the ground,
    // so it has to give up distance instead.
    tilt(0.1f);
    EXPECT_LT(distance(), 9) << "it can't go lower";
    tilt(-0.4f);
    EXPECT_NEAR(distance(), 10, 0.6f) << "and goes back";

    // Two fingers are put down and a frame is run first, so that the pinch finds them both on the
    // screen.
    for (const int finger : {0, 1})
        engine::Input::Feed(engine::TouchChange{finger, engine::TouchPhase::Began, {600 + 50 * finger, 300}});
    FigureWorld::Frame(0.02);
    engine::Gestures::PinchedOut().Raise({.pinch = 150});
    EXPECT_LT(distance(), 9);
}

}

#include <gmock/gmock.h>

#include "client/world/camera/CameraSmoothFollow.h"
#include "client/world/camera/PersonCamera.h"
#include "tests/support/world/WorldFixture.h"

namespace Ombrin {

using engine::Object;
using engine::Ref;
using engine::Vector3;

// Cameras that a scene brings along.
class SceneCamerasTest : public WorldFixture {
protected:
    // With somebody to look at.
    static Ref<Object> MakeScene(const std::string& camera) {
        return Make(
            R"({"children":[{"name":"hero","position":[3,0,4],"children":[{"name":"neck","position":[0,1.5,0]}]},)" +
            camera + "]}");
    }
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
    camera.ChangeState("nobody knows it", false);
    Pass(3);
    const Vector3 look = Vector3(3, 1.5f, 4);
    EXPECT_NEAR(engine::Distance(camera.GetTransform().Position(), look), 6, 0.05);
    EXPECT_LT(camera.GetTransform().Position().z, 4) << "behind him";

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
    const auto angles = [&] {
        Pass(1.5);
        const Vector3 now = camera->GetTransform().EulerAngles();
        return std::pair(std::lround(std::remainder(now.x, 360)), std::lround(std::remainder(now.y, 360)));
    };
    EXPECT_EQ(angles(), std::pair(10L, 10L));
    camera->OnCustomDragEvent.Raise({25, 0});
    EXPECT_EQ(angles(), std::pair(10L, 10L)) << "the finger was put down elsewhere";
    camera->OnCustomDragEvent.Raise({2, 1});
    EXPECT_EQ(angles(), std::pair(10L, 38L)) << "one way at a time";
    camera->OnCustomDragEvent.Raise({0, -0.5f});
    EXPECT_EQ(angles(), std::pair(48L, 38L));
    EXPECT_NEAR(engine::Distance(camera->GetTransform().Position(), {3, 1.5f, 4}), 10, 0.05);

    const Ref<CameraSmoothFollow> still = make("true");
    still->OnCustomDragEvent.Raise({2, 0});
    Pass(1);
    EXPECT_NEAR(still->GetTransform().EulerAngles().y, 10, 0.5);

    EXPECT_TRUE(CameraSmoothFollow::IsCanFallow({1, 1}));
    EXPECT_FALSE(CameraSmoothFollow::IsCanFallow({0, -1}));
}

}

/*
 * Checks which way a camera turns, how long it takes between its places, and how it answers swipes
 * and pinches. The places come from AddCameraInfo and are addressed by an index from 0. Frames are
 * stepped by hand, so each position is read after a known span of time. The tests that create
 * objects add the world types first, and at the end destroy the camera before they end the
 * services.
 */
#include "client/world/camera/SimpleCamera.h"

#include "client/world/base/WorldTypes.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"

namespace Ombrin {

TEST(SimpleCameraTest, TurnsTheShorterWayAndStopsBeforeItsEnd) {
    const struct {
        const char* what;
        float from, to, least, before, goal;
    } cases[] = {
        {"over the back", -170, 170, 0, 0, -190},   {"too little to turn", 0, 5, 10, 0, 0},
        {"a part of the way", 0, 90, 0, 15, 75},    {"the other way", 0, -90, 0, 15, -75},
        {"angles of any size", 370, 400, 0, 0, 40}, {"it is there", 20, 20, 0, 15, 20},
    };
    // From -170 to 170 the goal is -190, which is the same direction as 170 but 20 degrees away
    // instead of 340. A turn of 5 is below the least of 10, so the yaw stays at 0. With 15 to stop
    // before the end, 90 becomes 75 and -90 becomes -75, while a yaw that is already there isn't
    // pushed back.
    for (const auto& row : cases) {
        SimpleCamera::View from{30, row.from, 8};
        EXPECT_NEAR(SimpleCamera::ShortWay(from, {30, row.to, 8}, row.least, row.before).yaw, row.goal, 0.001f)
            << row.what;
    }
}

TEST(SimpleCameraTest, TakesItsTimeForDistanceAndAngle) {
    AddWorldTypes();
    const auto pivot = engine::Object::Create("pivot");
    const auto camera = engine::Object::Create("camera")->AddComponent<SimpleCamera>();
    camera->AddCameraInfo({8, 0, 0});
    camera->AddCameraInfo({4, 0, 0});
    camera->StartSimpleCamera(0);
    engine::Frame::Step(0.1);
    EXPECT_EQ(camera->GetTransform().Position(), engine::Vector3(0)) << "nobody is there to look at";

    camera->SetTargetPivot(pivot->GetTransform());
    const auto distance = [&] { return engine::Length(camera->GetTransform().Position()); };
    camera->StartSimpleCamera(0);
    engine::Frame::Step(0.1);
    EXPECT_NEAR(distance(), 8, 0.01f);
    camera->StartSimpleCamera(1, {.isSmooth = true, .keepsSide = true});
    // The distance shrinks from 8 to 4. After 0.3 seconds it is still on its way, after 0.6 it has
    // arrived.
    engine::Frame::Step(0.3);
    EXPECT_GT(distance(), 4.1f);
    engine::Frame::Step(0.3);
    EXPECT_NEAR(distance(), 4, 0.01f) << "half a second for half of the way";
    // Only the places 0 and 1 exist so far, so index 2 changes nothing.
    camera->StartSimpleCamera(2);
    EXPECT_EQ(camera->GetCurIndex(), 1);

    camera->AddCameraInfo({0, 0, 0});
    camera->StartSimpleCamera(2);
    engine::Frame::Step(0.1);
    // Place 2 has the distance 0, which gives no share of the way to measure time by, so even a
    // smooth move is done within one frame.
    camera->StartSimpleCamera(1, {.isSmooth = true, .keepsSide = true});
    engine::Frame::Step(0.1);
    EXPECT_NEAR(distance(), 4, 0.01f) << "from no distance at once";
    camera->GetObject().DestroyNow();
    engine::EndServices();
}

TEST(SimpleCameraTest, ItsPictureHasNoFinishWhileItIsOff) {
    AddWorldTypes();
    const auto camera = engine::Object::Create("camera")->AddComponent<SimpleCamera>();
    const auto finish = camera->GetObject().AddComponent<engine::PostProcessing>();
    finish->profile = engine::MakeAsset<engine::PostProfile>();
    camera->SetEnabled(false);
    EXPECT_FALSE(finish->profile || finish->IsEnabled());
    camera->GetObject().DestroyNow();
    engine::EndServices();
}

TEST(SimpleCameraTest, FingersTurnItAndPinchItFromPlaceToPlace) {
    using engine::Gestures;
    AddWorldTypes();
    engine::Screen::SetSize(1280, 1000);
    const auto pivot = engine::Object::Create("pivot");
    const auto camera = engine::Object::Create("camera")->AddComponent<SimpleCamera>();
    camera->SetTargetPivot(pivot->GetTransform());
    for (const float distance : {8.0f, 4.0f, 2.0f})
        camera->AddCameraInfo({distance, 20, 0});
    camera->StartSimpleCamera(0);
    engine::Frame::Step(0.1);
    const auto turnedBy = [&](engine::Vector2 swipe) {
        const float before = camera->GetTransform().EulerAngles().y;
        Gestures::Swiped().Raise({.swipe = swipe});
        engine::Frame::Step(0.1);
        return engine::DeltaAngle(before, camera->GetTransform().EulerAngles().y);
    };
    // No SwipeStarted came before this swipe, so it must not turn the camera.
    EXPECT_NEAR(turnedBy({100, 0}), 0, 0.01f) << "it began on the interface";
    Gestures::SwipeStarted().Raise({});
    EXPECT_NEAR(turnedBy({100, 0}), 10, 0.01f);
    EXPECT_NEAR(turnedBy({0, 300}), 0, 0.01f);
    EXPECT_NEAR(camera->GetTransform().EulerAngles().x, 20, 0.01f);

    // Once for each time that the fingers are on the screen.
    const auto pinch = [&](Gestures::Heard& way, float by) {
        way.Raise({.pinch = by});
        return camera->GetCurIndex();
    };
    // Pinches add up while the fingers are down: 30 is too little, another 30 moves it one place.
    // The 90 after that does nothing, because one touch moves it by one place at most, until
    // SwipeEnded.
    EXPECT_EQ(pinch(Gestures::PinchedIn(), 30), 0);
    EXPECT_EQ(pinch(Gestures::PinchedIn(), 30), 1);
    EXPECT_EQ(pinch(Gestures::PinchedIn(), 90), 1);
    Gestures::SwipeEnded().Raise({});
    EXPECT_EQ(pinch(Gestures::PinchedOut(), 90), 0);
    Gestures::SwipeEnded().Raise({});
    EXPECT_EQ(pinch(Gestures::PinchedOut(), 90), 0) << "there is no place before";
    camera->GetObject().DestroyNow();
    engine::EndServices();
}

}

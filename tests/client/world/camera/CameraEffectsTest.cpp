/*
 * Checks components that work on a camera or follow it: weather, finishes, anchored signs, shifts
 * with the device and blur. Scenes are built from short JSON texts, one input is changed, and the
 * result is read from transforms, components or pixels. Where a component does its work once a
 * frame, FigureWorld::Frame has to run between the change and the check. The finishes are the
 * exception, as their switch takes effect at once and also holds for cameras made later.
 */
#include "client/world/camera/CameraEffects.h"

#include "engine/graphics/Graphics.h"
#include "engine/input/Input.h"
#include "engine/opengl/OpenGl.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "tests/support/world/WorldFixture.h"

namespace Ombrin {

using engine::Object;
using engine::Ref;
using engine::Vector3;

// What scenes and panels hang on cameras.
class CameraEffectsTest : public WorldFixture {};

TEST_F(CameraEffectsTest, TheWeatherMovesWithTheCameraAndGoesWithItsScene) {
    const Ref<Object> camera = Object::Create("camera");
    // There is no effect in the world yet, and the call must cope with that. It is made again once
    // the scene has brought one.
    SceneCameraEffect::EnableCameraEffect(camera->GetTransform());
    const Ref<Object> scene = Make(R"({"components":[{"type":"Ombrin.SceneCameraEffect","fields":{"effects":["rain"]}}],
        "children":[{"name":"rain","active":false,"position":[4,0,0]}]})");
    SceneCameraEffect::EnableCameraEffect(camera->GetTransform());
    const Ref<engine::Transform> rain = camera->GetTransform().Find("rain");
    ASSERT_TRUE(rain);
    EXPECT_TRUE(rain->GetObject().IsActive());
    // In the scene the rain was inactive and 4 aside; under the camera it is active and sits at
    // the origin.
    EXPECT_EQ(rain->LocalPosition(), Vector3(0));
    scene->DestroyNow();
    FigureWorld::Frame();
    // The rain hangs under the camera by now, so destroying the scene's tree would not reach it.
    // The component has to take it along, and the reference turns false when it is gone.
    EXPECT_FALSE(rain);
}

TEST_F(CameraEffectsTest, FinishesAreSwitchedTogether) {
    const auto make = [] {
        return Make(R"({"components":[{"type":"engine.PostProcessing"},{"type":"Ombrin.PostProcessToggle"}]})");
    };
    const auto isOn = [](const Ref<Object>& camera) {
        return camera->GetComponent<engine::PostProcessing>()->IsEnabled();
    };
    const Ref<Object> early = make();
    EXPECT_TRUE(isOn(early));
    PostProcessToggle::EnableAll(false);
    // Made after the switch was thrown, so it must take over the common state by itself instead of
    // waiting for the next EnableAll.
    const Ref<Object> late = make();
    EXPECT_FALSE(isOn(early) || isOn(late));
    PostProcessToggle::EnableAll(true);
    EXPECT_TRUE(isOn(early) && isOn(late));
    // A single toggle that is disabled takes its own camera's finish off, although all are
    // switched on.
    early->GetComponent<PostProcessToggle>()->SetEnabled(false);
    EXPECT_FALSE(isOn(early));
}

TEST_F(CameraEffectsTest, WhatIsAnchoredKeepsItsSizeInThePicture) {
    const Ref<Object> scene = Make(R"({"children":[{"name":"eye","components":[{"type":"engine.Camera"}]},
        {"name":"sign","components":[{"type":"Ombrin.AnchorToCamera","fields":{"camera":"eye"}}]}]})");
    const Ref<engine::Camera> camera = scene->GetComponentInChildren<engine::Camera>();
    const Ref<engine::Transform> sign = scene->GetTransform().Find("sign");
    // The size grows in proportion to the field of view: 1.5 at 60 degrees gives 1.5 * 20 / 60 =
    // 0.5 at 20. A change as small as 0.00005 is passed over, since following it would give about
    // 1.5000013, too far off for EXPECT_FLOAT_EQ. A field of view of 0 leaves the last size
    // standing instead of shrinking the sign to nothing.
    for (const auto& [fieldOfView, size] : {std::pair(60.0f, 1.5f), {60.00005f, 1.5f}, {0.0f, 1.5f}, {20.0f, 0.5f}}) {
        camera->fieldOfView = fieldOfView;
        FigureWorld::Frame();
        EXPECT_FLOAT_EQ(sign->LocalScale().x, size) << fieldOfView;
    }
}

TEST_F(CameraEffectsTest, ThingsShiftAndTurnALittleWithTheDevice) {
    const Ref<Object> scene = Make(R"({"children":[
        {"name":"picture","position":[1,2,3],"components":[{"type":"Ombrin.UIGyro",
            "fields":{"highest":[50,2,0],"lowest":[-15,2,0]}}]},
        {"name":"world","components":[{"type":"Ombrin.Gyro"}]}]})");
    FigureWorld::Frame();
    const auto hold = [&](engine::Quaternion attitude) {
        engine::Input::Feed(engine::AttitudeChange{attitude});
        FigureWorld::Frame();
        return scene->GetTransform().Find("picture")->LocalPosition();
    };
    // The picture starts at x = 1, so this attitude shifts it by 20, still within the limits of
    // -15 and 50.
    EXPECT_NEAR(hold({0.995f, -0.1f, 0, 0}).x, 21, 0.01f);
    // This one would carry it past the lower limit, and it stops at -15. Its z stays at 3 although
    // both limits have 0 there, so depth is not limited.
    EXPECT_EQ(hold({0.98f, 0.2f, 0.1f, 0}), Vector3(-15, 2, 3)) << "inside its box";
    const engine::Quaternion quarter = engine::Euler(0, 90, 0);
    hold(quarter);
    // The world turns by a fiftieth of the device's angle: 90 degrees give 1.8.
    EXPECT_NEAR(scene->GetTransform().Find("world")->LocalEulerAngles().y, 90 * 0.02f, 0.01f);
}

TEST_F(CameraEffectsTest, AuthorsTypeHowFarAnElementShifts) {
    const Ref<Object> scene = Make(R"({"components":[{"type":"Ombrin.UIGyroSetting","fields":{"gyros":["picture"]}}],
        "children":[{"name":"picture","components":[{"type":"Ombrin.UIGyro","fields":{"scaleX":0.5,"highest":[5,6,7]}}]}]})");
    const Ref<UIGyro> gyro = scene->GetComponentInChildren<UIGyro>();
    const auto fields = [] { return Object::FindComponents<engine::InputField>(); };
    FigureWorld::Frame();
    FigureWorld::Frame();
    ASSERT_EQ(fields().size(), 4u);
    EXPECT_EQ(fields()[0]->GetText(), "0.5");
    EXPECT_EQ(fields()[2]->GetText(), "5,6,7");
    // Fills as many fields as there are texts and leaves the rest alone. The fields are looked up
    // anew each time, and the values are taken over by the button, not by typing.
    const auto type = [&](const std::vector<std::string>& texts) {
        for (std::size_t i = 0; i < texts.size(); ++i)
            fields()[i]->SetText(texts[i]);
        FigureWorld::Frame();
        Object::FindComponents<engine::Button>().front()->clicked.Raise();
        FigureWorld::Frame();
    };
    type({"2", "3", "8,9"});
    EXPECT_EQ(gyro->mScaleX, 2);
    EXPECT_EQ(gyro->mScaleY, 3);
    // The text had only two numbers; the missing third counts as 0.
    EXPECT_EQ(gyro->mMax, Vector3(8, 9, 0));
    // The fields are read in order, and reading ends at the first that is no number. So 4 is
    // taken, while the good "1,1,1" behind "much" changes nothing.
    type({"4", "much", "1,1,1"});
    EXPECT_EQ(gyro->mScaleX, 4);
    EXPECT_EQ(gyro->mMax, Vector3(8, 9, 0)) << "nothing after what is no number counts";
}

TEST_F(CameraEffectsTest, APictureIsSoftenedBehindAPanel) {
    // A renderer has to be in use before the textures below are made.
    engine::Graphics::Use(engine::MakeOffscreenOpenGl());
    // Black on the left, white from column 32 on. After blurring, the columns near the outer edges
    // keep their colour, and column 28, four from the border, gets a grey between the two.
    engine::Picture halves(64, 64, {0, 0, 0, 255});
    for (int y = 0; y < 64; ++y)
        std::fill_n(&halves.At(32, y), 32, engine::Colour8{255, 255, 255, 255});
    engine::RenderTexture seen({64, 64}), shown({64, 64});
    engine::Graphics::Copy(engine::Texture2D(halves), seen);
    Object::Create("camera")->AddComponent<SimpleBlurEffect>()->Apply(seen, shown);
    const engine::Picture soft = shown.ReadPixels().value();
    EXPECT_LT(soft.At(2, 32).r, 30);
    EXPECT_NEAR(soft.At(28, 32).r, 100, 60);
    EXPECT_GT(soft.At(61, 32).r, 225);

    // A picture of 64 pixels is down to one after six halvings, and two thousand million rounds
    // would not end in reasonable time. Both values must be cut to something workable. Column 2,
    // dark above, then comes near the mean of 0 and 255.
    const Ref<Object> careless = Make(R"({"components":[{"type":"engine.Camera"},
        {"type":"Ombrin.SimpleBlurEffect","fields":{"halvings":40,"rounds":2000000000}}]})");
    careless->GetComponent<SimpleBlurEffect>()->Apply(seen, shown);
    EXPECT_NEAR(shown.ReadPixels().value().At(2, 32).r, 128, 60) << "as soft as can be, and soon";
}

}

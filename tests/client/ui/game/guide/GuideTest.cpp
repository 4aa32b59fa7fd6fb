/*
 * Tests the guide that points the player to one control at a time. A step names a control by panel
 * and path, and the guide waits for it if needed, opens a hole in the masks over it and may put a
 * copy of it on top. The step ends by a click on the control, by a cancel or by the next step, and
 * the scripts hear of it through recorded calls. Geometry helpers and the closing spotlight are
 * tested apart from these steps.
 */
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "client/ui/framework/widgets/RivexCamera.h"
#include "client/ui/game/guide/GuideManager.h"
#include "client/ui/game/guide/GuideTypes.h"
#include "engine/files/Folders.h"
#include "tests/support/entities/EntityWorld.h"
#include "tests/support/interface/InterfaceFixture.h"

#include <gmock/gmock.h>

using namespace Ombrin;
using namespace engine;
using testing::ElementsAre;

namespace {

// An interface of 800 by 600 with the guide's panel, and a button that the guide can show.
class GuideTest : public InterfaceTest {
protected:
    // The layer in which AddButton puts its panels and in which the guide is told to look for
    // them.
    static constexpr int Windows = 1;

    GuideTest() {
        AddGuideTypes();
        const Ref<Camera> camera = Object::Create("uiCamera")->AddComponent<Camera>();
        camera->isOrthographic = true;
        RivexCamera::uiCamera = camera;
        canvas->SetMode(CanvasMode::Camera);
        canvas->SetCamera(camera);
        // The layers' canvases have to exist before Root is used, since Root follows the pointer
        // it gets without a check.
        PanelCoreManager::GetInstance().OnInit();
        Transform& special = Root(LayerRoots::LAYER_SPECIAL);
        RectTransform& root = AddRect("root", {0, 0, 800, 600}, &AddRect("GuidePanel", {0, 0, 800, 600}, &special));
        mask = Add<HighLightMask>("Mask", {0, 0, 800, 600}, &root);
        softMask = Add<HighLightMask>("Mask1", {0, 0, 800, 600}, &root);
        Step();
    }

    static Transform& Root(int layer) { return *PanelCoreManager::GetInstance().GetUICanvas(layer); }
    // Counts its clicks.
    Ref<Image> AddButton(const std::string& panel, Rect place) {
        // The button is called Go under the panel's name, which gives the path "BagPanel/Go" used
        // by the steps.
        RectTransform& root = AddRect(panel, {0, 0, 800, 600}, &Root(Windows));
        const Ref<Image> button = Add<Image>("Go", place, &root);
        EventTriggerListener::Get(button->GetObject()).onClick.Add(Event<>::Handler([this] { ++clicks; }));
        Step();
        return button;
    }
    static GuideManager& TheGuide() { return GuideManager::GetInstance(); }
    static bool HasCopy() { return Object::Find("guide_clone") != nullptr; }

    LuaCallRecorder lua;
    Ref<HighLightMask> mask, softMask;
    int clicks = 0;
};

}

TEST(GuideMaskTest, TheMaskLeavesAHole) {
    VertexList mesh;
    FillAround(mesh, {-50, -40, 100, 80}, {-10, -5, 20, 10}, {});
    ASSERT_EQ(mesh.VertexCount(), 16);
    const auto at = [&mesh](int corner) { return Vector2(mesh.Positions()[static_cast<std::size_t>(corner)]); };
    // Four quads surround the hole from -10 to 10 and -5 to 5. The left and right ones run the
    // full height, and the upper and lower ones just fill the width between them. The entries are
    // opposite corners of each quad.
    const std::pair<int, Vector2> corners[] = {{0, {-50, -40}}, {2, {-10, 40}}, {4, {-10, 5}},    {6, {10, 40}},
                                               {8, {10, -40}},  {10, {50, 40}}, {12, {-10, -40}}, {14, {10, -5}}};
    for (const auto& [corner, place] : corners)
        EXPECT_EQ(at(corner), place) << corner;
}

TEST(GuideMaskTest, TheMiddleIsFoundFromNinePivots) {
    // The way from the pivot to the middle is (0.5 - pivot) * size: for pivot 0 it is 50 and 20,
    // which gives (60, 40).
    EXPECT_EQ(CountTargetCenter({10, 20}, {0, 0}, {100, 40}), Vector2(60, 40));
    EXPECT_EQ(CountTargetCenter({10, 20}, {1, 0.5f}, {100, 40}), Vector2(-40, 20));
    // A pivot of 0.25 is none of the nine, so the position comes back as it was and not as 10 + 25
    // = 35.
    EXPECT_EQ(CountTargetCenter({10, 20}, {0.25f, 0.5f}, {100, 40}), Vector2(10, 20));
}

TEST_F(GuideTest, AForcedStepLetsThePlayerUseNothingElse) {
    AddButton("BagPanel", {100, 100, 80, 40});
    ClickAt({140, 120});
    EXPECT_EQ(clicks, 1) << "without a step the mask is not there";
    TheGuide().ShowTarget("BagPanel/Go", Windows, true, true, GuideManager::Click);
    Step();
    // Positions count from the middle of the screen: the button's middle is (140, 120), and 140 -
    // 400 = -260, 120 - 300 = -180.
    EXPECT_THAT(*TheGuide().GetGuideTargetPosition(),
                ElementsAre(testing::FloatNear(-260, 0.1f), testing::FloatNear(-180, 0.1f), 0));
    EXPECT_THAT(*TheGuide().GetGuideTargetSize(), ElementsAre(80, 40));
    // A click beside the control neither ends the step nor reaches the scripts. The one on the
    // control goes through to the button and ends it.
    ClickAt({400, 400});
    EXPECT_FALSE(lua.Heard("CallMethodFromCS.OnClickGuide()"));
    ClickAt({140, 120});
    EXPECT_EQ(clicks, 2);
    EXPECT_TRUE(lua.Heard("CallMethodFromCS.OnClickGuide()"));
    EXPECT_FALSE(HasCopy());
    EXPECT_FALSE(TheGuide().GetGuideTargetSize());
}

TEST_F(GuideTest, OthersMayEndOrHideAStep) {
    const auto tell = [this] {
        TheGuide().CancelTargetObjByOther();
        TheGuide().HideTargetObjByOther();
        return lua.TakeCalls();
    };
    AddButton("ShopPanel", {100, 100, 50, 50});
    // Without a step both calls stay silent.
    EXPECT_THAT(tell(), ElementsAre());
    TheGuide().ShowTarget("ShopPanel/Go", Windows, true, true, GuideManager::Click);
    // Whatever ShowTarget itself told the scripts is dropped here, so that the next list holds
    // just the two answers.
    lua.TakeCalls();
    EXPECT_THAT(tell(), ElementsAre("CallMethodFromCS.OnClickGuide()", "CallMethodFromCS.OnHideGuide()"));
}

TEST_F(GuideTest, AStepWaitsForItsControlUntilAnotherOneComes) {
    TheGuide().ShowTarget("LatePanel/Go", Windows, true, true, GuideManager::Click);
    // A panel made from a prefab has "(Clone)" after its name and is still found by the plain one.
    AddButton("BagPanel(Clone)", {100, 100, 80, 40});
    // The fourth argument asks for the copy, so with false there is none.
    TheGuide().ShowTarget("BagPanel/Go", Windows, true, false, GuideManager::Click);
    AddButton("LatePanel", {300, 300, 50, 50});
    for (int i = 0; i < 20; ++i)
        Step();
    // The size is still that of the newer step. Had the first one gone on waiting, LatePanel would
    // have made it 50 by 50.
    EXPECT_THAT(*TheGuide().GetGuideTargetSize(), ElementsAre(80, 40));
    EXPECT_FALSE(HasCopy());

    // This time no other step comes in between, so the control is taken up when it appears, some
    // frames after the request.
    TheGuide().ShowTarget("LaterPanel/Go", Windows, true, true, GuideManager::Click);
    Step();
    AddButton("LaterPanel", {500, 300, 60, 50});
    for (int i = 0; i < 20; ++i)
        Step();
    EXPECT_THAT(*TheGuide().GetGuideTargetSize(), ElementsAre(60, 50));
    EXPECT_TRUE(HasCopy());
}

TEST_F(GuideTest, TheCopyOfAControlGoesWithItsStepOrWithTheControl) {
    const Ref<Image> button = AddButton("BagPanel", {100, 100, 80, 40});
    TheGuide().ShowTarget("BagPanel/Go", Windows, true, true, GuideManager::Click);
    EXPECT_TRUE(HasCopy());
    TheGuide().CancelTargetObj();
    EXPECT_FALSE(HasCopy());
    TheGuide().ShowTarget("BagPanel/Go", Windows, true, true, GuideManager::Click);
    // The button itself stays active and only its panel is switched off, which the guide has to
    // notice in the next frame.
    button->GetTransform().Parent()->GetObject().SetActive(false);
    Step();
    EXPECT_FALSE(HasCopy());
    EXPECT_FALSE(mask->TakesHit({400, 300}, nullptr)) << "a mask without its control stops nobody";
}

TEST_F(GuideTest, ScriptsAskWhereAControlIs) {
    AddButton("BagPanel", {100, 100, 80, 40});
    AddButton("FarPanel", {900, 100, 80, 40});
    EXPECT_TRUE(GuideManager::CheckGuidePath("BagPanel/Go", Windows));
    EXPECT_FALSE(GuideManager::CheckGuidePath("BagPanel/Stop", Windows));
    EXPECT_EQ(GuideManager::CountGuideTargetIsInView("BagPanel/Go", Windows), 1);
    // The answer is 1 for a control in view, 2 for one that exists but is outside, as here at 900
    // on a screen 800 wide, and 0 for none.
    EXPECT_EQ(GuideManager::CountGuideTargetIsInView("FarPanel/Go", Windows), 2);
    EXPECT_EQ(GuideManager::CountGuideTargetIsInView("NoPanel/Go", Windows), 0);
}

TEST_F(GuideTest, TheSpotlightClosesInAndTellsOnceEachTime) {
    const Ref<Image> button = AddButton("BagPanel", {100, 100, 80, 40});
    const Ref<Image> light = Add<Image>("light", {0, 0, 800, 600});
    // The light gets its own copy of the default material, so that changes to it do not reach
    // other graphics.
    light->SetMaterial(MakeAsset<Material>(*Graphic::DefaultMaterial()));
    const Ref<Guide> guide = light->AddComponent<Guide>();
    guide->target = button;
    const auto countEnds = [this] {
        // TakeCalls empties the recorder, so each count covers just the calls since the last one.
        const std::vector<std::string> calls = lua.TakeCalls();
        return std::count_if(calls.begin(), calls.end(),
                             [](const std::string& call) { return call.find("2013") != std::string::npos; });
    };
    guide->PlayCyc();
    while (countEnds() == 0)
        Step();
    // The next control is to be shown before the light has gone out.
    EXPECT_TRUE(light->GetObject().IsActive());
    // Playing again now must not be cut short by the first run's going out. The second run tells
    // its end once and then switches the light off.
    guide->PlayCyc();
    for (int i = 0; i < 200; ++i)
        Step();
    EXPECT_EQ(countEnds(), 1);
    EXPECT_FALSE(light->GetObject().IsActive());
}

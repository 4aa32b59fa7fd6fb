#include "PanelScripts.h"

#include "client/ui/framework/widgets/RivexCamera.h"
#include "client/ui/framework/widgets/effects/UIFxController.h"
#include "client/ui/framework/widgets/media/UIVideoWidget.h"
#include "client/ui/game/heads/HeadRoot.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasParts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace Ombrin;

namespace {

const std::string Widgets = R"("children": [
    {"name": "Sell", "components": [{"type": "engine.Image", "fields": {"sprite": ":mark"}}, {"type": "engine.Button"}],
        "children": [{"name": "Text", "components": [{"type": "engine.Text", "fields": {"text": "Sell"}}]}]},
    {"name": "Photo", "components": [{"type": "engine.RawImage"}]},
    {"name": "Music", "components": [{"type": "engine.Toggle"}]},
    {"name": "Volume", "components": [{"type": "engine.Slider"}]},
    {"name": "Box", "components": [
        {"type": "engine.RectTransform", "fields": {"anchoredPosition": [10, 20], "size": [30, 40]}},
        {"type": "engine.CanvasGroup"}]},
    {"name": "Moving", "components": [
        {"type": "engine.TweenAnimation", "fields": {"kind": "move", "playsOnCreation": false}},
        {"type": "engine.TweenAnimation", "fields": {"kind": "localMove", "id": "in", "playsOnCreation": false}},
        {"type": "engine.TweenPath", "fields": {"waypoints": [[0, 9, 0]], "playsOnCreation": false}}]},
    {"name": "Column", "components": [{"type": "engine.VerticalLayout"}], "children": [
        {"name": "First", "components": [{"type": "engine.RectTransform", "fields": {"size": [10, 50]}}]},
        {"name": "Second", "components": [{"type": "engine.RectTransform", "fields": {"size": [10, 50]}}]}]},
    {"name": "View", "components": [{"type": "engine.ScrollView", "fields": {"content": "View/Content"}}], "children": [
        {"name": "Content", "components": [{"type": "engine.RectTransform", "fields": {"size": [500, 500]}}]}]},
    {"name": "Spark", "components": [{"type": "Ombrin.UIFxController"}]},
    {"name": "Film", "components": [{"type": "engine.RectTransform"}, {"type": "Ombrin.UIVideoWidget"}]},
    {"name": "Icon", "components": [{"type": "engine.RawImage"}, {"type": "Ombrin.UIRenderTextureAtlasIcon"}]},
    {"name": "Row", "active": false, "children": [
        {"name": "Box", "components": [{"type": "engine.RectTransform"}]},
        {"name": "Photo", "components": [{"type": "engine.RawImage"}]}]},
    {"name": "List"}
])";

class EveryFunctionTest : public PanelScripts {
protected:
    EveryFunctionTest() : PanelScripts(Widgets) {}
};

}

// Numbers are the ids of a panel, a part and a widget that nobody has; what else a function wants may be missing too.
TEST_F(EveryFunctionTest, NothingHappensWithoutItsWidget) {
    const std::unique_ptr<lua_State, decltype(&lua_close)> stack(luaL_newstate(), &lua_close);
    const auto argumentsOf = [&stack](const LuaCallable& call) -> std::string {
        int choices = 1;
        for (int i = 0; i < call.arguments; ++i)
            choices *= 3;
        for (int choice = 0; choice < choices; ++choice) {
            lua_settop(stack.get(), 0);
            std::string text;
            for (int i = 0, rest = choice; i < call.arguments; ++i, rest /= 3) {
                rest % 3 == 0   ? lua_pushnumber(stack.get(), 99)
                : rest % 3 == 1 ? lua_pushnil(stack.get())
                                : lua_pushboolean(stack.get(), true);
                text += std::string(i ? ", " : "") + (rest % 3 == 0 ? "99" : rest % 3 == 1 ? "nil" : "true");
            }
            if (call.fits(stack.get()))
                return text;
        }
        return "nothing fits";
    };
    for (const auto functions : AllPanelFunctions) {
        if (functions == &WholePanelFunctions)
            continue;
        for (const LuaRow& row : functions()) {
            if (row.call.firstObject)
                continue;
            std::string arguments = argumentsOf(row.call);
            for (const char* const panel : {"99", "P"}) {
                if (arguments.starts_with("99"))
                    arguments.replace(0, 2, panel);
                const std::string call = "PM." + row.name + "(" + arguments + ")";
                // There is nowhere left to go without a list.
                if (row.name.ends_with("MoveEnd"))
                    EXPECT_EQ(Show(call), "true") << call;
                else
                    EXPECT_THAT(Show(call), testing::AnyOf("", "nil", "-1", "0", "false", "{}")) << call;
            }
        }
    }
}

TEST_F(EveryFunctionTest, PlacesAndSizes) {
    Run("box, partBox = find(15, 'Box'), PM.GetPanelComponent(P, row, 15, 'Box') "
        "function set(name, ...) PM[name](P, box, ...) return PM.GetArchoredPosition(P, box) end");
    Expect({
        {"PM.GetArchoredPosition(P, box), PM.GetDeltaSize(P, box)", "{10 20 0} {30 40}"},
        {"set('SetLocalPosition', 1, 2, 3), set('SetLocalPosX', 5), set('SetLocalPosY', 6)", "{1 2 3} {5 2 3} {5 6 3}"},
        {"set('SetAnchor', 0, 0, 0, 0), PM.GetLocalPosition(P, box)", "{5 6 3} {-635 -354 3}"},
        {"set('SetPosition', 640, 360, 0), PM.GetPosition(P, box)", "{640 360 0} {640 360 0}"},
        {"PM.SetDeltaSize(P, box, 10.5, 20.5), PM.GetDeltaSize(P, box)", "nil {10.5 20.5}"},
        {"PM.SetDeltaSize(P, row, partBox, 10.5, 20.5), PM.GetDeltaSize(P, row, partBox)", "nil {10 20}"},
        {"PM.SetWidth(P, box, 7), PM.SetHeight(P, box, 8), PM.GetDeltaSize(P, box)", "nil nil {7 8}"},
        {"PM.SetLocalScale(P, box, 2, 2, 1), PM.GetLocalScale(P, box)", "nil {2 2 1}"},
        {"PM.InverseWorldTransformPoint(P, box, 650, 360)", "{5 0}"},
        {"PM.SetLocalRotation(P, box, 0, 0, 90), PM.InverseWorldTransformPoint(P, box, 640, 370)", "nil {5 0}"},
        {"PM.GetComponentParent(P, box) ~= nil, PM.GetPosByObjPath('BagPanel/Box'), PM.GetPosByObjPath('BagPanel/x')",
         "true {640 360 0} nil"},

        // Points of the screen need the interface's camera.
        {"PM.GetScreenPosition(P, box), PM.InverseScreenTransformPoint(P, box, 0, 0)", "nil nil"},
    });
    const Ref<Camera> camera = Object::Create("uiCamera")->AddComponent<Camera>();
    camera->isOrthographic = true;
    camera->orthographicSize = 360;
    RivexCamera::uiCamera = camera;
    Expect({
        {"PM.GetScreenPosition(P, box)", "{1280 720 0}"},
        {"PM.SetScreenPosition(P, box, 650, 360, 4), PM.GetPosition(P, box)", "nil {10 0 4}"},
        {"PM.InverseScreenTransformPoint(P, box, 650, 380)", "{10 0}"},
    });
}

TEST_F(EveryFunctionTest, ListsAndIconsInTheirPlaces) {
    const auto layout = Find("Column")->GetComponent<VerticalLayout>();
    RectTransform& second = *Find("Column/Second")->GetComponent<RectTransform>();
    world.Step();
    const float place = second.LocalPosition().y;
    second.SetLocalPosition(Vector3(0));
    // Switched on once more, it puts its children back.
    Run("column = find(13, 'Column') PM.SetVerticalLayout(P, column, 1)");
    world.Step();
    EXPECT_EQ(second.LocalPosition().y, place);
    Run("PM.SetVerticalLayout(P, column, 2)");
    EXPECT_FALSE(layout->IsEnabled());

    Run("view = find(13, 'View') PM.SetScrollRectHorizontalNormalizedPosition(P, view, 1) "
        "PM.SetScrollRectVerticalNormalizedPosition(P, view, 0.25)");
    EXPECT_EQ(Find("View")->GetComponent<ScrollView>()->Position(), Vector2(1, 0.25f));

    Run("PM.SetPivotAndAlignmentIcon2(P, find(15, 'Icon'), find(17, 'Icon'), 'sword', 0, 1, 64, 32, 5, -6)");
    const auto icon = Find("Icon")->GetComponent<RawImage>();
    const RectTransform& rect = icon->GetRectTransform();
    EXPECT_FALSE(icon->TakesHits());
    EXPECT_EQ(rect.Size(), Vector2(64, 32));
    EXPECT_EQ(rect.AnchorMin(), Vector2(0, 1));
    EXPECT_EQ(rect.AnchoredPosition(), Vector2(5, -6));
}

TEST_F(EveryFunctionTest, BarsForHeadsAreCopiesOfATemplate) {
    Run("one = PM.AddHeadInfo(P, find(13, 'Row'), 5) two = PM.AddClientHeadInfo(P, find(13, 'Row'), 5)");
    const auto names = [] {
        std::string found;
        for (const auto& child : HeadRoot::Get().Children())
            found += child->GetObject().Name() + " ";
        return found;
    };
    EXPECT_EQ(names(), "head_5 head_client_5 ");
    Expect({{"one ~= two, PM.GetPanelComponent(P, two, 15, 'Box')", "true 0"}});
    Run("PM.FreshHeadInfo(P, two, 6)");
    EXPECT_EQ(names(), "head_5 head_6 ");
    Run("PM.RemoveAllHeadInfo()");
    EXPECT_EQ(names(), "");
}

TEST_F(EveryFunctionTest, TheTreeIsChanged) {
    const auto childNames = [this] {
        std::string names;
        for (const auto& child : Find("List")->GetTransform().Children())
            names += child->GetObject().Name() + " ";
        return names;
    };
    Run("second = PM.GetPanelCloneGameObjectSetName(P, find(13, 'Row'), find(13, 'List'), 'Second') "
        "PM.SetParent(P, find(13, 'Box'), find(13, 'List'))");
    EXPECT_EQ(childNames(), "Row(Clone) Second Box ");
    EXPECT_EQ(Find("List/Box")->GetTransform().LocalPosition(), Vector3(0));
    Run("PM.SetAsFirstSibling(P, find(15, 'List/Box')) PM.SetControlLuaSiblingIndex(P, second, 1)");
    EXPECT_EQ(childNames(), "Box Second Row(Clone) ");
    Run("PM.SetAsLastSibling(P, find(15, 'List/Box')) PM.SetControlLuaParent(P, second, find(15, 'Photo')) "
        "PM.SetParent(P, find(15, 'List/Box'), 'Photo')");
    EXPECT_EQ(childNames(), "Row(Clone) ");
    EXPECT_EQ(Find("Photo")->GetTransform().ChildCount(), 2);
}

TEST_F(EveryFunctionTest, Pictures) {
    Run("picture, photo = find(1, 'Sell'), find(4, 'Photo')");
    const Ref<Image> image = Find("Sell")->GetComponent<Image>();
    Expect({
        {"PM.SetImageType(P, picture, 'filled'), PM.SetImageFillAmount(P, picture, 0.5)", "nil"},
        {"PM.SetImageColor(P, picture, 255, 0, 0, 51), PM.SetImageGray(P, picture, true)", "nil"},
    });
    EXPECT_EQ(image->Type(), ImageType::Filled);
    EXPECT_EQ(image->FillAmount(), 0.5f);
    EXPECT_EQ(image->GetColour(), (Colour{1, 0, 0, 0.2f}));
    // There is nothing to see in gray.
    EXPECT_FALSE(image->GetMaterial());
    image->SetSprite(MakeAsset<Sprite>());
    Run("PM.SetImageType(P, picture, 'Filled') PM.SetImageGray(P, picture, true)");
    EXPECT_EQ(image->Type(), ImageType::Simple);
    EXPECT_EQ(image->GetMaterial()->Get<float>("_ImageGray"), 1);
    Run("PM.SetButtonGray(P, find(3, 'Sell'), true)");
    EXPECT_FALSE(image->TakesHits() || image->GetComponent<Button>()->IsInteractive());
    Run("PM.SetButtonGray(P, find(3, 'Sell'), false)");
    EXPECT_TRUE(image->TakesHits() && !image->GetMaterial());
    Run("PM.SetButtonInteractable(P, 0, false)");
    EXPECT_FALSE(image->GetComponent<Button>()->IsInteractive());

    const Ref<RawImage> photo = Find("Photo")->GetComponent<RawImage>();
    Run("PM.SetRawImageBase64Png(P, photo, 'not at all') PM.SetRawImageBase64Png(99, photo, '')");
    EXPECT_FALSE(photo->GetTexture());
    EXPECT_TRUE(log.Contains("is not Base64") && log.Contains("t_lua == null"));
    const std::string pixel =
        "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==";
    Run("PM.SetRawImageBase64Png(P, photo, '" + pixel + "')");
    ASSERT_TRUE(photo->GetTexture());
}

TEST_F(EveryFunctionTest, SwitchesAndSliders) {
    Run("heard = {} function note(...) heard[#heard + 1] = show(...) end "
        "music, volume = find(5, 'Music'), find(6, 'Volume') "
        "PM.OnToggleValueChange(P, music, note) PM.OnSwitchBtnValueChanged(P, volume, note)");
    Expect({
        {"PM.SetToggleisOn(P, music, true), PM.GetToggleValue(P, music), PM.SetSwitchBtnValue(P, volume, 0.5)",
         "nil 1"},
        {"table.concat(heard, ' ')", "true 0.5"},
    });
    const Ref<Slider> slider = Find("Volume")->GetComponent<Slider>();
    // Over the top, each half in half of the time, fast at first.
    Run("PM.SetSliderValueAnim(P, volume, 0.8, 0.3, 1)");
    world.Step(6, 0.05);
    EXPECT_GT(slider->Value(), 0.95f);
    world.Step(6, 0.05);
    EXPECT_LT(slider->Value(), 0.29f);
    world.Step(10, 0.05);
    EXPECT_FLOAT_EQ(slider->Value(), 0.3f);
}

TEST_F(EveryFunctionTest, Tweens) {
    Run("heard = {} function note(...) heard[#heard + 1] = show(...) end "
        "move, byId, way = PM.GetSarvelAnimation(P, 1, 'Moving'), PM.GetSarvelAnimationByID(P, 'in', 'Moving'), "
        "PM.GetSarvelPath(P, 'Moving') "
        "PM.SetOnStart(P, byId, note) PM.SetOnComplete(P, byId, note) PM.SetTweenPathOnComplete(P, way, note)");
    Expect({
        {"move, byId, way, PM.GetSarvelAnimation(P, 5, 'Moving'), PM.GetSarvelAnimation(P, 2, 'Moving')", "0 1 0 -1 1"},
        // Of another kind.
        {"PM.SetTweenMoveEndPosition(P, move, 5, 0, 0), PM.SetTweenTextEndTarget(P, move, 'x')", "nil"},
        {"PM.SetTweenMoveEndPosition(P, byId, 30, 0, 0), PM.SarvelAnimationPlay(P, byId)", "nil"},
    });
    const Transform& moving = Find("Moving")->GetTransform();
    world.Step(60);
    EXPECT_EQ(moving.LocalPosition(), Vector3(30, 0, 0));
    EXPECT_EQ(Show("#heard"), "2");
    Run("PM.SarvelAnimationRewind(P, byId)");
    EXPECT_EQ(moving.LocalPosition(), Vector3(0));
    Run("PM.SetTweenMoveEndPositionDORewind(P, byId, true, 0, 8, 0) PM.SarvelAnimationRestart(P, byId) "
        "PM.DOComplete(P, byId)");
    EXPECT_EQ(moving.LocalPosition(), Vector3(0, 8, 0));
    Run("PM.SarvelAnimationKill(P, byId) PM.SarvelPathPlay(P, way, 1)");
    world.Step(45);
    EXPECT_EQ(Show("#heard"), "3");
    world.Step(70);
    EXPECT_EQ(Show("#heard"), "4");
    EXPECT_EQ(moving.Position(), Vector3(0, 9, 0));

    const Ref<CanvasGroup> group = Find("Box")->GetComponent<CanvasGroup>();
    Run("box = find(15, 'Box') PM.DOPlayAlphaGroup(P, box, 1, 0.4, 0)");
    EXPECT_EQ(group->Alpha(), 0);
    world.Step(25);
    EXPECT_EQ(group->Alpha(), 1);
    Run("PM.DOPlayLocalMove(P, box, 1, 100, 0, 0)");
    world.Step(25);
    EXPECT_NEAR(Find("Box")->GetTransform().LocalPosition().x, 55, 3);
    Run("PM.DOPlayEnd(P, box)");
    EXPECT_EQ(Find("Box")->GetTransform().LocalPosition().x, 100);
}

TEST_F(EveryFunctionTest, TweensAreSetUpAnew) {
    Run("move, byId, way = PM.GetSarvelAnimation(P, 1, 'Moving'), PM.GetSarvelAnimationByID(P, 'in', 'Moving'), "
        "PM.GetSarvelPath(P, 'Moving') PM.SetTweenMoveEndPosition(P, byId, 0, 8, 0)");
    const Transform& moving = Find("Moving")->GetTransform();
    const auto after = [this, &moving](const std::string& script) {
        Run(script);
        world.Step(60);
        return moving.LocalPosition();
    };
    EXPECT_EQ(after("PM.SarvelAnimationCommitChangeAndRestart(P, byId)"), Vector3(0, 8, 0));
    EXPECT_EQ(after("PM.SarvelAnimationPlayBackwards(P, byId)"), Vector3(0));
    EXPECT_EQ(after("PM.SarvelAnimationPlayForward(P, byId)"), Vector3(0, 8, 0));
    EXPECT_EQ(after("PM.SarvelAnimationRewind(P, byId)"), Vector3(0));
    EXPECT_EQ(after("PM.SarvelAnimationRestartByID(P, move, 'in')"), Vector3(0, 8, 0));
    // To where something else stands, half a second later.
    Run("PM.SarvelAnimationKill(P, byId) PM.SetTweenMoveEndTargetAndDelay(P, move, find(15, 'Box'), 0.5) "
        "PM.SetTweenMoveEndPositionNoKill(P, move)");
    EXPECT_EQ(after(""), Vector3(0));
    Run("PM.SarvelAnimationPlay(P, move)");
    world.Step(24);
    EXPECT_EQ(moving.LocalPosition(), Vector3(0));
    EXPECT_EQ(after(""), Vector3(10, 20, 0));

    const Ref<Camera> camera = Object::Create("uiCamera")->AddComponent<Camera>();
    camera->isOrthographic = true;
    camera->orthographicSize = 360;
    RivexCamera::uiCamera = camera;
    Run("PM.SetTweenPathDesPosition(P, way, 640, 400, 0) PM.SarvelPathPlay(P, way, 0)");
    world.Step(60);
    EXPECT_EQ(moving.Position(), Vector3(0, 40, 0));
}

TEST_F(EveryFunctionTest, AnimationsEffectsAndFilms) {
    const auto clips = Find("Box")->AddComponent<ClipPlayer>();
    for (const char* const name : {"in", "out"})
        clips->AddClip(MakeAsset<AnimationClip>(), name);
    Run("PM.PlayAnimation(P, find(13, 'Box'), 'out')");
    EXPECT_TRUE(clips->IsPlaying("out"));

    world.packages.WriteObject("prefab/fx/spark.bundle");
    world.packages.WriteObject("prefab/fx/smoke.bundle");
    world.packages.Start();
    const auto effect = Find("Spark")->GetComponent<UIFxController>();
    const auto shown = [this, &effect](const std::string& call) {
        Run("PM." + call);
        world.Step(20);
        return effect->GetFx() ? effect->GetFx()->Key() : "";
    };
    EXPECT_EQ(shown("PlayUIParticle(P, find(23, 'Spark'), 'spark')"), "spark");
    EXPECT_EQ(shown("PlayUIParticle(P, 0, 'smoke')"), "smoke");
    EXPECT_EQ(shown("RemoveUIParticle(P, 0)"), "");
    // Its own one.
    EXPECT_EQ(shown("PlayUIParticle(P, 0, nil)"), "smoke");
    EXPECT_EQ(shown("ChangeUIParticleDepth(P, 0, 7) PM.RemoveUIParticle(P, 0) PM.PreloadUIParticle(P, 0)"), "smoke");
    EXPECT_EQ(effect->Depth(), 7);
    EXPECT_EQ(shown("ClearUIParticle(P, 0) PM.PlayUIParticle(P, 0, '')"), "");

    const auto film = Find("Film")->GetComponent<UIVideoWidget>();
    film->mVideoPlayer = film->AddComponent<VideoPlayer>();
    Run("film = find(31, 'Film') PM.SetVideoResolution(P, film, 64, 32) PM.SetLoop(P, film, true) "
        "PM.SetAspectRatio(P, film, 0) PM.SetCountDownTime(P, film, 0) PM.EnableDrag(P, film, false) "
        "PM.PauseVideo(P, film, true) PM.StopVideo(P, film)");
    EXPECT_EQ(film->GetRectTransform().Size(), Vector2(64, 32));
    EXPECT_TRUE(film->mVideoPlayer->loops);
    EXPECT_EQ(film->mVideoPlayer->aspect, AspectMode::NoScaling);
}

/*
 * Puts bars, damage texts and pieces of the interface at the heads of entities and checks where
 * they end up. The fixture builds a camera in the world, a canvas with a camera of its own, the
 * settings for heads and one wolf. A test then adds a component, moves something or raises a
 * client event, and what follows a head finds its new place when the next frame runs. Hiding
 * seldom means destroying here: a bar shrinks to scale zero, and a text or piece behind the camera
 * goes to s_InvalidPos.
 */
#include "client/core/base/ClientEventManager.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/manager/ClientEntityManager.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "client/ui/framework/widgets/RivexCamera.h"
#include "client/ui/framework/widgets/media/UIEntityPos.h"
#include "client/ui/game/heads/HeadInfoUpdater.h"
#include "client/ui/game/heads/HeadRoot.h"
#include "client/ui/game/heads/HeadTypes.h"
#include "client/ui/game/heads/UIEntityFollow.h"
#include "client/ui/game/heads/UIHeadNamePanel.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/frame/Frame.h"
#include "engine/ui/Interface.h"
#include "schema/config/client_setting.pb.h"
#include "schema/config/head_info.pb.h"
#include "tests/support/entities/EntityWorld.h"
#include "tests/support/world/CameraRig.h"

#include <gmock/gmock.h>

using namespace Ombrin;
using namespace Ombrin::Common::ClientEvent;
using namespace engine;

namespace {

// A camera that looks at a wolf from 10 units away, and the interface's canvas with a camera of its own.
class HeadsTest : public testing::Test {
protected:
    static constexpr std::int32_t Wolf = 31, Normal = 1, Player = 1, Other = 3;

    // The canvas and both cameras exist before PanelCoreManager starts, and the settings and the
    // wolf are there before the first frame runs.
    HeadsTest() {
        AddInterfaceTypes();
        AddHeadTypes();
        // The clip that the head_info entry below names as its anim. It lasts one second, which is
        // 50 frames of Step().
        ReplaceFile(Folders::BuiltIn() + "/Anim/rise.data",
                    R"({"type":"engine.AnimationClip","fields":{"length":1,"curves":[
                        {"property":"localPosition.y","curve":[[0,0],[1,90]]}]}})");
        eye = Object::Create("Eye")->AddComponent<Camera>();
        eye->GetObject().SetTag("MainCamera");
        eye->GetTransform().SetPosition({0, 0, -10});
        const Ref<Camera> interface = Object::Create("uiCamera")->AddComponent<Camera>();
        interface->isOrthographic = true;
        // Far from the wolf and from the other camera, so the two cameras share no view: a place
        // in the world has to pass through the screen to become a place on the canvas.
        interface->GetTransform().SetPosition({0, -1000, -100});
        const Ref<Canvas> canvas = Object::CreateWith<RectTransform>("Canvas")->AddComponent<Canvas>();
        canvas->SetMode(CanvasMode::Camera);
        canvas->SetCamera(interface);
        RivexCamera::uiCamera = interface;
        PanelCoreManager::GetInstance().OnInit();
        // A bar's scale is its distance from the camera times 0.1, about 1 at 10 units. Growing
        // with the distance cancels the perspective, so the bar keeps its size on the screen. From
        // 20 units on it is hidden.
        world.SetConfig<Common::Config::ConfEntityHeadInfoList>(
            "entity_headinfo", "common_info { hide_distance: 20 head_icon_factor: 0.1 }");
        // The entry asks for no target type, so it fits what Hit() raises, whose damage type is
        // Normal, 1.
        world.SetConfig<Common::Config::ConfHeadInfoConfig>(
            "head_info", R"(headInfo { damage_type: 1 followUser: true anim: "rise" })");
        wolf = world.AnnounceWolf(Wolf);
        Step();
    }

    static void Step() { Frame::Step(0.02); }
    static Object& AddBar() { return *Object::CreateWith<RectTransform>("bar", &HeadRoot::Get()); }

    // A panel with the template of a text, that is driven by a T.
    template <class T>
    static Ref<Object> AddPanel() {
        // The whole template stands before T is added, so T can find it from its first call on.
        // The step then gives T a frame before a test raises events.
        const Ref<Object> panel =
            Object::CreateWith<RectTransform>("panel", PanelCoreManager::GetInstance().Parent().Get());
        const Ref<Object> window = Object::CreateWith<RectTransform>("Window", &panel->GetTransform());
        const Ref<Object> original = Object::CreateWith<RectTransform>("DynamicTemplate", &window->GetTransform());
        Object::CreateWith<RectTransform>("Mid", &original->GetTransform())->AddComponent<Text>();
        panel->AddComponent<T>();
        Step();
        return panel;
    }
    // The events come without a frame between them, and each carries its index as the text:
    // Hit(21) sends "0" to "20".
    void Hit(int times = 1) {
        for (int i = 0; i < times; ++i)
            ClientEventManager::Raise(CE_AddHeadDynamicInfo,
                                      {Wolf, Normal, Player, Other, std::to_string(i), std::string()});
    }
    // Finds the texts by their widget, so the template counts only if it has one too. The result
    // is empty while no text was made.
    static std::vector<Ref<Object>> TextsOf(const Ref<Object>& panel) {
        std::vector<Ref<Object>> texts;
        for (const Ref<UIHeadDynamicInfo>& widget : panel->GetComponentsInChildren<UIHeadDynamicInfo>())
            texts.emplace_back(widget->GetObject());
        return texts;
    }

    // Stands before the references, so it is built first and goes last, after eye and wolf have
    // let go of their objects.
    EntityWorld world;
    Ref<Camera> eye;
    Ref<NPCEntity> wolf;
};

}

TEST_F(HeadsTest, ABarStandsOverItsHeadInOneSizeAndLooksAtTheCamera) {
    Object& bar = AddBar();
    bar.AddComponent<HeadInfoUpdater>()->Init(Wolf);
    Step();
    EXPECT_TRUE(AreEqual(bar.GetTransform().Position(), wolf->GetHeadPosition()));
    const float near = Distance(eye->GetTransform().Position(), wolf->GetHeadPosition());
    EXPECT_NEAR(bar.GetTransform().LocalScale().x, near * 0.1f, 1e-4f);

    // The camera turns without moving. The bar takes over its rotation as it is and does not aim
    // at the camera's place, which would give another angle.
    eye->GetTransform().SetEulerAngles({0, 30, 0});
    Step();
    EXPECT_TRUE(AreEqual(bar.GetTransform().Rotation(), eye->GetTransform().Rotation()));

    // The limit itself counts as too far. When the wolf then comes to within about 5 units, the
    // bar returns without a second Init().
    eye->GetTransform().SetPosition({0, 2, -20});
    Step();
    EXPECT_EQ(bar.GetTransform().LocalScale(), Vector3(0)) << "exactly at the distance where bars are hidden";
    wolf->SetPosition({0, 0, -15});
    Step();
    EXPECT_GT(bar.GetTransform().LocalScale().x, 0);

    using enum EEntityShowState;
    // The state is set for all entities at once, and the bar reads it in the next frame. Of these
    // four, only ShowTitle and ShowFull let a bar be seen.
    for (const auto& [state, isSeen] :
         {std::pair(None, false), {ShowTitle, true}, {ShowMode, false}, {ShowFull, true}}) {
        world.entities().SetAllEntityShowState(state);
        Step();
        EXPECT_EQ(bar.GetTransform().LocalScale().x > 0, isSeen) << "shown as " << static_cast<int>(state);
    }
}

TEST_F(HeadsTest, ABarEndsWithTheLifeThatItFollows) {
    Object& bar = AddBar();
    const Ref<HeadInfoUpdater> updater = bar.AddComponent<HeadInfoUpdater>();
    updater->Init(Wolf);
    Step();
    // No frame runs between the removal and the new wolf, so the updater next meets the same
    // object under another id. It has to compare ids, as the object by itself looks alive.
    world.entities().RemoveEntity(Wolf);
    world.AnnounceWolf(32);
    Step();
    EXPECT_EQ(bar.GetTransform().LocalScale(), Vector3(0)) << "the object of the first wolf lives on as the second";
    // A bar does not pass to the new wolf by itself; a second Init() binds the same updater to the
    // new id.
    updater->Init(32);
    Step();
    EXPECT_GT(bar.GetTransform().LocalScale().x, 0);
}

TEST_F(HeadsTest, WhoLivesOnTheClientHasABarToo) {
    world.AnnounceUser();
    ClientEntityManager& others = ClientEntityManager::GetInstance();
    others.CreateClientEntity(2, 0, {1, 0, 0}, 0);
    Object& bar = AddBar();
    // The id is looked up among the entities of ClientEntityManager here, not among those that the
    // world announces.
    bar.AddComponent<HeadInfoUpdater>()->InitClient(2);
    Step();
    const ClientEntity* const other = others.GetClientEntity(2);
    ASSERT_NE(other, nullptr);
    // The bar stands 2.5 units above the entity's position.
    EXPECT_TRUE(AreEqual(bar.GetTransform().Position(), other->position + Vector3(0, 2.5f, 0)));
    others.DestoryClientEntity(2);
    Step();
    EXPECT_EQ(bar.GetTransform().LocalScale(), Vector3(0));
}

TEST_F(HeadsTest, TheBarsComeAndGoWithTheMainInterface) {
    using Common::Config::CfgClientSettingConfig;
    // With hide_ui_root off, the root is moved aside by 100 and stays active, and s_ShowHeadInfo
    // tells that bars are off.
    world.SetConfig<CfgClientSettingConfig>("client_setting", "common { hide_ui_root: false }");
    Transform& root = HeadRoot::Get();
    EXPECT_EQ(root.GetObject().Name(), "HeadInfo_Root");
    EXPECT_EQ(root.GetComponent<Canvas>()->SortingOrder(), 10);
    EXPECT_EQ(root.LocalScale(), PanelCoreManager::GetInstance().Parent()->LocalScale());

    PanelCoreManager::GetInstance().ShowMain(false);
    EXPECT_EQ(root.LocalPosition(), Vector3(100, 0, 0));
    EXPECT_FALSE(HeadInfoUpdater::s_ShowHeadInfo);
    PanelCoreManager::GetInstance().ShowMain(true);
    EXPECT_EQ(root.LocalPosition(), Vector3(0));

    // With hide_ui_root on, the root's object is switched off instead. The flag is left alone, so
    // it still has the value from ShowMain(true).
    world.SetConfig<CfgClientSettingConfig>("client_setting", "common { hide_ui_root: true }");
    HeadRoot::SetAllHeadActive(false);
    EXPECT_FALSE(root.GetObject().IsActive());
    EXPECT_TRUE(HeadInfoUpdater::s_ShowHeadInfo);
}

TEST_F(HeadsTest, ATextFollowsWhoWasHitAndMakesRoomForOthers) {
    const Ref<Object> panel = AddPanel<UIHeadNamePanel>();
    // One more than the panel holds: 21 hits in the same frame leave 20 texts.
    Hit(21);
    std::vector<Ref<Object>> texts = TextsOf(panel);
    ASSERT_EQ(texts.size(), 20u);
    EXPECT_EQ(texts.front()->Name(), "HeadDynamic_31");
    // A new text gets its place in a frame, so the first position worth comparing is read after
    // this step.
    Step();
    const Vector3 before = texts.front()->GetTransform().Position();
    EXPECT_EQ(before.z, 0);
    Step();
    EXPECT_EQ(texts.front()->GetTransform().Position(), before) << "it keeps its place beside the wolf";
    wolf->SetPosition({3, 0, 0});
    Step();
    EXPECT_GT(texts.front()->GetTransform().Position().x, before.x);

    // A point behind the camera would still be projected to somewhere on the screen, so the text
    // is sent to a fixed place out of the way.
    eye->GetTransform().SetEulerAngles({0, 180, 0});
    Step();
    EXPECT_EQ(texts.front()->GetTransform().LocalPosition(), UIHeadDynamicInfo::s_InvalidPos) << "behind the camera";

    // 60 frames are 1.2 seconds, longer than the clip of one second. The texts have ended by then
    // and are empty, but their objects wait to be used again.
    for (int i = 0; i < 60; ++i)
        Step();
    EXPECT_EQ(texts.front()->GetComponentInChildren<Text>()->GetText(), "");
    // Takes one of the 20 waiting texts, so the count stays. The scene event then removes the
    // other 19.
    Hit();
    EXPECT_EQ(TextsOf(panel).size(), 20u);
    ClientEventManager::Raise(CE_BeforeLoadSceneRes);
    Step();
    EXPECT_EQ(TextsOf(panel).size(), 1u) << "what flies goes on, what waits is given back";
}

TEST_F(HeadsTest, NoTextFliesWhileTheWorldIsHidden) {
    const Ref<Object> panel = AddPanel<UIHeadNamePanel>();
    CameraControl& camera = MakeCameraRig();
    camera.HideWorld(EWorldHider::InterfaceScene, true);
    // This hit is dropped and not kept for later: after the world is back, one more hit gives one
    // text, not two.
    Hit();
    EXPECT_TRUE(TextsOf(panel).empty());
    camera.HideWorld(EWorldHider::InterfaceScene, false);
    Hit();
    ASSERT_EQ(TextsOf(panel).size(), 1u);
    camera.HideWorld(EWorldHider::InterfaceScene, true);
    Step();
    // The widget is still there, as front() needs, and only its words are gone.
    EXPECT_EQ(TextsOf(panel).front()->GetComponentInChildren<Text>()->GetText(), "") << "one that flew already";
}

TEST_F(HeadsTest, TheArenaShowsItsNumbersWhereTheHitsWere) {
    const Ref<Object> panel = AddPanel<MiniGameDamageHUD>();
    MiniGameDamageHUD::s_Cameras = SceneCameras::OfWorld();
    // The arena's clip has a name of its own and does not come from head_info, so it has to exist
    // before the first hit.
    ReplaceFile(Folders::BuiltIn() + "/Anim/battlefont_hit_target2.data",
                R"({"type":"engine.AnimationClip","fields":{"length":1}})");
    // These hits carry a place in the world instead of the id of an entity, and bring their own
    // colour, here green.
    const auto hit = [](bool isCritical) {
        ClientEventManager::Raise(MiniGame_Damage_HUD, {Vector3(1, 0, 0), Normal, Player, Other, std::string("5"),
                                                        std::string(), Colour{0, 1, 0, 1}, isCritical});
    };
    hit(true);
    for (int i = 0; i < 45; ++i)
        hit(false);
    const std::vector<Ref<Object>> texts = TextsOf(panel);
    // 46 hits were raised and 40 texts are kept, twice as many as UIHeadNamePanel holds.
    ASSERT_EQ(texts.size(), 40u);
    // A critical hit is red whatever colour came with it; the others keep the green that they
    // brought.
    EXPECT_EQ(texts[0]->GetComponentInChildren<Text>()->GetColour(), (Colour{1, 0, 0, 1}));
    EXPECT_EQ(texts[1]->GetComponentInChildren<Text>()->GetColour(), (Colour{0, 1, 0, 1}));
    // With no entity to name them after, the texts are numbered from 0.
    EXPECT_EQ(texts[1]->Name(), "HeadDynamic_1");
    // The panel must have stopped listening when it is destroyed, or this last event would reach
    // an object that is gone.
    panel->DestroyNow();
    hit(false);
}

TEST_F(HeadsTest, APieceOfTheInterfaceKeepsBesideAHead) {
    const Ref<Object> piece =
        Object::CreateWith<RectTransform>("piece", PanelCoreManager::GetInstance().Parent().Get());
    // The three numbers after the id are an offset in the world, here one unit above the head.
    piece->AddComponent<UIEntityFollow>()->Init(Wolf, 0, 1, 0);
    Step();
    const Camera& interface = *PanelCoreManager::GetInstance().UICanvas()->GetCamera();
    // Piece and head are seen by different cameras, so they are compared as points on the screen,
    // to a tenth of a pixel.
    const Vector2 wanted(eye->WorldToScreen(wolf->GetHeadPosition() + Vector3(0, 1, 0)));
    EXPECT_LT(Distance(Vector2(interface.WorldToScreen(piece->GetTransform().Position())), wanted), 0.1f);
    // Content can do the same.
    InstallHeads();
    const Ref<Object> other = Object::CreateWith<RectTransform>("other", piece->GetTransform().Parent());
    other->AddComponent<UIEntityPos>()->m_EntityId = Wolf;
    Step();
    const Vector2 head(eye->WorldToScreen(wolf->GetHeadPosition()));
    EXPECT_LT(Distance(Vector2(interface.WorldToScreen(other->GetTransform().Position())), head), 0.1f);
    eye->GetTransform().SetEulerAngles({0, 180, 0});
    Step();
    for (const Ref<Object>& each : {piece, other})
        EXPECT_EQ(each->GetTransform().LocalPosition(), UIHeadDynamicInfo::s_InvalidPos);
}

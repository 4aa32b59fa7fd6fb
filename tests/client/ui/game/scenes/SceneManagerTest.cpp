/*
 * Checks how the scene manager pairs panels with the scenes behind them, and how figures get onto
 * a stage. A panel opens a scene, reports itself ready, and is told once both it and the scene are
 * there; the newest panel then decides which scene is active. The tests play the steps in
 * different orders, close panels early or twice, and look at the active scene, the figure on it,
 * the visibility of the world and the open packages. Others show figures of many kinds and check
 * how records place them and their camera.
 */
#include "client/ui/game/scenes/UISceneBg.h"
#include "engine/render/Environment.h"
#include "engine/ui/PointerEvent.h"
#include "schema/config/huoyuedu.pb.h"
#include "schema/config/ui_scene.pb.h"
#include "tests/support/stages/StageWorld.h"
#include "tests/support/world/CameraRig.h"

namespace Ombrin {

using engine::Object;
using engine::Ref;
using testing::ElementsAre;

class SceneManagerTest : public testing::Test {
protected:
    // Goes through all three steps, so that the scene is active afterwards. Tests about the order
    // or about closing early call the steps themselves.
    void OpenWhole(const std::string& panel, const std::string& scene) {
        m_world.Open(panel, scene);
        m_world.Ready(panel, scene);
        m_world.Load();
    }
    // The stage of whichever scene is current at the moment, so it has to be asked for again after
    // a panel opens or closes.
    Ref<UISceneBg> Stage() { return m_world.scenes.Current<UISceneBg>(); }

    StageWorld m_world;
};

TEST_F(SceneManagerTest, PanelAndSceneMayBeReadyInAnyOrder) {
    m_world.Open("Role", "hall");
    m_world.Ready("Role", "hall");
    EXPECT_FALSE(m_world.scenes.GetActiveUIScene());
    // Nothing stands on a stage yet. The choice is kept and carried out when the scene arrives
    // with Load.
    m_world.scenes.Show3DModel(3, 3, 0, true, 0);
    m_world.Load();
    EXPECT_THAT(m_world.TakeTold(), ElementsAre("Role"));
    ASSERT_TRUE(Stage());
    EXPECT_TRUE(Stage()->GetEntityObj()) << "what the panel chose while the scene was loading";
    EXPECT_FALSE(IsWorldSeen());
    EXPECT_TRUE(engine::Environment::IsFogHidden());

    m_world.Open("Pets", "garden");
    m_world.Load();
    // The hall of "Role" is loaded and its panel is still open, but it doesn't step in for the
    // newer panel: until that one is ready there is no active scene at all.
    EXPECT_FALSE(m_world.scenes.GetActiveUIScene()) << "it waits for its panel";
    EXPECT_THAT(m_world.TakeTold(), ElementsAre());
    m_world.Ready("Pets", "garden");
    EXPECT_THAT(m_world.TakeTold(), ElementsAre("Pets"));
    EXPECT_EQ(m_world.scenes.GetActiveUIScene()->Name(), "garden");

    // The world comes back, fog included, when the last panel with a scene has closed.
    m_world.Close("Pets");
    m_world.Close("Role");
    EXPECT_TRUE(IsWorldSeen());
    EXPECT_FALSE(engine::Environment::IsFogHidden());
}

TEST_F(SceneManagerTest, WhoWasCoveredComesBackWithHisFigure) {
    OpenWhole("Role", "hall");
    m_world.scenes.Show3DModel(3, 3, 0, true, 0);
    m_world.Load();
    const Ref<Common::ActorInstance> pet = Stage()->GetEntityObj();
    ASSERT_TRUE(pet->actorObj());

    OpenWhole("Mounts", "garden");
    m_world.scenes.Show3DModel(7, 1, 0, true, 0);
    // The pet is hidden along with its scene but not destroyed, so the same object is there again
    // after "Mounts" closes, and it still takes clicks.
    EXPECT_FALSE(pet->GetObject().IsActiveInScene());
    m_world.Close("Mounts");
    EXPECT_TRUE(pet->GetObject().IsActiveInScene());
    engine::PointerEvent click;
    EXPECT_TRUE(engine::Execute<&engine::PointerClickHandler::OnPointerClick>(pet->GetObject(), click));
    EXPECT_TRUE(m_world.lua().Heard("CallMethodFromCS.PushClientEvent(2016, true, 0, {})"));
    // The fourth argument decides what happens when the same figure is asked for again. With false
    // the one on the stage is kept; with true it is built anew, and the old reference turns false
    // after the next step.
    m_world.scenes.Show3DModel(3, 3, 0, false, 0);
    EXPECT_TRUE(Stage()->GetEntityObj() == pet) << "it stands there already";
    m_world.scenes.Show3DModel(3, 3, 0, true, 0);
    m_world.Load(1);
    EXPECT_FALSE(pet);
}

TEST_F(SceneManagerTest, ASceneThatTwoPanelsShareStaysForTheOther) {
    OpenWhole("Role", "hall");
    OpenWhole("Pets", "hall");
    m_world.scenes.Show3DModel(3, 3, 0, true, 0);
    const Ref<Common::ActorInstance> pet = Stage()->GetEntityObj();
    m_world.Close("Role");
    // Closing the same panel again must not use up the hold of the other one. With a bare count of
    // closings, two panels and two closings would leave the scene without a holder while "Pets" is
    // open.
    m_world.Close("Role");
    EXPECT_TRUE(pet);
    EXPECT_FALSE(IsWorldSeen());
    m_world.Close("Pets");
    m_world.Load(2);
    EXPECT_FALSE(pet);
    EXPECT_TRUE(IsWorldSeen());
}

TEST_F(SceneManagerTest, ASceneIsLoadedOnceAndGivesItsPackageBack) {
    const std::string package = "prefab/ui/scenepanel/hall.bundle";
    m_world.SetConfig<Common::Config::ConfUIScenePreLoad>("ui_scene_config", R"(scenename: "garden")");
    // The panel closes and opens again while the first load is still under way. There is one
    // notice and one child under the common parent, so the scene was not loaded twice.
    m_world.Open("Role", "hall");
    m_world.Close("Role");
    m_world.Open("Role", "hall");
    m_world.Ready("Role", "hall");
    m_world.Load();
    EXPECT_THAT(m_world.TakeTold(), ElementsAre("Role"));
    const Ref<Object> scene = m_world.scenes.GetActiveUIScene();
    EXPECT_EQ(scene->GetTransform().Parent()->ChildCount(), 1);

    // Clearing spares a scene whose panel is open. After the closing it takes the scene away, and
    // the package is closed with it a little later.
    m_world.scenes.ClearObj();
    EXPECT_TRUE(scene) << "its panel is open";
    m_world.Close("Role");
    m_world.scenes.ClearObj();
    m_world.Load(2);
    EXPECT_FALSE(scene);
    EXPECT_FALSE(PackageWorld::IsOpen(package));

    m_world.Open("Role", "hall");
    m_world.Close("Role");
    // Clearing comes before the load has finished, so there is no scene to destroy yet. What
    // arrives afterwards must be given back at once, or the package would stay open without a
    // user.
    m_world.scenes.ClearObj();
    m_world.Load();
    EXPECT_FALSE(PackageWorld::IsOpen(package)) << "nobody wants it when it comes";
}

TEST_F(SceneManagerTest, APreviewTakesThePlaceOfThePanelsOwnScene) {
    OpenWhole("Wardrobe", "hall");
    m_world.TakeTold();
    // The second round starts from a preview and not from the panel's own scene, so it also checks
    // that one preview replaces another. The panel is told each time, as if its scene had been
    // opened anew.
    for (const char* const scene : {"garden", "lake"}) {
        m_world.scenes.PreviewWardrobeScene(scene);
        m_world.Load();
        EXPECT_THAT(m_world.TakeTold(), ElementsAre("Wardrobe"));
        EXPECT_EQ(m_world.scenes.GetCurBgName(), scene);
    }
    // Asking for the panel's own scene ends the preview. No Load is needed, since that scene has
    // stayed loaded underneath.
    m_world.scenes.PreviewWardrobeScene("hall");
    EXPECT_THAT(m_world.TakeTold(), ElementsAre("Wardrobe"));
    EXPECT_EQ(m_world.scenes.GetActiveUIScene()->Name(), "hall");
    m_world.scenes.PreviewWardrobeScene("lake");
    // Closing during a preview must end both scenes, the preview and the one below it.
    m_world.Close("Wardrobe");
    EXPECT_EQ(m_world.scenes.GetCurBgName(), "");
    EXPECT_TRUE(IsWorldSeen());
}

TEST_F(SceneManagerTest, ThePresentPanelDecidesHowAFigureIsSeen) {
    // Entries are tried in the order of the list, and the first that fits wins. In the hall the
    // first entry is ruled out, so occupation 1 passes over the second and gets 30, while
    // occupation 2 gets 20. By the lake the first entry fits, and 10 wins over the 30 further
    // down.
    m_world.AddSheet<Common::Config::CfgUISceneCameraSheet>(R"(id: 9
        list { modeltype: 3 panelName: "Pets" bg_name: "hall" cameraview: 10 }
        list { modeltype: 3 panelName: "Pets" occupation: 2 cameraview: 20 }
        list { modeltype: 3 panelName: "Pets" cameraview: 30 }
        list { modeltype: 3 panelName: "Role" cameraview: 40 })");
    OpenWhole("Pets", "hall");
    const auto view = [this](std::int32_t occupation) {
        const auto* const params = m_world.scenes.GetCameraParams(ModleEntityType::Pet, 9, occupation);
        // Zero stands for no entry, as with "Mounts", which the list doesn't name.
        return params ? params->cameraview() : 0;
    };
    EXPECT_EQ(view(1), 30);
    EXPECT_EQ(view(2), 20);
    OpenWhole("Pets", "lake");
    EXPECT_EQ(view(1), 10) << "an entry for all scenes but one";
    OpenWhole("Mounts", "lake");
    EXPECT_EQ(view(1), 0);
}

TEST_F(SceneManagerTest, EveryKindOfFigureStandsOnTheStage) {
    m_world.AnnouncePlayer();
    m_world.AddSheet<Common::Config::CfgHuoyueduSheet>("id: 1 npc_id: 2");
    OpenWhole("Role", "hall");
    OmbrinUISceneManager& scenes = m_world.scenes;
    const struct {
        const char* what;
        std::function<void()> show;
    } cases[] = {
        {"the player himself", [&] { scenes.Show3DModel(0, 0, 0, true, 0); }},
        {"a mount", [&] { scenes.Show3DModel(7, 1, 0, true, 0); }},
        {"wings", [&] { scenes.Show3DModel(5, 1, 0, true, 0); }},
        {"a god weapon", [&] { scenes.Show3DModel(15, 5, 0, true, 0); }},
        {"who stands for a rank", [&] { scenes.Show3DModel(11, 1, 0, true, 0); }},
        {"the player as he is in the arena", [&] { scenes.Show3DModel(25, 0, 0, true, 0); }},
        {"the player in a coat", [&] { scenes.ShowFashionModel(5, 11, 0); }},
        {"somebody in a coat", [&] { scenes.ShowPlayerModel(5, 1, 11, 0, true, 0); }},
        {"with wings", [&] { scenes.ShowPlayerWithWingModel(5, 1, 11, 0, 1, true, 0); }},
    };
    // The cases share one stage and run one after another, so each figure also has to replace the
    // one before it. The figure exists as soon as it is asked for, but its body is there only
    // after Load, which is why actorObj is checked last.
    for (const auto& row : cases) {
        SCOPED_TRACE(row.what);
        const Ref<Common::ActorInstance> former = Stage()->GetEntityObj();
        row.show();
        const Ref<Common::ActorInstance> figure = Stage()->GetEntityObj();
        ASSERT_TRUE(figure);
        EXPECT_FALSE(figure == former);
        m_world.Load();
        EXPECT_TRUE(figure->actorObj());
        EXPECT_TRUE(figure->GetObject().IsActiveInScene());
    }
    // Both calls leave the stage without a figure, but they differ in where it stands: an unknown
    // mount leaves it at 0, and taking off the wings moves it back to -20.
    scenes.Show3DModel(7, 99, 0, true, 0);
    EXPECT_FALSE(Stage()->GetEntityObj()) << "no such mount";
    EXPECT_EQ(Stage()->GetTransform().LocalPosition().z, 0);
    scenes.Show3DModel(5, 0, 0, true, 0);
    EXPECT_EQ(Stage()->GetTransform().LocalPosition().z, -20) << "no wings";
}

TEST_F(SceneManagerTest, ARecordPlacesTheFigureAndItsCamera) {
    // The rotation is written without brackets and the positions with them; both forms are read.
    // As the record says nothing of a projection, the camera keeps its perspective and takes 30 as
    // its field of view.
    m_world.AddSheet<Common::Config::CfgUISceneCameraSheet>(R"(id: 1 list {
        cameraview: 30 camerapos: "[0,1,5]" instancepos: "[1,2,3]" instancerot: "0,90,0" })");
    OpenWhole("Role", "hall");
    m_world.scenes.ShowPlayerModel(5, 1, 11, 0, true, 0);
    const engine::Transform& node = *Stage()->GetTransform().Find("instance");
    EXPECT_EQ(node.LocalPosition(), engine::Vector3(1, 2, 3));
    EXPECT_NEAR(node.LocalEulerAngles().y, 90, 0.01f);
    const auto camera = Stage()->GetTransform().Find("Camera")->GetComponent<engine::Camera>();
    EXPECT_FALSE(camera->isOrthographic);
    EXPECT_FLOAT_EQ(camera->fieldOfView, 30);
    EXPECT_EQ(camera->GetTransform().LocalPosition(), engine::Vector3(0, 1, 5));
}

TEST_F(SceneManagerTest, AGodWeaponsBearerAppearsAfterAWhile) {
    m_world.AnnouncePlayer();
    OpenWhole("Weapons", "hall");
    // The bearer exists at once but is hidden, even without a delay, and an update has to bring
    // him out. With 0 the first one does. With 1.5 he is still hidden after 0.1 seconds and
    // appears after 1.6.
    for (const float delay : {0.0f, 1.5f}) {
        m_world.scenes.ShowGodWeaponModel(5, delay, "", true, 0);
        const Ref<Common::ActorInstance> bearer = Stage()->GetEntityObj();
        ASSERT_TRUE(bearer);
        EXPECT_FALSE(bearer->GetObject().IsActive());
        m_world.scenes.DoUpdate(0.1f);
        EXPECT_EQ(bearer->GetObject().IsActive(), delay == 0);
        m_world.scenes.DoUpdate(1.5f);
        EXPECT_TRUE(bearer->GetObject().IsActive());
    }
}

TEST_F(SceneManagerTest, ARiderKeepsHisPlaceWhenTheMountGoes) {
    OpenWhole("Role", "hall");
    m_world.scenes.ShowPlayerModel(5, 1, 10, 0, false, 0);
    m_world.Load();
    const Ref<Common::ActorInstance> rider = Stage()->GetEntityObj();
    // The rider is moved from "instance" to a node of the mount, so he would be destroyed along
    // with it unless he is taken off first.
    Stage()->SetPlayerMountId(1, {1, 0, 0}, {0, 90, 0});
    m_world.Load();
    EXPECT_NE(rider->GetTransform().Parent()->GetObject().Name(), "instance");
    // No mount has the id 99, which amounts to dismounting. He must survive and stand at the
    // origin of "instance" again, without the offset he had in the saddle.
    Stage()->SetPlayerMountId(99, {}, {});
    m_world.Load(2);
    ASSERT_TRUE(rider);
    EXPECT_EQ(rider->GetTransform().Parent()->GetObject().Name(), "instance");
    EXPECT_EQ(rider->GetTransform().LocalPosition(), engine::Vector3(0));
}

}

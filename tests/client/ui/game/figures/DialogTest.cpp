/*
 * Tests the close view of whoever speaks in a dialog. The manager makes a figure for the speaker,
 * sets the given camera before it by the offsets in the configuration, and hides the world until
 * the dialog camera is switched off again. The speaker is found through three sheets, from
 * creature 5 to art 7 to camera record 1. The later tests cover a rescaled panel, narrow screens,
 * the order of animations and the player's own copy.
 */
#include <gmock/gmock.h>

#include "client/core/utilities/LayerUtils.h"
#include "client/ui/framework/widgets/layout/AutoUIScale.h"
#include "client/ui/game/figures/DialogCameras.h"
#include "client/ui/game/figures/DialogManager.h"
#include "schema/config/creature.pb.h"
#include "schema/config/dialog_camera.pb.h"
#include "tests/support/entities/EntityWorld.h"
#include "tests/support/world/CameraRig.h"

namespace Ombrin {

using namespace Common::Config;
using engine::Object;
using engine::Ref;
using engine::Vector3;

class DialogTest : public testing::Test {
protected:
    DialogTest() {
        world.AddSheet<CfgCreatureArtSheet>(R"(id: 7 prefab_name: "wolf" animator_name: "hero" scale: 2
            dialog_camera_id: 1 dialog_init_ani_name: "hit" dialog_default_ani_name: "stand")");
        world.AddSheet<CfgCreatureSheet>("id: 5 client_info { art_id: 7 }");
        world.AddSheet<CfgDialogCameraSheet>(R"(id: 1 pos_offset: "[0,1,3]" rot_offset: "[0,180,0]")");
        world.AnnounceUser("pos { x: 10 }");
        MakeCameraRig();
    }
    static Ref<Common::CharacterInstance> Figure() {
        const Ref<Object> found = Object::Find("dialog_npc_5");
        // The name carries the creature's number. Null means that no such figure stands at the
        // moment.
        return found ? found->GetComponent<Common::CharacterInstance>() : nullptr;
    }
    void ExpectCamera(Vector3 place, float yaw) const {
        EXPECT_LT(engine::Distance(camera->GetTransform().Position(), place), 0.01f)
            << camera->GetTransform().Position().x << " " << camera->GetTransform().Position().z;
        // Angles are compared by their difference around the circle, so 450 and 90 count as equal.
        EXPECT_NEAR(engine::DeltaAngle(camera->GetTransform().EulerAngles().y, yaw), 0, 0.1f);
    }

    // Members are built in this order, so the world is there before the manager is fetched and the
    // camera is made, and it is the last to go.
    EntityWorld world;
    DialogManager& dialogs = DialogManager::GetInstance();
    Ref<engine::Camera> camera = Object::Create("camera")->AddComponent<engine::Camera>();
};

TEST_F(DialogTest, TheCameraStandsBeforeWhoSpeaks) {
    camera->SetEnabled(false);
    dialogs.InitNpcDialogCamera(camera, 5, {1, 0, 2}, {0, 90, 0});
    // He stands at (1, 0, 2) and looks along x, so 3 in front and 1 up is (4, 1, 2), and the
    // camera looks back at 90 + 180 = 270. His scale of 2 does not stretch the offset.
    ExpectCamera({4, 1, 2}, 270);
    EXPECT_TRUE(camera->IsEnabled() && !IsWorldSeen());
    EXPECT_EQ(Figure()->GetObject().Layer(), LayerUtils::DialogLayer);

    // While he goes on nothing changes.
    const Ref<Common::CharacterInstance> first = Figure();
    dialogs.InitNpcDialogCamera(camera, 5, {}, {});
    EXPECT_EQ(Figure(), first);
    ExpectCamera({4, 1, 2}, 270);

    dialogs.SetDialogCameraActive(camera, false);
    EXPECT_FALSE(Figure() || camera->IsEnabled() || !IsWorldSeen());

    // Nobody of his kind is there: he faces the player, who looks east.
    dialogs.InitNpcDialogCamera(camera, 5, {}, {});
    // The figure takes the player's place at x = 10 and looks west, so the camera is at 10 - 3 = 7
    // and looks east.
    ExpectCamera({7, 1, 0}, 90);
    dialogs.SetDialogCameraActive(camera, false);
    world.Announce(16777400, EEntityType::NPC, "sheet_id: 5 pos { x: 3 z: 3 }");
    dialogs.InitNpcDialogCamera(camera, 5, {}, {});
    // With no place given, an NPC of the same sheet nearby lends the figure its position.
    EXPECT_LT(engine::Distance(Figure()->GetTransform().Position(), {3, 0, 3}), 0.1f);
}

TEST_F(DialogTest, HeStaysInSightWhenThePanelIsScaledAnew) {
    const Ref<Object> panel = Object::Create("panel");
    camera->GetTransform().SetParent(&panel->GetTransform());
    dialogs.InitNpcDialogCamera(camera, 5, {1, 0, 2}, {0, 90, 0});
    // The camera hangs under the panel and would be carried along by these changes. One frame
    // later it has to be back at its place in the world.
    panel->GetTransform().SetPosition({0, 5, 0});
    panel->GetTransform().SetLocalScale(Vector3(2));
    world.Pass(0.1);
    ExpectCamera({4, 1, 2}, 270);
}

TEST_F(DialogTest, ANarrowScreenSeesAsMuchOfHim) {
    AutoUIScale::s_HeightScale = 1.5f;
    camera->fieldOfView = 40;
    camera->orthographicSize = 2;
    camera->AddComponent<NonstaCamSca>();
    world.Pass(0.1);
    // Both kinds of view grow with the height scale: 40 * 1.5 = 60 and 2 * 1.5 = 3.
    EXPECT_FLOAT_EQ(camera->fieldOfView, 60);
    EXPECT_FLOAT_EQ(camera->orthographicSize, 3);
}

TEST_F(DialogTest, HisEntranceComesFirst) {
    dialogs.InitNpcDialogCamera(camera, 5, {1, 0, 2}, {});
    std::vector<std::string> played;
    for (int frame = 0; frame < 60; ++frame) {
        world.Pass(0.05);
        const std::string now = Figure()->GetCurPlayAnimationName();
        // Just the changes are noted, over 60 * 0.05 = 3 seconds. Frames without a name are passed
        // over, so a gap between two animations adds no entry.
        if (!now.empty() && (played.empty() || played.back() != now))
            played.push_back(now);
    }
    EXPECT_THAT(played, testing::ElementsAre("hit", "stand"));
}

TEST_F(DialogTest, ThePlayerSpeaksThroughACopy) {
    dialogs.InitUserDialogCamera(camera, {}, {});
    const auto copies = [this] {
        int count = 0;
        world.entities().ForEach(
            [&](BaseEntity& entity) { count += entity.entityType() == EEntityType::Dialog_Player; });
        return count;
    };
    EXPECT_EQ(copies(), 1);
    // A second call while he speaks reuses the copy, and switching the camera off removes it from
    // the entities.
    dialogs.InitUserDialogCamera(camera, {}, {});
    EXPECT_EQ(copies(), 1);
    dialogs.SetDialogCameraActive(camera, false);
    EXPECT_EQ(copies(), 0);
}

}

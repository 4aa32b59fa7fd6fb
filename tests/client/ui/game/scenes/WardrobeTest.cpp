/*
 * Checks the wardrobe stage, on which a copy of the player tries on clothes, wings, mounts and
 * pets. The copy is an entity of its own, made from the player's data and removed with the panel.
 * Tests open the stage, choose between its own scene and the world as a background with InitScene,
 * create the copy, and then look at positions, cameras, lights and rotation. One test goes through
 * all of it many times and compares what is left in memory.
 */
#include "client/ui/game/scenes/UIWardrobeSceneBg.h"

#include <malloc.h>

#include "client/core/utilities/LayerUtils.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/WingModule.h"
#include "client/ui/game/figures/ModelRotate.h"
#include "engine/assets/PackageStore.h"
#include "engine/object/ObjectWorld.h"
#include "engine/render/Environment.h"
#include "engine/render/Light.h"
#include "schema/config/ui_scene.pb.h"
#include "tests/support/stages/StageWorld.h"

namespace Ombrin {

using engine::Object;
using engine::Ref;
using engine::Vector3;

class WardrobeTest : public testing::Test {
protected:
    // Gives a reference to the current stage, which holds until Close, so tests must not use it
    // after that.
    UIWardrobeSceneBg& Open() {
        m_world.Open("WardrobePanel", "wardrobe");
        m_world.Ready("WardrobePanel", "wardrobe");
        m_world.Load();
        return *m_world.scenes.Current<UIWardrobeSceneBg>();
    }
    // The half second lets whatever is taken down over several steps be gone before anything is
    // counted.
    void Close() {
        m_world.Close("WardrobePanel");
        m_world.Pass(0.5);
    }
    static Ref<Common::ActorInstance> BodyOf(const UIWardrobeSceneBg& wardrobe) {
        return wardrobe.Copy()->entityDisplay().ActorInstance();
    }
    // As a finger does it.
    static void Turn(const Ref<Common::ActorInstance>& figure, float pixels) {
        // The event goes straight to the figure's drag handler, with no canvas or ray in between.
        // The check fails if the figure has no handler for it.
        engine::PointerEvent event;
        event.delta = {pixels, 0};
        EXPECT_TRUE(engine::Execute<&engine::DragHandler::OnDrag>(figure->GetObject(), event));
    }

    StageWorld m_world;
    // Initialised after m_world, which it needs. The wardrobe copies this player, so he has to be
    // there before it opens.
    UserEntity* m_user = m_world.AnnouncePlayer();
};

TEST_F(WardrobeTest, NothingIsLeftOfItHoweverOftenItIsUsed) {
    struct Left {
        std::size_t objects, assets, packages, bytes;
    };
    // One whole visit: the copy changes its coat, loses its wings, gets a mount and a pet, and is
    // turned. The pauses let the bodies load, so that real packages and objects are in play and
    // not just requests for them. Everything is counted after the panel has closed.
    const auto use = [this] {
        UIWardrobeSceneBg& wardrobe = Open();
        wardrobe.InitScene(false);
        wardrobe.CreatePlayerEntity({5, 10, 1});
        m_world.Pass(0.3);
        wardrobe.Copy()->ChangeFashion(0, 11);
        wardrobe.Copy()->wingModule()->ChangeWing(0);
        wardrobe.OnWardrobeMountChange(1, true);
        wardrobe.CreatePetInstance(3, 0);
        m_world.Pass(0.3);
        EXPECT_TRUE(BodyOf(wardrobe)->actorObj());
        EXPECT_TRUE(wardrobe.Pet()->actorObj());
        wardrobe.SetPlayerRotate(PanelFigure::Person);
        Turn(wardrobe.Copy()->mountModule().mountInstance(), 40);
        m_world.Pass(0.1);
        Close();
        return Left{engine::ObjectWorld::ObjectCount(), engine::Assets::Count(), engine::PackageStore::All().size(),
                    mallinfo2().uordblks};
    };
    // The pools have as many as they need after the first one or two.
    use();
    // The second use is the measure, since the first fills the pools. 48 more follow.
    const Left first = use();
    Left last{};
    for (int time = 2; time < 50; ++time)
        last = use();
    EXPECT_EQ(last.objects, first.objects);
    EXPECT_EQ(last.assets, first.assets);
    EXPECT_EQ(last.packages, first.packages);
    // Objects, assets and packages must match exactly, but the heap may grow by 64 KiB in all.
    // Spread over 48 uses that is about 1.3 KiB each, so even a small leak per visit shows.
    EXPECT_LT(last.bytes, first.bytes + (64 << 10));
}

TEST_F(WardrobeTest, OnTheStageTheRecordSaysHowThePlayerIsSeen) {
    m_world.AddSheet<Common::Config::CfgUISceneCameraSheet>(R"(id: 7 list {
        projection: true size: 2 camerapos: "[0,1,-5]" instancepos: "[0,0,3]" instancerot: "[0,90,0]" })");
    UIWardrobeSceneBg& wardrobe = Open();
    wardrobe.InitScene(false);
    wardrobe.CreatePlayerEntity({5, 10});
    const Vector3 stage = wardrobe.GetTransform().Position();
    EXPECT_EQ(wardrobe.Copy()->position(), stage + Vector3(1, 0, 0));
    // Until now the copy stood one unit beside the middle of the stage. The record moves it to (0,
    // 0, 3) from there and turns it by 90 degrees, so that it looks along +x.
    wardrobe.SetCameraParam(7, 1);
    EXPECT_LT(engine::Distance(wardrobe.Copy()->position(), stage + Vector3(0, 0, 3)), 0.001f);
    EXPECT_LT(engine::Distance(BodyOf(wardrobe)->GetTransform().Forward(), {1, 0, 0}), 0.001f);
    const auto camera = wardrobe.GetTransform().Find("ui_root/Camera")->GetComponent<engine::Camera>();
    EXPECT_TRUE(camera->isOrthographic);
    EXPECT_FLOAT_EQ(camera->orthographicSize, 2);

    wardrobe.CreatePlayerEntity({5, 11});
    // The lookup by id gives back the new copy itself, so it is properly registered after taking
    // the place of the former one.
    EXPECT_EQ(m_world.entities().GetEntity(wardrobe.Copy()->entityID()), wardrobe.Copy()) << "one at a time";
    // The id is kept as a number, because the copy can't be asked for it once the panel has
    // closed.
    const std::int32_t copy = wardrobe.Copy()->entityID();
    Close();
    EXPECT_FALSE(m_world.entities().GetEntity(copy));
}

TEST_F(WardrobeTest, InTheWorldItTakesThePlayersPlaceAndALightOfTheLevel) {
    const Ref<Object> level = Object::Create("NodeLevelInfo");
    const Ref<Object> sun = Object::Create("Sun", &level->GetTransform());
    // The level's light starts without any layers, so it shines on nothing until the wardrobe
    // takes it over.
    sun->AddComponent<engine::Light>()->layers = {};
    // He is moved before the wardrobe opens, away from the origin, so that the copy and the pet
    // can't be in the right place by chance.
    m_user->ForceSetPostion({5, 0, 6});
    UIWardrobeSceneBg& wardrobe = Open();
    EXPECT_TRUE(engine::Environment::IsFogHidden());
    wardrobe.InitScene(true);
    EXPECT_FALSE(engine::Environment::IsFogHidden()) << "the world is seen";
    const Ref<engine::Transform> own = wardrobe.GetTransform().Find("scene_root/playerlight");
    // The level has no light of this name, so the wardrobe's own light stays on. It goes out when
    // "Sun" is found in its place.
    wardrobe.InitLight("Moon");
    EXPECT_TRUE(own->GetObject().IsActive());
    wardrobe.InitLight("Sun");
    EXPECT_FALSE(own->GetObject().IsActive());
    EXPECT_EQ(wardrobe.GetTransform().Find("scene_root")->ChildCount(), 3);

    wardrobe.CreatePlayerEntity({5, 10});
    wardrobe.CreatePetInstance(3, 0);
    EXPECT_EQ(wardrobe.Copy()->position(), Vector3(5, 0, 6));
    EXPECT_EQ(wardrobe.Pet()->GetTransform().Position(), Vector3(5, 0, 6));
    wardrobe.Orbit()->AddCameraInfo({4, 0, 0});
    wardrobe.Orbit()->StartSimpleCamera(0);
    m_world.Pass(0.1);
    const Vector3 camera = wardrobe.Orbit()->GetTransform().Position();
    // The 4 given above is the distance in front of the player. The camera stands over his place
    // at (5, 6), at a height of 1.77, four units along his forward direction.
    EXPECT_LT(engine::Distance(camera, Vector3(5, 1.77f, 6) + m_user->forward() * 4.0f), 0.01f) << "before his face";
}

TEST_F(WardrobeTest, WhoRidesIsTurnedWithHisMount) {
    UIWardrobeSceneBg& wardrobe = Open();
    wardrobe.InitScene(false);
    wardrobe.CreatePlayerEntity({5, 10});
    m_world.Pass(0.3);
    wardrobe.SetPlayerRotate(PanelFigure::Person);
    const Ref<Common::ActorInstance> body = BodyOf(wardrobe);
    Turn(body, -10);
    m_world.Load(1);
    // Ten units to the left turn him by 6 degrees, which is 0.6 for each unit and against the sign
    // of the drag.
    EXPECT_NEAR(body->GetTransform().EulerAngles().y, 6, 0.01f);

    wardrobe.OnWardrobeMountChange(1, true);
    m_world.Pass(0.3);
    // Has to be called again after the mount has changed, as it picks the figure that a finger
    // turns. Now that is the mount, and the rider's own handler rests so that he isn't turned
    // twice.
    wardrobe.SetPlayerRotate(PanelFigure::Person);
    EXPECT_FALSE(body->GetComponent<ModelRotate>()->IsWorking());
    const Ref<Common::CharacterInstance> mount = wardrobe.Copy()->mountModule().mountInstance();
    EXPECT_TRUE(mount->GetComponent<ModelRotate>()->IsWorking());
    // Takes angles and not a direction: 90 about y makes a figure look along +x. The mount and the
    // rider are both checked, since turning one without the other would twist him in the saddle.
    wardrobe.SetPlayerForward({0, 90, 0});
    m_world.Pass(0.1);
    for (const engine::Transform* figure : {&mount->GetTransform(), &body->GetTransform()})
        EXPECT_LT(engine::Distance(figure->Forward(), {1, 0, 0}), 0.001f) << "he stays in the saddle";
    // A mount of 0 means none. The same body must still be there, and it is turned by itself
    // again.
    wardrobe.OnWardrobeMountChange(0, true);
    m_world.Pass(0.3);
    wardrobe.SetPlayerRotate(PanelFigure::Person);
    EXPECT_TRUE(body->GetComponent<ModelRotate>()->IsWorking());
}

}

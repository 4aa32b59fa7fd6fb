/*
 * Tests figures that are shown inside the interface: each is an actor with its own camera, drawn
 * into a texture that a picture in the panel displays. Every figure takes a numbered place far
 * below the scene, so that no camera sees another's actor. A Show call picks the actor,
 * SetAvatarProperty applies a record for camera and light, and the model itself arrives during
 * Load. The tests also follow what is released when a figure is changed, hidden or destroyed.
 */
#include "client/ui/game/avatars/OmbrinUIAvatar.h"

#include "client/resources/loading/ResourcePath.h"
#include "client/resources/loading/ResourceProcessor.h"
#include "client/resources/partial/MiniUpdateController.h"
#include "client/ui/framework/events/EventTriggerListener.h"
#include "client/ui/game/avatars/AvatarManager.h"
#include "engine/files/File.h"
#include "engine/object/ObjectWorld.h"
#include "engine/ui/RectTransform.h"
#include "schema/config/fabao.pb.h"
#include "tests/support/stages/StageWorld.h"

#include <filesystem>

namespace Ombrin {

using engine::Object;
using engine::Ref;
using engine::Vector3;

class AvatarTest : public testing::Test {
protected:
    AvatarTest() {
        // Record 4 puts an orthographic camera 1 above and 3 in front of the figure, turned by 180
        // degrees to look back at it.
        m_world.AddSheet<Common::Config::CfgAvatarInfo>(R"(id: 4 isOpenLight: true _lightColor: -1 intensity: 0.004
            fullOrthoGraphicCamera { param: 1.5 _pos: 0 _pos: 1 _pos: 3 _rot: 0 _rot: 180 _rot: 0 })");
        m_world.AddSheet<Common::Config::CfgFabaoSheet>(
            R"(id: 1 client_info { prefab_name: "wolf" pos_offset: "[2,0,0]" })");
    }
    // In a panel, where fingers may turn the figure.
    static Ref<OmbrinUIAvatar> Make(bool isActive = true) {
        const Ref<Object> object = Object::Create("Avatar");
        // The object stays inactive until it has its picture and may be turned, so the avatar does
        // not become active half built. With isActive false it is handed over still hidden.
        object->SetActive(false);
        Object::CreateWith<engine::RectTransform>("RenderTexture", &object->GetTransform());
        const Ref<OmbrinUIAvatar> avatar = object->AddComponent<OmbrinUIAvatar>();
        avatar->SetRotate(true);
        object->SetActive(isActive);
        return avatar;
    }
    static Ref<engine::RawImage> PictureOf(const OmbrinUIAvatar& avatar) {
        return avatar.GetTransform().Find("RenderTexture")->GetComponent<engine::RawImage>();
    }
    // The height tells the places apart: place 0 is at -2000 and place 1 at -2500.
    static float Height(const OmbrinUIAvatar& avatar) { return avatar.actorInstance()->GetTransform().Position().y; }

    StageWorld m_world;
};

TEST_F(AvatarTest, EachHasTheLowestFreePlace) {
    AvatarManager& places = AvatarManager::GetInstance();
    for (const int place : {0, 1, 2})
        EXPECT_EQ(places.GetAvatarIndex(), place);
    places.RemoveAvatarIndex(0);
    // Giving back a number that nobody holds changes nothing. The freed 0 goes out first, and then
    // 3, as 1 and 2 are still taken.
    places.RemoveAvatarIndex(7);
    EXPECT_EQ(places.GetAvatarIndex(), 0);
    EXPECT_EQ(places.GetAvatarIndex(), 3);
}

TEST_F(AvatarTest, AFigureIsFilledInBeforeItsPanelIsSeen) {
    const Ref<OmbrinUIAvatar> first = Make(), second = Make(/*isActive=*/false);
    first->ShowPetAvatarEx(3);
    first->SetAvatarProperty(4);
    EXPECT_FLOAT_EQ(Height(*first), -2000);
    int loaded = 0;
    // All of this is asked of an object that is still hidden, and it has to take effect once the
    // object is shown.
    second->ShowPetAvatarEx(3, engine::Delegate<void()>([&] { ++loaded; }));
    second->SetAvatarProperty(4);
    second->GetObject().SetActive(true);
    EXPECT_FLOAT_EQ(Height(*second), -2500) << "it does not stand where another one is";
    // The camera's offset is added to the place of the figure: -2500 + 1 = -2499, and 3 in depth.
    EXPECT_LT(engine::Distance(second->mainAvatar().avatarCamera()->GetTransform().Position(), {0, -2499, 3}), 0.01f);
    m_world.Load();
    EXPECT_EQ(loaded, 1);
    EXPECT_TRUE(second->actorInstance()->actorObj());
    EXPECT_TRUE(PictureOf(*second)->GetTexture());
}

TEST_F(AvatarTest, NothingIsLeftOfAClosedOne) {
    m_world.AnnouncePlayer();
    const auto use = [this] {
        const Ref<OmbrinUIAvatar> avatar = Make();
        avatar->ShowPlayerAvatarEx(1, 5, 10, 1);
        avatar->AddFabaoAvatar(1);
        avatar->SetAvatarProperty(4);
        m_world.Load();
        avatar->ShowPlayerMountAvatar(1, 5, 10, 1);
        m_world.Load();
        EXPECT_TRUE(avatar->Mount()->IsInstanceAttach(avatar->actorInstance()));
        avatar->GetObject().SetActive(false);
        // The picture lets go of its texture as soon as the avatar is hidden, before anything is
        // destroyed.
        EXPECT_FALSE(PictureOf(*avatar)->GetTexture());
        avatar->GetObject().Destroy();
        m_world.Load(2);
        return engine::ObjectWorld::ObjectCount();
    };
    // The first use may leave things behind that are kept for good, so its count is the measure.
    // Anything lost by each use would make the second count larger.
    const std::size_t first = use();
    EXPECT_EQ(use(), first);
    EXPECT_FALSE(Object::Find("FullAvatarCam0"));
    EXPECT_FALSE(Object::Find("MainAvatarLight"));
}

TEST_F(AvatarTest, FingersAndScriptsTurnIt) {
    const Ref<OmbrinUIAvatar> avatar = Make();
    avatar->ShowPetAvatarEx(3);
    m_world.Load();
    const Ref<Common::ActorInstance> pet = avatar->actorInstance();
    const auto yaw = [&] { return pet->GetTransform().LocalEulerAngles().y; };
    avatar->SetAvatarRotate(90, 0);
    EXPECT_NEAR(yaw(), 90, 0.01f);
    // The second argument is the duration in seconds, and 0 turns at once. Five steps of 0.1 cover
    // half of the second, so 90 has come down to 45. Seven more pass the end, where the turn must
    // stop at exactly 0.
    avatar->SetAvatarRotate(0, 1);
    PackageWorld::Step(5, 0.1);
    EXPECT_NEAR(yaw(), 45, 1);
    PackageWorld::Step(7, 0.1);
    EXPECT_NEAR(yaw(), 0, 0.01f) << "to the end of its turn";
    const Ref<Object> picture = PictureOf(*avatar)->GetObject();
    // A drag turns the figure against the finger's direction by one degree per unit, so -30 across
    // gives +30. The movement in height does not matter.
    EventTriggerListener::Get(*picture).onDrag(*picture, {-30, 5});
    EXPECT_NEAR(yaw(), 30, 0.01f);
    // This switch holds back turns asked for by scripts as well as those made by fingers.
    avatar->SetRotate(false);
    avatar->SetAvatarRotate(90, 0);
    EXPECT_NEAR(yaw(), 30, 0.01f);
}

TEST_F(AvatarTest, AFigureIsShownWhenItsPackageHasCome) {
    // The content is read before the bundle is deleted, so that the same bundle can be put back
    // later.
    const std::string package = "prefab/character/prefab/wolf.bundle",
                      path = ResourcePath::persistentBundlePath() + "/" + package,
                      content = engine::ReadFile(path).value();
    std::filesystem::remove(path);
    Common::Resource::ResourceProcessor::s_isPartial = true;
    MiniUpdateController::instance().TakeBack({{.bundleName = "another.bundle"}, {.bundleName = package}});
    const Ref<OmbrinUIAvatar> avatar = Make();
    avatar->ShowPetAvatarEx(3);
    m_world.Load();
    EXPECT_TRUE(avatar->actorInstance()->isFake());
    EXPECT_FALSE(avatar->actorInstance()->actorObj());
    engine::ReplaceFile(path, content);
    // The file has to be in place before the shorter list is announced, because that news is what
    // makes the waiting figure load it.
    MiniUpdateController::instance().TakeBack({{.bundleName = "another.bundle"}});
    m_world.Load();
    EXPECT_TRUE(avatar->actorInstance()->actorObj());
}

TEST_F(AvatarTest, ItsRecordSaysHowItIsSeen) {
    m_world.AddSheet<Common::Config::CfgAvatarInfo>(R"(id: 6 isOpenShadow: true fullPerspectiveCamera { param: 40 })");
    const Ref<OmbrinUIAvatar> avatar = Make();
    avatar->ShowPetAvatarEx(3);
    avatar->SetCameraType("Perspective");
    // An unknown type is ignored, so the perspective camera chosen before remains and takes its
    // field of view of 40 from the record.
    avatar->SetCameraType("round");
    avatar->SetAvatarProperty(6);
    const Ref<engine::Camera> camera = avatar->mainAvatar().avatarCamera();
    EXPECT_FALSE(camera->isOrthographic);
    EXPECT_FLOAT_EQ(camera->fieldOfView, 40);
    EXPECT_TRUE(camera->GetComponent<ShadowRender>());
}

TEST_F(AvatarTest, WhatIsBesideTheFigureGoesWithoutIt) {
    const Ref<OmbrinUIAvatar> avatar = Make();
    avatar->ShowPlayerMountAvatar(1, 5, 10, 1);
    avatar->AddFabaoAvatar(1);
    m_world.Load();
    const Ref<Common::ActorInstance> player = avatar->actorInstance(), mount = avatar->Mount();
    // The mount stands on the avatar's place and carries the player. The weapon is moved aside by
    // the 2 in its record.
    EXPECT_FLOAT_EQ(mount->GetTransform().Position().y, -2000);
    EXPECT_GT(avatar->MagicWeapon()->GetTransform().Position().x, 1);
    avatar->RemoveExtraInstance();
    m_world.Load(2);
    EXPECT_FALSE(mount);
    EXPECT_FALSE(avatar->MagicWeapon());
    ASSERT_TRUE(player);
    // Without the mount the player comes down to the height at which the mount stood.
    EXPECT_FLOAT_EQ(player->GetTransform().Position().y, -2000);

    avatar->ShowFabaoAvatarEx(1);
    const Ref<Common::ActorInstance> other = avatar->actorInstance();
    // Weapon and mount both have the number 1, so the number alone cannot tell whether the wanted
    // figure is there already. Asking for the same mount twice keeps the actor.
    avatar->ShowAvatarByMountID(1);
    const Ref<Common::ActorInstance> alone = avatar->actorInstance();
    EXPECT_NE(alone, other) << "something else had the same number";
    avatar->ShowAvatarByMountID(1);
    EXPECT_TRUE(alone) << "it is there already";
    // A number without a mount clears the figure instead of leaving the old one in view.
    avatar->ShowMountAvatarEx(99);
    EXPECT_FALSE(avatar->actorInstance());
    avatar->ShowPetAvatarEx(3);
    avatar->ShowAvatarByMountID(0);
    EXPECT_FALSE(avatar->actorInstance()) << "no mount is not the pet";
}

}

/*
 * Checks what goes along with a character: mounts, passengers, pets and magic weapons. Tests add
 * the config sheets they need to an EntityWorld before they announce the entities that use them,
 * change something through a module or the entity, and let m_world.Pass run the time in which
 * bodies appear and pets walk. Then they look at bodies, attachments and positions. Several of
 * them undo a change or remove an entity, to see that nothing of the old state is left over and
 * nothing is lost that should last.
 */
#include "client/characters/actors/CharacterInstance.h"
#include "client/characters/effects/FxManager.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/kinds/PetEntity.h"
#include "client/entities/manager/EntitiesForCore.h"
#include "client/entities/manager/EntityPoolManager.h"
#include "client/entities/manager/EntityVisibilityManager.h"
#include "client/entities/manager/UserPetManager.h"
#include "client/entities/modules/LogicUserPetAIState.h"
#include "client/entities/modules/MagicWeaponModule.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/MoveModule.h"
#include "schema/config/client_setting.pb.h"
#include "schema/config/effect.pb.h"
#include "schema/config/fabao.pb.h"
#include "schema/config/mount.pb.h"
#include "schema/config/pet.pb.h"
#include "tests/support/entities/EntityWorld.h"

namespace Ombrin {

using namespace Common::Config;
using engine::Vector3;

class CompanionsTest : public testing::Test {
protected:
    CompanionsTest() {
        m_world.SetConfig<CfgPetConfig>("pet_config", R"(max_follow_dis: 20 min_follow_dis: 2 force_follow_dis: 6
            follow_offset: 1 patrol_radius: 3 patrol_interal_min: 1 patrol_interal_max: 2)");
    }

    EntityWorld m_world;
};

TEST_F(CompanionsTest, SomeSeatsLieElsewhereForSomeNumbersOfRiders) {
    CfgMountSeatInfo seats;
    CfgMountSeat& second = *seats.add_seat();
    second.set_seat_id(2);
    second.set_stick_bone("back");
    second.add_show_info()->set_ride_role_num(3);
    second.mutable_show_info(0)->set_stick_bone("tail");
    // A seat's show_info counts only for its exact number of riders: with 3 the bone is "tail",
    // with 2 it falls back to the seat's own, "back".
    EXPECT_EQ(MountModule::SeatBone(seats, 2, 3), "tail");
    EXPECT_EQ(MountModule::SeatBone(seats, 2, 2), "back");
    EXPECT_EQ(MountModule::SeatBone(seats, 4, 2), "");
}

TEST_F(CompanionsTest, ARiderSitsOnHisMountAndKeepsHisSize) {
    m_world.AddSheet<CfgMountSheet>(
        R"(id: 1 move_speed: 9000 client_info { prefab_name: "wolf" scale: 2 ride_type: 3 })");
    NPCEntity* const rider = m_world.AnnounceWolf(5);
    m_world.Pass(0.5);
    // Held from before the ride, so that the checks below can tell whether this same body sits on
    // the mount and whether it outlives the mount.
    const engine::Ref<Common::ActorInstance> body = rider->entityDisplay().ActorInstance();
    rider->mountModule().SetRiding(1);
    m_world.Pass(0.5);
    ASSERT_TRUE(rider->isRealRiding());
    // The sheet gives the speed in thousandths, so 9000 becomes 9 units a second.
    EXPECT_FLOAT_EQ(rider->moveModule().GetMoveSpeed(), 9);
    EXPECT_EQ(rider->RideType(), 3);
    EXPECT_TRUE(rider->mountModule().mountInstance()->IsInstanceAttach(body));
    // For a mount of scale 2 the factor is 1 / 2, which cancels the mount's size for the rider.
    EXPECT_FLOAT_EQ(rider->mountModule().GetMountScale(), 0.5f);

    rider->mountModule().SetRiding(0);
    m_world.Pass(0.1);
    EXPECT_FALSE(rider->isRiding());
    EXPECT_TRUE(body) << "the rider stays when the mount goes";
    EXPECT_FALSE(rider->mountModule().mountInstance());
}

TEST_F(CompanionsTest, AGiantStaysAGiantInTheSaddle) {
    m_world.AddSheet<CfgMountSheet>(R"(id: 1 client_info { prefab_name: "wolf" scale: 1 })");
    m_world.AddSheet<CfgCreatureArtSheet>(R"(id: 21 prefab_name: "wolf" scale: 3)");
    m_world.AddSheet<CfgCreatureSheet>("id: 3 creature_type: 2 client_info { art_id: 21 }");
    // The mount_id puts the giant in the saddle from the start, without a call of SetRiding.
    auto* const giant = m_world.Announce<NPCEntity>(5, EEntityType::NPC, "sheet_id: 3 mount_id: 1");
    m_world.Pass(0.5);
    const engine::Transform& body = giant->entityDisplay().ActorInstance()->actorObj()->GetTransform();
    ASSERT_TRUE(giant->isRiding());
    // The mount has scale 1, so the 3 of the art sheet must come through unchanged. After he gets
    // off it is read again at once, with no time for a late correction.
    EXPECT_EQ(body.LocalScale(), Vector3(3));
    giant->mountModule().SetRiding(0);
    EXPECT_EQ(body.LocalScale(), Vector3(3));
}

TEST_F(CompanionsTest, ThePlayersPetRunsAfterHimAndStrollsAroundHim) {
    m_world.AddSheet<CfgPetSheet>(R"(id: 3 pet_client { prefab_name: "wolf" })");
    m_world.AnnounceUser();
    auto* const pet = m_world.Announce<UserPetEntity>(
        6, EEntityType::Pet,
        engine::Format("owner_id: {0} pet_main_data {{ pet_sheet_id: 3 owner_role_id: 7 }} pos {{ x: 10 }}",
                       EntityWorld::User));
    ASSERT_TRUE(pet);
    pet->moveModule().moveSpeed = 5;
    m_world.Pass(3);
    // At 5 units a second, 3 seconds are ample for the 10 units to the player at 0. From then on
    // the pet strolls, so only bounds are checked; the later one is force_follow_dis, 6.
    EXPECT_LT(pet->position().x, 5);
    m_world.Pass(5);
    EXPECT_LT(engine::Length(pet->position()), 6);
    EXPECT_TRUE(pet->entityDisplay().isReady());

    // Never on top of him.
    const Vector3 near = LogicUserPetAIState::PatrolPoint({1, 0, 1}, {0.01f, 0, -0.01f}, 3);
    // The offsets 0.01 and -0.01 are widened to 0.5 and -0.5, keeping their signs, so 1 + 0.5 =
    // 1.5 and 1 - 0.5 = 0.5.
    EXPECT_EQ(near, Vector3(1.5f, 0, 0.5f));
}

// Others would see it walk on over the water.
TEST_F(CompanionsTest, APetStandsAtTheEdgeWhereItCannotFollow) {
    m_world.AnnounceUser()->ForceSetPostion({70, 0, 0});
    auto* const pet = m_world.Announce<UserPetEntity>(
        6, EEntityType::Pet,
        engine::Format("owner_id: {0} pet_main_data {{ owner_role_id: 7 }} pos {{ x: 55 }}", EntityWorld::User));
    pet->moveModule().moveSpeed = 5;
    m_world.Pass(0.5);
    EXPECT_TRUE(pet->moveModule().IsClientMoving());
    m_world.Pass(2);
    // In 2.5 seconds at 5 units a second it could have come from 55 to 67.5, so it is the edge
    // near 60 that stops it and not a lack of time.
    EXPECT_NEAR(pet->position().x, 60, 1);
    EXPECT_FALSE(pet->moveModule().IsClientMoving());
}

TEST_F(CompanionsTest, APetForgetsWhereItStrolledInItsLastLife) {
    EntityPoolManager::s_UsePool = true;
    UserEntity* const user = m_world.AnnounceUser();
    // The same id lives twice, near 0 and near 30. A goal left over from the first life would draw
    // the second pet away from 31.
    for (const float x : {0.0f, 30.0f}) {
        user->ForceSetPostion({x, 0, 0});
        auto* const pet = m_world.Announce<UserPetEntity>(
            6, EEntityType::Pet,
            engine::Format("owner_id: {0} pet_main_data {{ owner_role_id: 7 }} pos {{ x: {1} }}", EntityWorld::User,
                           x + 1));
        pet->moveModule().moveSpeed = 5;
        // These 0.8 seconds are less than patrol_interal_min, 1, and the pet stands 1 unit off,
        // within min_follow_dis, so it has no reason to move yet.
        m_world.Pass(0.8);
        EXPECT_NEAR(pet->position().x, x + 1, 0.1f);
        m_world.entities().RemoveEntity(6);
        m_world.Pass(0.1);
    }
}

TEST_F(CompanionsTest, APetKeepsItsEffectsWhenItLooksDifferent) {
    using namespace Common;
    InstallEntities();
    for (const char* const pet : {"id: 3", "id: 4"})
        m_world.AddSheet<CfgPetSheet>(std::string(pet) + R"( pet_client { prefab_name: "wolf" })");
    m_world.AddSheet<ConfAnimationFxSet>(R"(id: 7 effect_list { fx_Name: "glow" fx_RepeatMode: 1 })");
    m_world.AnnounceUser();
    auto* const pet = m_world.Announce<PetEntity>(8, EEntityType::Pet, "pet_main_data { pet_sheet_id: 3 }");
    // Lets half a second pass before it counts, so that an effect has time to start or to vanish.
    const auto glows = [&] {
        m_world.Pass(0.5);
        return FxManager::GetInstance().GetParticleCount(EFxType::EFx_PlayerPet, EFxStateType::EFxState_All) > 0;
    };
    // No pet effect may be there beforehand, or the later counts would prove nothing about effect
    // 7.
    EXPECT_FALSE(glows());
    pet->AddAttachFx(7);
    EXPECT_TRUE(glows());
    // The effect is not added again after the pet turns to the other sheet, so it has to pass over
    // to the new look by itself.
    pet->BuildPet(4);
    EXPECT_TRUE(glows());
}

// Its player comes and goes, and the settings are changed while he is away.
TEST_F(CompanionsTest, APetIsSeenWithItsPlayerUnlessNobodyWantsToSeePets) {
    // Has to agree with the owner_id written in the pet's text below.
    constexpr std::int32_t Player = 60;
    m_world.SetConfig<CfgClientSettingConfig>("client_setting", "opt_setting { show_dis: 10 delta_dis: 5 }");
    m_world.AddSheet<CfgPetSheet>(R"(id: 3 pet_client { prefab_name: "wolf" })");
    m_world.AnnounceUser();
    EntityVisibilityManager::OnChangeSceneInit();
    auto* const player = m_world.Announce<PlayerEntity>(Player, EEntityType::Player, "pos { x: 3 }");
    auto* const pet = m_world.Announce<PetEntity>(
        8, EEntityType::Pet, "owner_id: 60 pet_main_data { pet_sheet_id: 3 owner_role_id: 9 } pos { x: 3 }");
    // Pet and player are moved together, so that the distance of the one never contradicts that of
    // the other.
    const auto standAt = [&](float x) {
        player->OnlySetPosition({x, 0, 0});
        pet->OnlySetPosition({x, 0, 0});
    };
    const auto wantPets = [&](bool isWanted) { m_world.entities().SetCanShowPet(isWanted); };
    // The steps build on each other and cannot be reordered: the place and the setting that one
    // leaves are where the next begins. At "pets there" the setting is on again, but both stand at
    // 30, beyond 10 + 5, so the pet stays unseen until they are back at 3.
    const struct {
        const char* what;
        std::function<void()> act;
        bool isSeen;
    } steps[] = {{"at first", [] {}, true},
                 {"no pets", [&] { wantPets(false); }, false},
                 {"pets", [&] { wantPets(true); }, true},
                 {"far away", [&] { standAt(30); }, false},
                 {"no pets there", [&] { wantPets(false); }, false},
                 {"pets there", [&] { wantPets(true); }, false},
                 {"and back", [&] { standAt(3); }, true}};
    for (const auto& [what, act, isSeen] : steps) {
        act();
        m_world.Pass(1);
        EXPECT_EQ(pet->entityDisplay().ActorInstance()->actorObj()->IsActive(), isSeen) << what;
    }
    wantPets(false);
    standAt(30);
    m_world.Pass(1);
    standAt(3);
    // Looks every 0.05 seconds for one second, because a pet that is shown briefly and hidden
    // again would pass a single look at the end.
    for (int frame = 0; frame < 20; ++frame) {
        m_world.Pass(0.05);
        EXPECT_FALSE(pet->entityDisplay().ActorInstance()->actorObj()->IsActive()) << "not even for a moment";
    }
}

TEST_F(CompanionsTest, AfterAShowThePetIsWhereItWas) {
    m_world.AnnounceUser("pos { x: 10 }");
    auto* const pet = m_world.Announce<UserPetEntity>(
        6, EEntityType::Pet,
        engine::Format("owner_id: {0} pet_main_data {{ owner_role_id: 7 }} pos {{ x: 11 }}", EntityWorld::User));
    pet->moveModule().moveSpeed = 5;
    pet->PlayPartnerAction(/*state=*/1, /*seconds=*/0.5f);
    // The show holds up the pet's AI: its state is 0 during the 0.5 seconds and 1 once they are
    // over.
    EXPECT_EQ(UserPetManager::GetInstance().aiState(), 0);
    m_world.Pass(0.8);
    EXPECT_EQ(UserPetManager::GetInstance().aiState(), 1);
    EXPECT_TRUE(m_world.lua().Heard("CallMethodFromCS.GetPetSpeed()"));
    // One unit from the player and with no stroll due yet, the pet has no cause of its own to
    // move, so a shift would come from the show.
    EXPECT_EQ(pet->position(), Vector3(11, 0, 0));
}

TEST_F(CompanionsTest, WhatWasPutAsideComesBackAsItWas) {
    using namespace Common;
    InstallEntities();
    m_world.AddSheet<ConfAnimationFxSet>(R"(id: 7 effect_list { fx_Name: "glow" fx_RepeatMode: 1 })");
    m_world.AddSheet<CfgFabaoSheet>(R"(id: 1 client_info { prefab_name: "wolf" scale: 1 afx_id: 7 })");
    m_world.AddSheet<CfgMountSheet>(R"(id: 2 client_info { prefab_name: "wolf" scale: 1 attach_fx_id: 7 })");
    // With both caches on, a companion that is put aside is kept for later, which the comparison
    // of bodies below relies on.
    m_world.entities().fabaoCacheSwtich = m_world.entities().mountCacheSwtich = true;
    const engine::Ref<UserEntity> user = m_world.AnnounceDressedUser();
    m_world.Pass(0.5);
    // Pairs the way to call up a companion or put it aside, where id 0 stands for none, with the
    // kind under which its effect is listed.
    const struct {
        std::function<void(bool)> show;
        EFxType glow;
    } companions[] = {{[&](bool on) { user->magicWeaponModule()->ChangeMagicWeapon(on ? 1 : 0); }, EFxType::EFx_User},
                      {[&](bool on) { user->mountModule().SetRiding(on ? 2 : 0); }, EFxType::EFx_UserMount}};
    for (const auto& [show, glow] : companions) {
        // Names show in the capture because it is a structured binding, which a lambda could not
        // capture directly before C++20.
        const auto bodies = [&, &show = show](bool on) {
            show(on);
            m_world.Pass(0.5);
            return engine::Object::FindComponents<CharacterInstance>();
        };
        // The two bodies are the player's own and the companion's.
        const auto before = bodies(true);
        EXPECT_EQ(before.size(), 2);
        bodies(false);
        // Equal lists mean that the very same bodies are back, not new ones that look alike.
        EXPECT_EQ(bodies(true), before);
        // Exactly one: the effect must return with its companion, and an earlier one must not
        // linger beside it.
        EXPECT_EQ(FxManager::GetInstance().GetFxInstanceList(glow).size(), 1);
        // Put aside again, or the next companion would be counted as a third body.
        bodies(false);
    }
}

TEST_F(CompanionsTest, WhoRodeAlongBelongsToNobodyAfterwards) {
    constexpr std::int32_t First = 5, Second = 6, Passenger = 7;
    m_world.AddSheet<CfgMountSheet>(R"(id: 1 client_info { prefab_name: "wolf" })");
    NPCEntity* const first = m_world.AnnounceWolf(First);
    NPCEntity* const second = m_world.AnnounceWolf(Second);
    engine::Ref<NPCEntity> passenger = m_world.AnnounceWolf(Passenger);
    m_world.Pass(0.5);
    // Captures passenger by reference, so once he is announced anew it asks about his new body. If
    // the driver has no mount the answer is no.
    const auto isWith = [&](const NPCEntity* driver) {
        const auto mount = driver->mountModule().mountInstance();
        return mount && mount->IsInstanceAttach(passenger->entityDisplay().ActorInstance());
    };
    first->mountModule().SetRiding(1);
    second->mountModule().SetRiding(1);
    passenger->mountModule().RideWith(First, "Hand");
    // Riding with a second driver is enough to leave the first; no LeaveDriver comes in between.
    passenger->mountModule().RideWith(Second, "Hand");
    EXPECT_FALSE(isWith(first));
    EXPECT_TRUE(isWith(second));

    // The second driver is on foot when the passenger vanishes, so only a remembered id could
    // bring him back. The new wolf takes the same id to bring that to light.
    second->mountModule().SetRiding(0);
    m_world.entities().RemoveEntity(Passenger);
    passenger = m_world.AnnounceWolf(Passenger);
    m_world.Pass(0.5);
    for (NPCEntity* const driver : {first, second}) {
        // A driver who mounts takes his passengers up again, so getting off and on shows whether a
        // bond is left.
        driver->mountModule().SetRiding(0);
        driver->mountModule().SetRiding(1);
        EXPECT_FALSE(isWith(driver)) << "he has been away";
    }
}

TEST_F(CompanionsTest, WhoRidesAlongGetsOffWithTheDriverAndOnAgain) {
    constexpr std::int32_t Driver = 5, Passenger = 6;
    m_world.AddSheet<CfgMountSheet>(
        R"(id: 1 client_info { prefab_name: "wolf" ride_type: 3 head_height: 4 scale: 2 })");
    NPCEntity* const driver = m_world.AnnounceWolf(Driver, "pos { x: 3 }");
    NPCEntity* const passenger = m_world.AnnounceWolf(Passenger);
    m_world.Pass(0.5);
    passenger->mountModule().RideWith(Driver, "Hand");
    EXPECT_FALSE(passenger->isRiding()) << "there is no mount";
    driver->mountModule().SetRiding(1);
    passenger->mountModule().RideWith(Driver, "Hand");
    m_world.Pass(0.5);
    const engine::Ref<Common::ActorInstance> body = passenger->entityDisplay().ActorInstance();
    const auto isSeated = [&] {
        const auto mount = driver->mountModule().mountInstance();
        return mount && mount->IsInstanceAttach(body);
    };
    EXPECT_TRUE(isSeated());
    EXPECT_EQ(passenger->RideType(), 3);
    // The head_height of the sheet counts as it stands; the scale of 2 does not turn it into 8.
    EXPECT_FLOAT_EQ(passenger->GetHeadPosition().y, 4);

    // Getting off brings the passenger down too and puts him where the driver stands, at x 3, but
    // the bond remains: when the driver mounts again he is seated without a new RideWith.
    driver->mountModule().SetRiding(0);
    EXPECT_FALSE(passenger->isRiding());
    EXPECT_EQ(body->GetTransform().Position(), Vector3(3, 0, 0)) << "beside the driver";
    driver->mountModule().SetRiding(1);
    EXPECT_TRUE(isSeated());

    // Unlike the driver's getting off, LeaveDriver ends the bond itself, so the next mount comes
    // without him.
    passenger->mountModule().LeaveDriver();
    driver->mountModule().SetRiding(0);
    driver->mountModule().SetRiding(1);
    EXPECT_FALSE(isSeated()) << "he has got off for good";

    passenger->mountModule().RideWith(Driver, "Hand");
    driver->mountModule().SetRiding(0);
    // Here there is no mount to climb down from, so the bond has to be dropped even though no seat
    // is given up.
    passenger->mountModule().LeaveDriver();
    driver->mountModule().SetRiding(1);
    EXPECT_FALSE(isSeated()) << "also when the driver was on foot";

    passenger->mountModule().RideWith(Driver, "Hand");
    // The driver goes while mounted, with the passenger's body attached to the mount. It must be
    // taken off first, or it would go with its parent.
    EntityManager::GetInstance().RemoveEntity(Driver);
    ASSERT_TRUE(body);
    EXPECT_TRUE(body->GetObject().IsActiveInScene()) << "he stays when the driver goes";
    EXPECT_FALSE(passenger->isRiding());
}

}

/*
 * Checks which body a player shows and what stays with him when that body changes. Clothes,
 * creature forms and weapons come from config sheets and small bundles written into the test
 * world, and are then changed through the entity's own methods. Bodies and effects need time to
 * appear, so the tests let the world pass before they look. A creature form lies over the player's
 * own body, which is kept and switched off until he turns back.
 */
#include "client/characters/actors/CharacterInstance.h"
#include "client/characters/effects/FxManager.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntitiesForCore.h"
#include "engine/graphics/Shader.h"
#include "schema/config/client_setting.pb.h"
#include "schema/config/effect.pb.h"
#include "schema/config/fashion.pb.h"
#include "schema/config/model.pb.h"
#include "schema/config/player_template.pb.h"
#include "schema/config/shenbing.pb.h"
#include "schema/config/zone_effect.pb.h"
#include "tests/support/entities/EntityWorld.h"

namespace Ombrin {

using engine::Ref;

class PlayerAppearanceTest : public testing::Test {
protected:
    // A weapon id of 0 leaves the hand empty; Coat is the id of the fashion sheet that MakeCoat
    // adds.
    static constexpr std::int32_t NoWeapon = 0, Coat = 11;

    // With buttons that are seen from near.
    void MakeCoat() {
        using namespace Common::Config;
        m_world.AddSheet<CfgFashionSheet>(
            R"(id: 11 base_info { fashion_pos: 1 } client_info { model_info { occupation: 1 model_id: 101 } })");
        m_world.AddSheet<CfgModelSheet>(R"(id: 101 mesh: "coat" mesh_mid: "robe")");
        // Just this mesh is given a button, and the middle-distance mesh of the model is the robe.
        // Finding a button therefore proves both that the coat is worn and that its near mesh was
        // taken.
        m_world.Write(
            "prefab/character/mesh/coat.bundle",
            {{"coat.object", R"({"components":[{"type":"engine.MeshRenderer"}],"children":[{"name":"button"}]})"}});
    }
    // Lets a second pass first, so that a change of clothes made just before has reached the
    // figure. Each call therefore moves the world on.
    bool HasButton(const BaseEntity& player) {
        m_world.Pass(1);
        return static_cast<bool>(
            player.entityDisplay().ActorInstance()->actorObj()->GetTransform().Find("body/button"));
    }

    EntityWorld m_world;
};

TEST_F(PlayerAppearanceTest, APlayerStandsThereInHisClothesAndTakesACreaturesFormForAWhile) {
    UserEntity* const user = m_world.AnnounceDressedUser("pos { x: 3 }");
    // Kept by reference, because after the change the display hands out the creature's instance
    // and this one could not be reached through it.
    const Ref<Common::ActorInstance> own = user->entityDisplay().ActorInstance();
    ASSERT_TRUE(own);
    m_world.Pass(1);
    EXPECT_TRUE(own->actorObj());
    EXPECT_EQ(own->m_EntityID, EntityWorld::User);
    EXPECT_FLOAT_EQ(own->GetTransform().Position().x, 3);

    user->Transform2Npc(EntityWorld::Wolf, 0);
    // A second change on top of the first must not take the creature for his own body: a single
    // revert has to bring back the very instance he began with.
    user->Transform2Npc(EntityWorld::Wolf, 0);
    EXPECT_TRUE(user->IsTransform());
    EXPECT_FALSE(user->entityDisplay().ActorInstance() == own);
    // His own body is not destroyed but switched off, and comes back as the same object.
    EXPECT_FALSE(own->GetObject().IsActive());

    user->RevertTransform();
    EXPECT_FALSE(user->IsTransform());
    EXPECT_TRUE(user->entityDisplay().ActorInstance() == own);
    EXPECT_TRUE(own->GetObject().IsActive());
}

TEST_F(PlayerAppearanceTest, WhatHangsOnThePlayerOutlastsACreaturesForms) {
    using namespace Common;
    InstallEntities();
    UserEntity* const user = m_world.AnnounceDressedUser();
    for (const int set : {7, 8}) {
        m_world.AddSheet<Config::ConfAnimationFxSet>(
            engine::Format(R"(id: {0} effect_list {{ fx_Name: "spark" fx_RepeatMode: 1 }})", set));
    }
    // Gives the effects 0.3 seconds to start or stop before it counts them.
    const auto shown = [&] {
        m_world.Pass(0.3);
        return FxManager::GetInstance().GetParticleCount(EFxType::EFx_User, EFxStateType::EFxState_All);
    };
    user->AddAttachFx(7);
    EXPECT_EQ(shown(), 1);
    user->Transform2Npc(EntityWorld::Wolf, 0);
    // Effect 7 hangs on his own body and is not seen while the wolf stands in for it.
    EXPECT_EQ(shown(), 0);
    user->AddAttachFx(8);
    EXPECT_EQ(shown(), 1);
    user->Transform2Npc(EntityWorld::Wolf, 0);
    user->RevertTransform();
    // Effect 8 was added to the wolf and 7 to the man. Both are remembered by the player, so after
    // another wolf and the way back the count is 2.
    EXPECT_EQ(shown(), 2);
}

// Grey, ripples under his steps and the circle of the player's target: whatever body he has.
TEST_F(PlayerAppearanceTest, WhatHoldsForHimIsSeenOnEachOfHisBodies) {
    using namespace Common;
    constexpr std::int32_t Other = 5;
    InstallEntities();
    const std::string cloth = R"({"type":"engine.Material","fields":{"shader":"Scene/Character"}})";
    // The robe and the wolf get the same build: an animator to run with and a renderer whose
    // material can turn grey. Without these a body could not show what the test looks for.
    const std::string figure = R"({"components":[{"type":"engine.Animator"},
        {"type":"engine.MeshRenderer","fields":{"materials":[":cloth"]}}]})";
    m_world.Write("prefab/character/mesh/robe.bundle", {{"robe.object", figure}, {"cloth.data", cloth}});
    m_world.Write("prefab/character/prefab/wolf.bundle", {{"wolf.object", figure}, {"cloth.data", cloth}});
    m_world.AddSheet<Config::ConfEffect>(R"(id: 5 fx_Name: "circle" fx_RepeatMode: 1)");
    m_world.AddSheet<Config::ConfEffect>(R"(id: 6 fx_Name: "ripple" fx_RepeatMode: 1)");
    // The ripple is tied to the animation named "run", which is why look has to play it.
    m_world.AddSheet<Config::CfgZoneStateEffect>(R"(id: 1 state_effect {
        name: "run" eventStartTime: 3 eventLoopInterval: 6 zone { name: "Untagged" effect_id: 6 } })");
    // Friend and enemy share one circle, so the result does not depend on how the two players
    // stand to each other.
    m_world.SetConfig<Config::CfgClientSettingConfig>("client_setting",
                                                      "common { enemy_circle_id: 5 friend_circle_id: 5 }");
    m_world.AnnounceDressedUser();
    m_world.SetConfig<Config::CfgPlayerTempleteConfig>("role_templete_cfg", R"(
        player_info { style: 1 default_weapon_occ: 1 zone_effect_id: 1 ani_info { name: "stand" }
                      gender_info { weapon_occu: 1 bone: "hero" animator: "hero" } }
        born_fashions { fashion { id: 10 } })");
    const char* const clothes = "role_main_data { role_id: 8 occup_type: 1 } fashion_view { show_data { id: 10 } }";
    // Sums up in words what can be seen of a player. The body is asked for anew each time, since a
    // change may have replaced it, and is then made to run for a second. The effects are counted
    // over the whole FxManager and not for this player, so nobody else may cause any of these
    // kinds while it looks.
    const auto look = [&](PlayerEntity& player) {
        m_world.Pass(1);
        const Ref<ActorInstance> body = player.entityDisplay().ActorInstance();
        body->PlayAnimation("run", {.restart = true});
        m_world.Pass(1);
        std::string seen;
        for (const auto& renderer : body->actorObj()->GetComponentsInChildren<engine::Renderer>()) {
            // Assigned and not added, so several grey renderers still give the word once.
            if (renderer->Overrides().Get<float>("_GrayFactor") > 0)
                seen = "grey ";
        }
        const FxManager& effects = FxManager::GetInstance();
        for (const auto& [type, name] :
             {std::pair(EFxType::EFx_Static, "ripples "), {EFxType::EFx_Player, "circle "}}) {
            if (effects.GetParticleCount(type, EFxStateType::EFxState_All) > 0)
                seen += name;
        }
        return seen;
    };
    // The steps build on each other and have to run in this order: the last one takes back the
    // wolf's form that the third put on.
    const std::pair<const char*, std::function<void(PlayerEntity&)>> changes[] = {
        {"at first", [](PlayerEntity&) {}},
        {"in other clothes", [](PlayerEntity& he) { he.ChangeFashion(he.playerFashionShow()); }},
        {"as a wolf", [](PlayerEntity& he) { he.Transform2Npc(EntityWorld::Wolf, 0); }},
        {"himself again", [](PlayerEntity& he) { he.RevertTransform(); }}};

    // He is removed and announced again under the same id, and the second life must show the
    // ripples just as the first did.
    for (int life = 0; life < 2; ++life) {
        auto* const user = m_world.Announce<UserEntity>(EntityWorld::User, EEntityType::User, clothes);
        for (const auto& [when, change] : changes) {
            change(*user);
            EXPECT_EQ(look(*user), "ripples ") << when << " in life " << life;
        }
        m_world.entities().RemoveEntity(EntityWorld::User);
        m_world.Pass(2);
    }
    m_world.AnnounceUser();
    auto* const other = m_world.Announce<PlayerEntity>(Other, EEntityType::Player, clothes);
    m_world.Pass(1);
    UserTargetMgr::GetInstance().SetTargetForUserEntity(Other);
    for (const auto& [when, change] : changes) {
        change(*other);
        // He runs like the user did but leaves no ripples, as those belong to the user alone.
        EXPECT_EQ(look(*other), "circle ") << when;
    }
    m_world.entities().RemoveEntity(Other);
    // The new player has the id of the former target but was not chosen himself, so no circle is
    // expected; state 1 makes him dead from the start.
    auto* const dead = m_world.Announce<PlayerEntity>(Other, EEntityType::Player, std::string(clothes) + " state: 1");
    for (const auto& [when, change] : changes) {
        change(*dead);
        EXPECT_EQ(look(*dead), "grey ") << when;
    }
    dead->SetEntityState(EEntityStateType::EEntityState_Normal);
    // Back to life he loses the grey, also on a body that has been through all the changes.
    EXPECT_EQ(look(*dead), "");
}

TEST_F(PlayerAppearanceTest, WhoDislikesHisClothesSeesThoseThatEverybodyBeganWith) {
    MakeCoat();
    UserEntity* const user = m_world.AnnounceDressedUser();
    EXPECT_FALSE(HasButton(*user));
    user->ChangeFashion(NoWeapon, Coat);
    EXPECT_TRUE(HasButton(*user));
    // The switch changes a player who is already dressed, without his putting on anything new.
    m_world.entities().SetDisableUserFashion(true);
    EXPECT_FALSE(HasButton(*user));
    // What he puts on meanwhile is stored but not shown; it appears when the switch goes back.
    user->ChangeFashion(NoWeapon, Coat);
    EXPECT_FALSE(HasButton(*user)) << "nor those that he puts on meanwhile";
    m_world.entities().SetDisableUserFashion(false);
    EXPECT_TRUE(HasButton(*user));
}

TEST_F(PlayerAppearanceTest, AWeaponStopsGlowingForAWhile) {
    using namespace Common;
    m_world.Write("prefab/fx/spark.bundle", {{"spark.object", "{}"}});
    // The weapon names effect 5 in its fx_list, so wearing it is enough to start the spark.
    m_world.AddSheet<Config::CfgShenbing>(R"(id: 1 occu: 1 client { prefab: "sword" fx_list: 5 })");
    m_world.AddSheet<Config::ConfEffect>(R"(id: 5 fx_Name: "spark" fx_StickMode: 1 fx_RepeatMode: 1)");
    UserEntity* const user = m_world.AnnounceDressedUser();
    user->ChangeWeapon(1);
    m_world.Pass(1);
    // The list is taken once and used for both looks: the effect is hidden and shown again as the
    // same instance, not ended and started anew.
    const auto glowing = FxManager::GetInstance().GetFxInstanceList(EFxType::EFx_User);
    ASSERT_EQ(glowing.size(), 1u);
    for (const bool isShown : {false, true}) {
        user->ShowWeaponEffects(isShown);
        EXPECT_EQ(glowing[0]->GetObject().IsActive(), isShown);
    }
}

TEST_F(PlayerAppearanceTest, WithoutClothesThereIsNobodyToSee) {
    EXPECT_FALSE(m_world.AnnounceUser()->entityDisplay().isReady());
}

TEST_F(PlayerAppearanceTest, WhoWearsNothingHasABodyAllTheSame) {
    m_world.AnnounceDressedUser();
    // The fashion_view is there but empty, and that is enough for a body. His occupation is given,
    // the clothes are not.
    const auto* const naked =
        m_world.Announce<PlayerEntity>(5, EEntityType::Player, "role_main_data { occup_type: 1 } fashion_view {}");
    EXPECT_TRUE(naked->entityDisplay().isReady());
}

TEST_F(PlayerAppearanceTest, ACopyForATalkHasAnIdOfItsOwn) {
    MakeCoat();
    UserEntity* const user = m_world.AnnounceDressedUser();
    user->ChangeFashion(NoWeapon, Coat);
    const BaseEntity* const copy = user->CloneDialogEntity();
    ASSERT_TRUE(copy);
    // The copy lives beside the original, so it needs another id. The shift is fixed: an id of 7
    // would give -49999993.
    EXPECT_EQ(copy->entityID(), EntityWorld::User - 50'000'000);
    EXPECT_EQ(copy->entityType(), EEntityType::Dialog_Player);
    EXPECT_TRUE(HasButton(*copy)) << "it is seen from near";
}

}

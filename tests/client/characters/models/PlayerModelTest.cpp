/*
 * Checks how a player's figure is put together from weapon, fashion and device level. The fixture
 * writes small config tables that point to each other: a fashion leads to a model and its glow, a
 * weapon to its prefabs and its spark. PlayerInstanceUtils reads them to create or change an
 * instance, and the tests then compare the names of its parts and of the effects now running.
 * Parts and effects are there only after the world has loaded.
 */
#include <gmock/gmock.h>

#include "client/characters/effects/FxManager.h"
#include "client/characters/graphics/DevicesLevel.h"
#include "client/characters/models/PlayerInstanceUtils.h"
#include "client/characters/models/ShenbingAttachManager.h"
#include "schema/config/effect.pb.h"
#include "schema/config/player_template.pb.h"
#include "tests/support/characters/FigureWorld.h"
#include "tests/support/config/ConfigTexts.h"

namespace Ombrin::Common {

using namespace Config;
using engine::Ref;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

class PlayerModelTest : public testing::Test {
protected:
    static constexpr int Robe = 10, WeaponFashion = 11;
    static constexpr int Sword = 1, Lamps = 2, UnknownWeapon = 99;

    PlayerModelTest() {
        m_world.WriteObject("prefab/fx/spark.bundle");
        m_world.WriteObject("prefab/fx/glow.bundle");
        m_world.Start();
        m_config.Named<CfgPlayerTempleteConfig>("role_templete_cfg", R"(player_info { style: 1 default_weapon_occ: 1
            gender_info { weapon_occu: 1 bone: "hero" animator: "hero" }
            gender_info { weapon_occu: 2 bone: "giant" animator: "hero" }
            ani_info { name: "stand" } ani_info { name: "run" } ani_info { name: "stand" } })");
        // Weapons of occu 2 hang on bones instead of being part of the model. Three bones are
        // listed but weapon 2 has two prefabs, so only two lamps are made.
        m_config.Named<CfgShenbingAttachConfig>("shenbing_attach", R"(attach { occu: 2 is_attach: true
            normal { stickbone: "Hand" } normal { stickbone: "Bip001 Pelvis" } normal { stickbone: "Hand" } })");
        m_config.Sheet<CfgFashionSheet>(R"(id: 10 base_info { fashion_pos: 1 }
            client_info { model_info { occupation: 1 model_id: 100 attach_fx_id: 7 } })");
        m_config.Sheet<CfgFashionSheet>("id: 11 base_info { fashion_pos: 0 }");
        m_config.Sheet<CfgModelSheet>(R"(id: 100 mesh: "robe" mesh_mid: "coat")");
        m_config.Sheet<CfgShenbing>(R"(id: 1 occu: 1 client { prefab: "sword" fx_list: 5 })");
        m_config.Sheet<CfgShenbing>(R"(id: 2 occu: 2 client { prefab: "lamp" prefab: "lamp" xp_fx_list: 5 })");
        m_config.Sheet<ConfEffect>(R"(id: 5 fx_Name: "spark" fx_StickMode: 1 fx_RepeatMode: 1)");
        m_config.Sheet<ConfAnimationFxSet>(R"(id: 7 effect_list { fx_Name: "glow" fx_StickMode: 1 fx_RepeatMode: 1 })");
        m_config.Open();
    }
    Ref<CharacterInstance> Make(int weapon, const PlayerInstanceOtherData& options = {}) {
        const auto made = PlayerInstanceUtils::CreateInstance(weapon, 1, Robe, options);
        m_world.Load();
        return made;
    }
    static std::vector<std::string> Parts(const Ref<CharacterInstance>& actor) {
        std::vector<std::string> names;
        // Cuts the name at the first bracket. Without one, find returns npos and substr keeps the
        // whole name.
        for (const Ref<engine::Transform>& child : actor->actorObj()->GetTransform().Children())
            names.push_back(child->GetObject().Name().substr(0, child->GetObject().Name().find('(')));
        return names;
    }
    static std::vector<std::string> Effects(EFxType type) {
        std::vector<std::string> names;
        for (const Ref<FxInstance>& effect : FxManager::GetInstance().GetFxInstanceList(type))
            names.push_back(effect->Key());
        return names;
    }

    // Declared before the world and so destroyed after it, which keeps the configs there as long
    // as the figures.
    ConfigTexts m_config;
    FigureWorld m_world;
};

TEST_F(PlayerModelTest, AWeaponIsAPartOfTheModelOrHangsOnIt) {
    const Ref<CharacterInstance> fighter = Make(Sword);
    EXPECT_THAT(Parts(fighter), UnorderedElementsAre("Bip001 Pelvis", "body", "weapon"));
    EXPECT_THAT(Effects(EFxType::EFx_User), UnorderedElementsAre("glow", "spark"));
    EXPECT_EQ(fighter->mPlayerWeaponData->occu, 1);

    PlayerWeaponData own;
    PlayerInstanceOtherData options;
    // With this option the weapon's data goes into own, and the instance keeps none of it, so the
    // caller is the one who reaches the lamps afterwards.
    options.player_weapon = own;
    const Ref<CharacterInstance> lighter = Make(Lamps, options);
    EXPECT_THAT(Parts(lighter), UnorderedElementsAre("Bip001 Pelvis", "body"));
    ASSERT_EQ(own.weaponList.size(), 2u) << "as many as there are models, of three bones";
    EXPECT_EQ(own.weaponList[0]->GetTransform().Parent()->GetObject().Name(), "Hand");
    EXPECT_FALSE(lighter->mPlayerWeaponData) << "the caller has it";
}

TEST_F(PlayerModelTest, WhatIsUnknownIsLeftOut) {
    // No table has an entry for 3, so there is no instance at all. An unknown weapon is milder:
    // the body and its glow are still made, only unarmed.
    EXPECT_FALSE(PlayerInstanceUtils::CreateInstance(Sword, 3, Robe));
    const Ref<CharacterInstance> unarmed = Make(UnknownWeapon);
    EXPECT_THAT(Parts(unarmed), UnorderedElementsAre("Bip001 Pelvis", "body"));
    EXPECT_THAT(Effects(EFxType::EFx_User), ElementsAre("glow"));

    std::vector<std::string> missing;
    PlayerInstanceUtils::InstanceChangeRes(unarmed, Sword, 1, {}, {}, missing);
    m_world.Load();
    EXPECT_THAT(Parts(unarmed), UnorderedElementsAre("Bip001 Pelvis", "body")) << "without fashions nothing changes";
    Fashions fashions;
    fashions.Add()->set_id(Robe);
    fashions.Add()->set_id(WeaponFashion);
    // The same actor is changed in place. Fashion 11 has no client_info and brings no model of its
    // own; the new part is the weapon.
    PlayerInstanceUtils::InstanceChangeRes(unarmed, Sword, 1, fashions, {}, missing);
    m_world.Load();
    EXPECT_THAT(Parts(unarmed), UnorderedElementsAre("Bip001 Pelvis", "body", "weapon"));
}

TEST_F(PlayerModelTest, WeakDevicesGetSimplerClothes) {
    // Must be set before Make, because the mesh is chosen while the figure is built. At Di the
    // model's mesh_mid, coat, is used, and robe must not be loaded beside it.
    DevicesLevel::mCurrentHardWareLevel = EDeviceLevel::Di;
    Make(Sword);
    EXPECT_EQ(Resource::ActorMeshResManager::GetInstance().UserCount("coat"), 1);
    EXPECT_EQ(Resource::ActorMeshResManager::GetInstance().UserCount("robe"), 0);
}

TEST_F(PlayerModelTest, EffectsWaitUntilAFakeModelBecomesReal) {
    PlayerInstanceOtherData options;
    options.use_fake = true;
    const Ref<CharacterInstance> player = Make(Sword, options);
    EXPECT_THAT(Effects(EFxType::EFx_User), ElementsAre());
    // false makes the fake model real, and only now do its effects start. Going to fake and back
    // again must not start them a second time, or each name would be listed twice.
    player->ChangeShowState(false);
    m_world.Load();
    EXPECT_THAT(Effects(EFxType::EFx_User), UnorderedElementsAre("glow", "spark"));
    player->ChangeShowState(true);
    player->ChangeShowState(false);
    m_world.Load();
    EXPECT_THAT(Effects(EFxType::EFx_User), UnorderedElementsAre("glow", "spark")) << "only the first time";

    const Ref<CharacterInstance> disarmed = Make(Sword, options);
    // The weapon goes while the model is still fake, so its spark must never start. The list below
    // holds glow and spark from the first player, who is still there, and one more glow from this
    // one.
    disarmed->mPlayerWeaponData->RemoveWeapon();
    disarmed->ChangeShowState(false);
    m_world.Load();
    EXPECT_THAT(Effects(EFxType::EFx_User), UnorderedElementsAre("glow", "spark", "glow"));
}

}

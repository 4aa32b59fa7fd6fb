/*
 * Checks how a player's parts are replaced when their bundles are not on the device.
 * CheckPlayerRes gets the wanted body and weapon, changes them in place to the defaults from the
 * mini client config where needed, and adds the bundles it lacked to a list.
 */
#include <gmock/gmock.h>

#include "client/entities/base/PlayerResCheck.h"
#include "client/resources/loading/ResourceProcessor.h"
#include "schema/config/fashion.pb.h"
#include "schema/config/mini_client.pb.h"
#include "schema/config/model.pb.h"
#include "tests/support/entities/EntityWorld.h"

namespace Ombrin {

using namespace Common::Config;
using enum Common::EActorElementType;
using testing::ElementsAre;
using testing::IsEmpty;

// Neither "silk" nor "axe" are on the device.
TEST(PlayerResCheckTest, WhatIsStillToBeDownloadedIsReplaced) {
    EntityWorld world;
    // The default clothes lead through model 100 to the robe and carry an effect of their own,
    // number 7.
    world.AddSheet<CfgFashionSheet>(R"(id: 10 base_info { fashion_pos: 1 }
        client_info { model_info { occupation: 1 model_id: 100 attach_fx_id: 7 } })");
    world.AddSheet<CfgModelSheet>(R"(id: 100 mesh: "robe" mesh_mid: "robe")");
    world.AddSheet<CfgShenbing>(R"(id: 1 occu: 1 client { prefab: "sword" })");
    world.SetConfig<CfgMiniClientConfig>("mini_client_config",
                                         "def_fashions { fashion { id: 10 } } def_weapon { occu: 1 id: 1 }");
    Common::Resource::ResourceProcessor::s_isPartial = true;
    PlayerResCheck check;
    // The list is handed in by the caller and only added to, so the first call has to leave it
    // empty for the second to be judged.
    const auto parts = [&](const std::string& body, const std::string& weapon, std::vector<std::string>& missing) {
        Common::CharacterData data{FigureWorld::Dressed(body), {}};
        data.m_CharacterResInfo->AddActorElementInfo(EActorElement_Weapon, weapon);
        check.CheckPlayerRes(data, missing, 1, 1, true);
        // The effect of the default clothes comes along with them: one for the replaced silk, none
        // for the coat, which stays.
        EXPECT_EQ(data.m_AttachFxIDs.size(), body == "silk" ? 1u : 0u);
        return data.m_CharacterResInfo->GetActorElementInfo(EActorElement_Body)->m_MeshName + " " +
               data.m_CharacterResInfo->GetActorElementInfo(EActorElement_Weapon)->m_MeshName;
    };
    std::vector<std::string> missing;
    EXPECT_EQ(parts("coat", "sword", missing), "coat sword");
    EXPECT_THAT(missing, IsEmpty());
    EXPECT_EQ(parts("silk", "axe", missing), "robe sword");
    // The list names what was wanted and not what took its place, the body before the weapon.
    EXPECT_THAT(missing, ElementsAre("prefab/character/mesh/silk.bundle", "prefab/character/mesh/axe.bundle"));
}

}

/*
 * Checks how CreateRoleManager builds, reuses and replaces the figures shown where a role is
 * created or chosen. The fixture fills the configuration tables and opens them; each test then
 * asks the manager for a figure, lets m_world run its loading, and reads the result from the
 * figure or from the calls that m_scripts recorded. A Ref that turns false shows that the manager
 * has destroyed the object behind it.
 */
#include <gmock/gmock.h>

#include "client/characters/models/CreateRoleManager.h"
#include "client/core/base/ClientEventID.h"
#include "client/core/utilities/LayerUtils.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "schema/config/fashion.pb.h"
#include "schema/config/model.pb.h"
#include "schema/config/player_template.pb.h"
#include "schema/config/shenbing.pb.h"
#include "tests/support/characters/FigureWorld.h"
#include "tests/support/config/ConfigTexts.h"
#include "tests/support/lua/LuaCallRecorder.h"

namespace Ombrin::Common {

using namespace Config;
using engine::Ref;
using engine::Vector3;

class RoleScreensTest : public testing::Test {
protected:
    // The rows lean on each other: born fashion 10 leads through model_id 100 to the mesh "robe",
    // while born fashion 99 has no row at all. Every row is handed over before Open(). This body
    // runs after the members are built, so m_world and m_scripts exist by the time the tables
    // open.
    RoleScreensTest() {
        m_config.Named<CfgPlayerTempleteConfig>("role_templete_cfg", R"(player_info { style: 1
            gender_info { weapon_occu: 1 bone: "hero" animator: "hero" } ani_info { name: "stand" } }
            born_fashions { fashion { id: 10 } fashion { id: 99 } })");
        m_config.Sheet<CfgFashionSheet>(R"(id: 10 base_info { fashion_pos: 1 }
            client_info { model_info { occupation: 1 model_id: 100 } })");
        m_config.Sheet<CfgModelSheet>(R"(id: 100 mesh: "robe" mesh_mid: "robe")");
        m_config.Named<CfgCreatePlayerConfig>("chuangjue", R"(
            create_info { occu: 1 gender: 0 position: "[1,2,3]" scale: "[2,2,2]"
                style_info { style: 1 prefab: "wolf" duration: 1.5 camera_ani: "flight" }
                style_info { style: 2 weapon_id: 1 fashion_id: 10 duration: 1 } }
            select_info { occu: 1 gender: 0 position: "[4,0,0]" scale: "[1,1,1]" animation: "run" })");
        m_config.Sheet<CfgShenbing>(R"(id: 1 occu: 1 client { prefab: "sword" })");
        m_config.Open();
    }
    CreateRoleManager& Roles() { return CreateRoleManager::GetInstance(); }
    Ref<CharacterInstance> Select(const PBProto::PBRoleFashionShow* fashions = nullptr) {
        std::vector<std::string> missing;
        return Roles().CreateRoleInstance(1, 1, fashions, {.replacesOld = true}, missing);
    }
    // How often the scripts heard of an event.
    long Heard(int event) {
        // A call counts as soon as the event's number appears anywhere in its text.
        const std::vector<std::string> calls = m_scripts.TakeCalls();
        return std::count_if(calls.begin(), calls.end(), [&](const std::string& call) {
            return call.find(engine::Format("{0}", event)) != std::string::npos;
        });
    }

    ConfigTexts m_config;
    FigureWorld m_world;
    LuaCallRecorder m_scripts;
};

TEST_F(RoleScreensTest, AStyleStandsInItsPlaceAndTellsWhenItsTimeIsOver) {
    const Ref<CharacterInstance> wolf = Roles().CreateChuangjueInstance(1, 0, 1);
    EXPECT_EQ(Heard(ClientEvent::GE_CreateInstance_Open), 1);
    EXPECT_EQ(wolf->GetTransform().Position(), Vector3(1, 2, 3));
    EXPECT_EQ(wolf->GetObject().Layer(), LayerUtils::UserLayer);
    m_world.Load(10);
    EXPECT_EQ(Heard(ClientEvent::GE_AnimationEnd), 0);

    // Style 2 takes the place of the first figure, whose Ref turns false one load later.
    const Ref<CharacterInstance> other = Roles().CreateChuangjueInstance(1, 0, 2);
    m_world.Load(1);
    EXPECT_FALSE(wolf);
    EXPECT_EQ(other->GetTransform().LocalScale(), Vector3(0)) << "nothing is said of its size";
    m_world.Load(30);
    // Style 1 was to last 1.5 seconds and style 2 lasts 1, so a countdown left over from the first
    // figure would make this two.
    EXPECT_EQ(Heard(ClientEvent::GE_AnimationEnd), 1) << "the first one's end is forgotten";
    // There is no style_info for style 3. No figure comes back, yet the one shown before is taken
    // away all the same.
    EXPECT_FALSE(Roles().CreateChuangjueInstance(1, 0, 3));
    m_world.Load(1);
    EXPECT_FALSE(other);
}

TEST_F(RoleScreensTest, ThePictureMovesForAsLongAsTheStyleIsShown) {
    engine::ReplaceFile(engine::Folders::BuiltIn() + "/Camera/flight.object", R"({"name":"flight"})");
    const Ref<CharacterInstance> wolf = Roles().CreateChuangjueInstance(1, 0, 1);
    // The first wait ends within the 1.5 seconds of style 1, the second one well after them.
    m_world.Load(10);
    EXPECT_TRUE(wolf->GetTransform().Find("flight(Clone)"));
    m_world.Load(30);
    EXPECT_FALSE(wolf->GetTransform().Find("flight(Clone)"));
}

TEST_F(RoleScreensTest, WhoeverHasNothingYetWearsWhatAllAreBornWith) {
    const Ref<CharacterInstance> role = Select();
    m_world.Load();
    EXPECT_TRUE(role->actorObj()->GetTransform().Find("body"));
    // A null pointer gets the born fashions, as above; an empty message is taken at its word and
    // leaves the body bare.
    const PBProto::PBRoleFashionShow nothing;
    const Ref<CharacterInstance> naked = Select(&nothing);
    m_world.Load();
    EXPECT_FALSE(naked->actorObj()->GetTransform().Find("body"));
}

TEST_F(RoleScreensTest, TheSameRoleKeepsItsModel) {
    const Ref<CharacterInstance> role = Select();
    EXPECT_EQ(role->GetTransform().Position(), Vector3(4, 0, 0));
    EXPECT_EQ(Select(), role);
    const PBProto::PBRoleFashionShow fashions;
    // Fashions passed along, even empty ones, make a new figure, whereas the same request without
    // them returned the present one.
    const Ref<CharacterInstance> dressed = Select(&fashions);
    EXPECT_NE(dressed, role);
    m_world.Load();
    EXPECT_EQ(dressed->GetCurPlayAnimationName(), "run");
    Roles().RotationRole({10, 0, 0});
    // 354 degrees is a turn of 6 degrees backwards from 0.
    EXPECT_NEAR(engine::EulerAngles(dressed->GetTransform().Rotation()).y, 354, 0.01);
}

}

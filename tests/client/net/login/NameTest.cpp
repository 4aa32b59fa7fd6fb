/*
 * Checks where a suggested role name comes from: the client's own word lists, or names sent by the
 * server, which are used up as they are handed out. An empty result means that the server has been
 * asked and the caller should try again later.
 */
#include "client/net/login/RoleRandomNameManager.h"
#include "schema/config/client_setting.pb.h"
#include "schema/config/random_name.pb.h"
#include "tests/support/login/LoginFixture.h"

using namespace Ombrin;
using namespace Ombrin::Common::Config;

namespace {

class NameTest : public LoginFixture {
protected:
    // Each list holds one word, so the random choice can only be "Amberfox".
    void Configure(bool asksServer) {
        world.SetConfig<CfgClientSettingConfig>("client_setting",
                                                engine::Format("common {{ use_server_random_name: {0} }}", asksServer));
        world.SetConfig<CfgRandomNameConfig>("random_name_config",
                                             R"(family_names { text: "Amber" } names { text: "fox" })");
    }

    RoleRandomNameManager& names = RoleRandomNameManager::GetInstance();
};

}

TEST_F(NameTest, MakesThemFromTheClientsLists) {
    // Without any lists there is still a name to give.
    EXPECT_EQ(names.GetRandomName(), "Stupid");
    Configure(false);
    EXPECT_EQ(names.GetRandomName(), "Amberfox");
}

TEST_F(NameTest, HandsOutTheServersNamesOnce) {
    Configure(true);
    PBProto::PBMsgRoleRandomNameResponse reply;
    // A is sent twice but handed out once.
    for (const char* name : {"A", "B", "A"})
        reply.add_male_name(name);
    reply.add_female_name("C");
    EXPECT_EQ(names.GetRandomName(), std::nullopt) << "they are on their way";
    names.OnRandomRoleNameResponse(&reply);
    EXPECT_EQ(names.GetRandomName(), "A");
    EXPECT_EQ(names.GetRandomName(), "B");
    EXPECT_EQ(names.GetRandomName(), std::nullopt);
    // From here on the female names are drawn on.
    login.m_RoleGender = 2;
    EXPECT_EQ(names.GetRandomName(), "C");
    EXPECT_EQ(names.GetRandomName(), std::nullopt);
    // The request made by the empty result above has gone unanswered for 5.5 seconds, so the
    // client's lists step in.
    Pass(5.5);
    EXPECT_EQ(names.GetRandomName(), "Amberfox") << "the server does not answer";

    // Forgets which names were handed out, so C may come again.
    names.Clear();
    names.OnRandomRoleNameResponse(&reply);
    EXPECT_EQ(names.GetRandomName(), "C") << "whoever makes a role anew may get any";
}

/*
 * Checks how login accounts outlive the object that holds them. Entries go in through one
 * PlayerAccountPrefs, are looked at as raw text in Preferences, and are read back through another.
 * Passwords are compared both as stored and as GetPassword returns them, which depends on the DES
 * key the fixture sets before each test.
 */
#include "client/core/storage/DES.h"
#include "client/net/login/PlayerAccountPrefs.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/files/Preferences.h"
#include "tests/support/ScratchFolder.h"

#include <gtest/gtest.h>

using namespace Ombrin;
using engine::Preferences;

namespace {

class AccountTest : public testing::Test {
protected:
    AccountTest() { DES::SetKey("test-key"); }
    ~AccountTest() override { engine::EndServices(); }

    ScratchFolder m_folder;
};

}

TEST_F(AccountTest, RemembersWhoLoggedIn) {
    // Both have 32 characters, but only the first could be hex digits. It is stored as it stands,
    // while the second is treated like a typed password and must not be readable in the stored
    // text.
    const std::string digest(32, 'A'), notQuite(32, 'x');
    {
        PlayerAccountPrefs accounts;
        EXPECT_FALSE(accounts.UpdateAccountPrefs("", "secret", 1, true));
        accounts.UpdateAccountPrefs("ann", "secret", 1, false);
        accounts.UpdateAccountPrefs("bob", digest, 2, true);
        accounts.UpdateAccountPrefs("eve", notQuite, 3, true);
        // Updates ann's entry instead of adding one. With the empty name turned down, five calls
        // leave three accounts.
        accounts.UpdateAccountPrefs("ann", "changed", 4, true);
    }
    const std::string stored = Preferences::Text("Xj.Account");
    EXPECT_TRUE(stored.starts_with(R"([{"playerName":"ann","playerPassword":")")) << stored;
    EXPECT_NE(stored.find(R"("isSave":true,"isLocalAccount":true,"lastGatewayID":0,"severID":4})"), std::string::npos);
    EXPECT_EQ(stored.find("changed"), std::string::npos);
    EXPECT_EQ(stored.find(notQuite), std::string::npos);

    const PlayerAccountPrefs accounts;
    EXPECT_EQ(accounts.GetAccountCount(), 3u);
    EXPECT_EQ(accounts.GetAccountInfo("ann")->GetPassword(), "changed");
    EXPECT_EQ(accounts.GetAccountInfo("bob")->m_PlayerPassword, digest);
    EXPECT_EQ(accounts.GetAccountInfo("eve")->GetPassword(), notQuite);
    // Names are matched with their case.
    EXPECT_FALSE(accounts.GetAccountInfo("Ann"));
}

TEST_F(AccountTest, StartsAnewWhenTheListIsBroken) {
    Preferences::SetText("Xj.Account", "[{\"playerName\":");
    // Has to exist before the accounts do, since their constructor reads the list and logs the
    // error.
    const engine::LogCapture log;
    PlayerAccountPrefs accounts;
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1u);
    EXPECT_TRUE(accounts.UpdateAccountPrefs("ann", "secret", 1, true));
    EXPECT_EQ(PlayerAccountPrefs().GetAccountCount(), 1u);
}

TEST_F(AccountTest, ForgetsAllButTheGateway) {
    PlayerAccountInfo account;
    account.InitAccountInfo("ann", "secret", 5, 7, true);
    EXPECT_EQ(account.GetPassword(), "secret");
    account.Clear();
    EXPECT_EQ(account.m_PlayerName + account.m_PlayerPassword, "");
    EXPECT_EQ(account.m_ServerID, 0);
    // The gateway outlives Clear, unlike name, password and server.
    EXPECT_EQ(account.m_LastGatewayID, 7u);
}

TEST_F(AccountTest, KnowsTheLastOne) {
    PlayerAccountPrefs accounts;
    EXPECT_EQ(accounts.GetCurrentAccountInfo().m_PlayerName, "DefaultUser");
    accounts.UpdateAccountPrefs("ann", "secret", 5, true);
    Preferences::SetText("Qf.Xj.USER", "ann");
    EXPECT_EQ(accounts.GetCurrentAccountInfo().m_ServerID, 5);
    // There is no entry for bob, so the account is put together from the two stored values. It
    // does not join the list, whose count stays at one.
    Preferences::SetText("Qf.Xj.USER", "bob");
    Preferences::SetText("Qf.Xj.PWD", DES::EncryptDES("his"));
    EXPECT_EQ(accounts.GetCurrentAccountInfo().GetPassword(), "his");
    EXPECT_EQ(accounts.GetAccountCount(), 1u);
}

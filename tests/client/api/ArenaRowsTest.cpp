/*
 * Checks which panels open, and in which order, when a script reports the end of the arena game.
 * The fixture gives a Lua state the client's functions and puts a recorder behind the panel
 * requests, so a test sets the flag and the role, makes the call and compares the recorded names.
 */
#include "client/api/ClientApi.h"
#include "client/core/base/OmbrinGame.h"
#include "client/net/login/LoginManager.h"
#include "client/resources/startup/ServerManager.h"
#include "client/ui/loading/UILoadingPanel.h"
#include "engine/files/Preferences.h"
#include "tests/support/arena/ArenaWorld.h"
#include "tests/support/panels/AskedPanels.h"

#include <gmock/gmock.h>

using namespace Ombrin;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class ArenaRowsTest : public testing::Test {
protected:
    ArenaRowsTest() { AddClientToScripts(lua); }

    std::vector<std::string> OpenedAfterGame() {
        lua.Run({"Voltis.CallCorvaneFromLua.MiniGameOverToLua()"}, "=test");
        // Taking the list also empties it, so the next call is compared with its own names only.
        return std::exchange(panels.names, {});
    }

    Vortak::ArenaWorld world;
    LuaState lua;
    AskedPanels& panels = PanelOwners::Install(std::make_unique<AskedPanels>());
};

}

TEST_F(ArenaRowsTest, ANewRolesFirstGameLeadsToTheInterface) {
    AddLoadingTypes();
    engine::Object::Create("LoadScenePanel")->AddComponent<UILoadingPanel>();
    ServerManager::instance().firstGame = true;
    engine::Object::Create("arena")->AddComponent<Vortak::ZarnSceneManager>();
    EXPECT_TRUE(UILoadingPanel::IsLoading());
    world.Pass(0.1);
    EXPECT_FALSE(UILoadingPanel::IsLoading());

    LoginManager::GetInstance().currentRole.emplace().set_role_id(7);
    EXPECT_THAT(OpenedAfterGame(), ElementsAre("BubblePanel", "OperationActivityPanel", "MainWindowPanel",
                                               "MainInterfacePanel", "HeadPanel"));
    EXPECT_FALSE(ServerManager::instance().firstGame);
    // The key ends in the role's id, 7, so the role has to be set before the game ends.
    EXPECT_EQ(engine::Preferences::Integer("Qf.Xj.MiniGameFirstGot_7"), 1);
    // Another role of the same run has its interface already.
    ServerManager::instance().firstGame = true;
    EXPECT_THAT(OpenedAfterGame(), IsEmpty());
    EXPECT_FALSE(ServerManager::instance().firstGame);
}

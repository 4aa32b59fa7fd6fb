#include "client/api/ClientApi.h"
#include "client/core/base/OmbrinGame.h"
#include "client/core/neighbours/PanelServices.h"
#include "client/net/login/LoginManager.h"
#include "client/resources/startup/ServerManager.h"
#include "client/ui/loading/UILoadingPanel.h"
#include "engine/files/Preferences.h"
#include "tests/support/arena/ArenaWorld.h"

#include <gmock/gmock.h>

using namespace Ombrin;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class ArenaRowsTest : public testing::Test {
protected:
    struct Panels : PanelServices {
        void ShowUIPanel(const std::string& panel, bool active, const std::string&) override {
            if (active)
                opened.push_back(panel);
        }
        std::vector<std::string> opened;
    };

    ArenaRowsTest() { AddClientToScripts(lua); }

    std::vector<std::string> OpenedAfterGame() {
        lua.Run({"Voltis.CallCorvaneFromLua.MiniGameOverToLua()"}, "=test");
        return std::exchange(panels.opened, {});
    }

    Vortak::ArenaWorld world;
    LuaState lua;
    Panels& panels = PanelServices::Install(std::make_unique<Panels>());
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
    EXPECT_EQ(engine::Preferences::Integer("Qf.Xj.MiniGameFirstGot_7"), 1);
    // Another role of the same run has its interface already.
    ServerManager::instance().firstGame = true;
    EXPECT_THAT(OpenedAfterGame(), IsEmpty());
    EXPECT_FALSE(ServerManager::instance().firstGame);
}

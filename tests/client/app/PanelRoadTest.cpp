/*
 * Plays the way from the loading screen through login, server choice and character creation into
 * the game, with clicks, touches and typing. The fixture packs the content folder into a release,
 * adds the scripts and publishes it before it installs the neighbours and loads the start scene.
 * Each click or touch first steps the client until its target can be reached, and that waiting is
 * what carries the test from one panel to the next.
 */
#include "ClientFixture.h"
#include "client/ui/loading/UILoadingPanel.h"
#include "engine/graphics/Graphics.h"
#include "engine/scenes/Scenes.h"
#include "engine/ui/Text.h"
#include "tests/support/hand/Hand.h"
#include "tools/packer/Packer.h"

using namespace Ombrin;
using testing::HasSubstr;

namespace {

// The client with the panels of content/, and somebody who points, clicks and types.
class PanelRoadTest : public ClientFixture {
protected:
    PanelRoadTest() {
        LeaveChannel();
        engine::Screen::SetSize(1280, 720);
        const std::string packages = folder / "packaged/DataAndroid";
        EXPECT_TRUE(Packer(Content).Pack(packages, folder / "resources"));
        release = Release::FromFolder(packages);
        // Has to be copied before AddScripts takes in the folder, so that the release carries the
        // Game.lua of the content.
        engine::CopyFile(Content + "/scripts/Logic/Game.lua", folder / "scripts/Logic/Game.lua");
        EXPECT_TRUE(AddScripts(release, folder / "scripts"));
        Publish();
        InstallNeighbours();
        engine::Scenes::Load("start");
    }

    static constexpr const char* Windows = "Canvas/Pop/Canvas1/";

    // A failed ASSERT leaves only this helper and the test goes on after it, so the path in the
    // message is what tells which step got stuck first.
    void Click(const std::string& path) {
        ASSERT_TRUE(StepUntil([&] { return Hand::CanReach(path); })) << path;
        Hand::Click(path);
    }
    void Touch(const std::string& path) {
        ASSERT_TRUE(StepUntil([&] { return Hand::CanReach(path); })) << path;
        Hand::Touch(path);
    }
};

}

TEST_F(PanelRoadTest, APlayerGoesFromTheLoadingScreenIntoTheGame) {
    const std::string login = std::string(Windows) + "LoginPanel/Form/";
    ASSERT_TRUE(StepUntil([] { return UILoadingPanel::IsLoading(); }));
    Click(login + "Account");
    EXPECT_FALSE(UILoadingPanel::IsLoading());
    // With the keys to the next field and to the button.
    Hand::Feed({engine::TypedText{"ann"}, engine::KeyChange{engine::Key::Tab}, engine::KeyChange{engine::Key::Tab, false},
          engine::TypedText{"secret"}});
    Click(login + "Server");
    Touch("Canvas/Pop/Canvas2/ServerListPanel/Window/List/View/Rows/Row(Clone)");
    Click(login + "Enter");
    Click(std::string(Windows) + "CreatePlayerPanel/Window/Seer");
    Click(std::string(Windows) + "CreatePlayerPanel/Window/Name");
    Hand::Feed({engine::TypedText{"Rowan"}});
    Click(std::string(Windows) + "CreatePlayerPanel/Window/Create");
    ASSERT_TRUE(StepTo(EGameStateType::Game));
    const std::string name = "Canvas/Main/MainInterfacePanel/Player/Name";
    // The object is looked up anew in each step, since it may appear later than the state changes
    // and its text later still.
    EXPECT_TRUE(StepUntil([&] {
        const auto shown = engine::Object::Find(name);
        return shown && shown->GetComponent<engine::Text>()->GetText().find("Rowan") != std::string::npos;
    }));
    EXPECT_TRUE(log.Contains("Login account-ann"));
    // Each also holds for an empty list, so errors are not required; the ones that do occur have
    // to mention ad_id.xml.
    EXPECT_THAT(log.Lines(engine::LogLevel::Error), testing::Each(HasSubstr("ad_id.xml")));
}

#include "ClientFixture.h"
#include "client/ui/loading/UILoadingPanel.h"
#include "engine/input/Input.h"
#include "engine/scenes/Scenes.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Raycaster.h"
#include "engine/ui/Text.h"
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
        engine::CopyFile(Content + "/scripts/Logic/Game.lua", folder / "scripts/Logic/Game.lua");
        EXPECT_TRUE(AddScripts(release, folder / "scripts"));
        Publish();
        InstallNeighbours();
        engine::Scenes::Load("start");
    }

    static constexpr const char* Windows = "Canvas/Pop/Canvas1/";

    // The widget can be seen, and nothing lies on it.
    static bool CanClick(const std::string& path) {
        const auto widget = engine::Object::Find(path);
        if (!widget)
            return false;
        const auto hits = engine::Raycaster::CastAll(PlaceOf(*widget));
        return !hits.empty() &&
               (hits[0].object == widget || hits[0].object->GetTransform().IsBelow(widget->GetTransform()));
    }
    static engine::Vector2 PlaceOf(const engine::Object& widget) {
        const auto& rect = *engine::RectTransform::Of(&widget.GetTransform());
        const engine::Rect own = rect.GetRect();
        const engine::Canvas* const canvas = rect.FindCanvas();
        return engine::WorldToScreen(rect.ToWorld({own.x + own.width / 2, own.y + own.height / 2, 0}),
                                     canvas ? canvas->EventCamera() : nullptr);
    }
    static void Feed(std::initializer_list<engine::InputEvent> input) {
        for (const engine::InputEvent& event : input) {
            engine::Input::Feed(event);
            engine::Frame::Step(0.02);
        }
    }
    void Click(const std::string& path) {
        ASSERT_TRUE(StepUntil([&] { return CanClick(path); })) << path;
        Feed({engine::MouseMove{PlaceOf(*engine::Object::Find(path))}, engine::MouseButton{0, true},
              engine::MouseButton{0, false}});
    }
    void Touch(const std::string& path) {
        ASSERT_TRUE(StepUntil([&] { return CanClick(path); })) << path;
        const engine::Vector2 place = PlaceOf(*engine::Object::Find(path));
        Feed({engine::TouchChange{0, engine::TouchPhase::Began, place},
              engine::TouchChange{0, engine::TouchPhase::Ended, place}});
    }
};

}

TEST_F(PanelRoadTest, APlayerGoesFromTheLoadingScreenIntoTheGame) {
    const std::string login = std::string(Windows) + "LoginPanel/Form/";
    ASSERT_TRUE(StepUntil([] { return UILoadingPanel::IsLoading(); }));
    Click(login + "Account");
    EXPECT_FALSE(UILoadingPanel::IsLoading());
    // With the keys to the next field and to the button.
    Feed({engine::TypedText{"ann"}, engine::KeyChange{engine::Key::Tab}, engine::KeyChange{engine::Key::Tab, false},
          engine::TypedText{"secret"}});
    Click(login + "Server");
    Touch("Canvas/Pop/Canvas2/ServerListPanel/Window/List/View/Rows/Row(Clone)");
    Click(login + "Enter");
    Click(std::string(Windows) + "CreatePlayerPanel/Window/Seer");
    Click(std::string(Windows) + "CreatePlayerPanel/Window/Name");
    Feed({engine::TypedText{"Rowan"}});
    Click(std::string(Windows) + "CreatePlayerPanel/Window/Create");
    ASSERT_TRUE(StepTo(EGameStateType::Game));
    const std::string name = "Canvas/Main/MainInterfacePanel/Player/Name";
    EXPECT_TRUE(StepUntil([&] {
        const auto shown = engine::Object::Find(name);
        return shown && shown->GetComponent<engine::Text>()->GetText().find("Rowan") != std::string::npos;
    }));
    EXPECT_TRUE(log.Contains("Login account-ann"));
    EXPECT_THAT(log.Lines(engine::LogLevel::Error), testing::Each(HasSubstr("ad_id.xml")));
}

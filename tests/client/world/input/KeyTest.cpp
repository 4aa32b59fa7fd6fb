/*
 * Feeds keys and mouse events to KeyInput frame by frame and checks the moves, blows and walks
 * that come of them. Fed input waits for the next frame; Press and Frame run that frame, update
 * the keys and return what was heard since the last call. Clicks are judged by a message to the
 * scripts, and a controller that is updated by hand walks the user to his goal.
 */
#include <gmock/gmock.h>

#include "client/core/base/ClientEventManager.h"
#include "client/world/input/KeyInput.h"
#include "client/world/ways/AIController.h"
#include "engine/graphics/Graphics.h"
#include "engine/physics/Physics.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Interface.h"
#include "tests/support/navigation/Ground.h"
#include "tests/support/world/WorldFixture.h"

namespace Ombrin {

using engine::Input;
using engine::Key;
using engine::Vector3;
using testing::ElementsAre;
using testing::IsEmpty;

// A player with a keyboard and a mouse, who looks down on the ground.
class KeyTest : public WorldFixture {
protected:
    KeyTest() {
        engine::AddPhysicsTypes();
        // The name has to exist before the ground is made, because the ground refers to its layer
        // by name.
        engine::Layers::SetNames({{"Terrain", 13}});
        engine::Screen::SetSize(1280, 720);
        // The camera looks straight down from a height of 10, so the middle of the screen, 640 by
        // 360, meets the ground right below it. Moving the camera moves the goal of a click.
        Make(R"({"children":[{"name":"eye","tag":"MainCamera","position":[0,10,0],"rotation":[90,0,0],
                              "components":[{"type":"engine.Camera"}]},
            {"name":"ground","layer":"Terrain","components":[{"type":"engine.BoxCollider","fields":{"size":[50,0.02,50]}}]}]})");
        keys.OnMoveDirectionStartEvent.Add(engine::Delegate<void()>([this] { heard.push_back("begins"); }));
        keys.OnMoveDirectionEndEvent.Add(engine::Delegate<void()>([this] { heard.push_back("ends"); }));
        keys.OnMoveDirectionEvent.Add(engine::Delegate<void(Vector3)>(
            [this](Vector3 to) { heard.push_back(engine::Format("{0} {1}", to.x, to.z)); }));
        using namespace Common::ClientEvent;
        ClientEventManager::GetInstance().RegisterEvent(
            CE_OnSkillAttack1, EventDelegate([this](const ClientEvent&) { heard.push_back("skill"); }));
        ClientEventManager::GetInstance().RegisterEvent(
            CE_OnSkillAttack0, EventDelegate([this](const ClientEvent&) { heard.push_back("blow"); }));
    }
    // All keys change before a single frame runs, so they count as pressed or released together.
    std::vector<std::string> Press(const std::vector<Key>& all, bool isDown = true) {
        for (const Key key : all)
            Input::Feed(engine::KeyChange{key, isDown});
        return Frame();
    }
    std::vector<std::string> Frame(double seconds = 0.05) {
        FigureWorld::Frame(seconds);
        // The keys are read after the frame has taken in the input that was fed; the other way
        // round, each event would be heard one frame late.
        keys.OnUpdate();
        return std::exchange(heard, {});
    }
    // Whether it sends him somewhere. The pointer is elsewhere before the last frame ends.
    bool Click(double seconds, float pixels, double frame = 0.05) {
        Input::Feed(engine::MouseMove{{640, 360}});
        Input::Feed(engine::MouseButton{0, true});
        Frame(frame);
        if (seconds > 0)
            Frame(seconds);
        Input::Feed(engine::MouseMove{{640 + pixels, 360}});
        Input::Feed(engine::MouseButton{0, false});
        // This move comes in the same frame as the release, so the place of the click has to be
        // taken from the release and not from where the pointer ends up.
        Input::Feed(engine::MouseMove{{900, 100}});
        Frame(frame);
        // The message comes when a click asked for a way and there was none. A click that finds a
        // way gives false too, so a test has to watch him walk to tell it from one that was
        // ignored.
        const bool isHeard = lua.Heard("CallMethodFromCS.ParseMsgCode(53005, {})");
        // Empties the record, or the next click would hear this message again.
        lua.TakeCalls();
        return isHeard;
    }

    Common::KeyInput keys;
    AIController controller{entities.User()};
    std::vector<std::string> heard;
};

TEST_F(KeyTest, HeldKeysAddUpToOneMove) {
    EXPECT_THAT(Press({Key::W, Key::D}), ElementsAre("begins"));
    // The direction is raised after each held key with the sum so far: W alone gives 0 1, then D
    // makes it 1 1. The last one is the whole move.
    EXPECT_THAT(Frame(), ElementsAre("0 1", "1 1"));
    EXPECT_THAT(Press({Key::W}, false), ElementsAre("1 0"));
    EXPECT_THAT(Press({Key::D}, false), ElementsAre("ends"));
    EXPECT_THAT(Frame(), IsEmpty());
}

TEST_F(KeyTest, AKeyThatIsHeldThroughARestBeginsAnew) {
    Press({Key::W});
    keys.SetActive(false);
    // Resting ends the move although W is still down.
    EXPECT_THAT(Frame(), ElementsAre("ends"));
    EXPECT_THAT(Press({Key::D}), IsEmpty());
    keys.SetActive(true);
    EXPECT_THAT(Frame(), ElementsAre("begins"));
    // D was pressed during the rest and raised nothing then, but it is held now, so it counts.
    EXPECT_THAT(Frame(), ElementsAre("0 1", "1 1"));
}

#ifndef NDEBUG
TEST_F(KeyTest, WhoMakesTheGameCanHurryThroughIt) {
    keys.OnSpeedModifer.Add(
        engine::Delegate<void(float)>([this](float by) { heard.push_back(by > 0 ? "up" : "down"); }));
    EXPECT_THAT(Press({Key::KeypadPlus}), ElementsAre("up"));
    EXPECT_THAT(Press({Key::KeypadMinus}), ElementsAre("down"));
    keys.SetActive(false);
    // The key was still down from before; only after a release is the next one a new press.
    Press({Key::KeypadMinus}, false);
    EXPECT_THAT(Press({Key::KeypadMinus}), IsEmpty());
}
#endif

TEST_F(KeyTest, AKeyWithAnotherOneIsNoSkill) {
    EXPECT_THAT(Press({Key('1')}), ElementsAre("skill"));
    Press({Key('1')}, false);
    EXPECT_THAT(Press({Key::LeftControl, Key('1')}), IsEmpty());
}

TEST_F(KeyTest, WhoHasSentHisWordsWalks) {
    engine::AddInterfaceTypes();
    const auto events = engine::Object::Create("Events")->AddComponent<engine::EventSystem>();
    const auto canvas = engine::Object::CreateWith<engine::RectTransform>("Canvas")->AddComponent<engine::Canvas>();
    const auto field = engine::Object::CreateWith<engine::RectTransform>("Field", &canvas->GetTransform())
                           ->AddComponent<engine::InputField>();
    // A selected field keeps the keys to itself, so W doesn't move him. Both Return and Escape
    // leave the field, and the next W does. Each key is released again, so that the second round
    // starts with none held.
    for (const Key end : {Key::Return, Key::Escape}) {
        field->Select();
        EXPECT_THAT(Press({Key::W}), IsEmpty());
        Press({Key::W}, false);
        Press({end});
        Press({end}, false);
        EXPECT_FALSE(events->Selected());
        EXPECT_THAT(Press({Key::W}), ElementsAre("begins"));
        Press({Key::W}, false);
    }
    // The space bar strikes, or presses what one has gone to with the keys.
    EXPECT_THAT(Press({Key::Space}), ElementsAre("blow"));
    Press({Key::Space}, false);
    events->firstSelected = engine::Object::CreateWith<engine::RectTransform>("Button", &canvas->GetTransform());
    events->firstSelected->AddComponent<engine::Button>();
    // Tab selects the first button, and from then on the space bar belongs to the interface and no
    // longer strikes.
    Press({Key::Tab});
    EXPECT_THAT(Press({Key::Space}), IsEmpty());
}

TEST_F(KeyTest, OnlyAShortClickOnOnePlaceSendsHimThere) {
    EXPECT_TRUE(Click(0.1, 10)) << "there is no way, but he wanted one";
    // The pointer may move 10 pixels between press and release, but not 11.
    EXPECT_FALSE(Click(0.1, 11));
    EXPECT_FALSE(Click(0.21, 0));
    // Press and release lie in neighbouring frames here, so it counts as a click although half a
    // second has passed.
    EXPECT_TRUE(Click(0, 0, 0.5)) << "frames may last longer than a click";
    Press({Key::RightAlt});
    EXPECT_FALSE(Click(0.1, 0));
}

TEST_F(KeyTest, AClickSendsHimToTheGroundBesideItAndNeverOverWater) {
    engine::Object::Create("ground")->AddComponent<engine::NavigationSurface>()->mesh =
        engine::MakeAsset<engine::NavigationMesh>(Ground::Plan());
    lua.Run("CallMethodFromCS = {CheckCanFly = function() return true end}");
    TestWalker& user = *entities.user;
    user.place = {-8, 0, 0};
    // The goal is too far from walkable ground, so there is no way. The script would allow him to
    // fly, but a click must not make him do so.
    EXPECT_TRUE(Click(0.1, 0)) << "the middle of the hole";
    EXPECT_FALSE(user.IsFlying());

    // Now the click lands at -1.9, still in the hole but near its edge, and the goal becomes the
    // ground beside it at about -2.5.
    engine::Object::Find("eye")->GetTransform().SetPosition({-1.9f, 10, 0});
    EXPECT_FALSE(Click(0.1, 0));
    // Two seconds of updates are enough to walk from -8 to the edge and finish the path.
    for (int i = 0; i < 40; ++i)
        controller.DoUpdate(0.05f);
    EXPECT_NEAR(user.place.x, -2.5, 0.4);
    EXPECT_FALSE(controller.IsFindingPath());
}

}

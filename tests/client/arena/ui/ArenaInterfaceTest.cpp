/*
 * Loads a small canvas from JSON beside a running arena, raises the arena's events or calls the
 * panels, and reads back what a player would see. The fixture keeps the canvas's control at hand;
 * Find reaches an object by its path and Read collects the visible texts below it. Checks come
 * after world.Pass where a panel needs frames to catch up, and directly after the call where it
 * has to answer at once. Several tests hide the canvas or a panel midway, since a halt or a
 * message must not be left hanging by that.
 */
#include "client/arena/ui/Overlays.h"
#include "client/arena/ui/UIBuffIcons.h"
#include "client/arena/ui/UIHUD.h"
#include "client/arena/ui/UIMainControl.h"
#include "client/arena/ui/UITextOverlay.h"
#include "engine/frame/Clock.h"
#include "engine/ui/Interface.h"
#include "tests/support/arena/ArenaWorld.h"

using namespace Vortak;
using namespace Vortak_UI;
using engine::Object;
using engine::Ref;
using engine::Text;
using testing::ElementsAre;

namespace {

// The paths in the fields start at the canvas, just as those given to Find do, and not at the root
// named screen. Renaming or moving an object here therefore means changing the fields and the
// tests along with it.
const char* const Screen = R"({"name": "screen", "children": [{
    "name": "canvas",
    "components": [
        {"type": "engine.RectTransform"}, {"type": "engine.Canvas"}, {"type": "Vortak_UI.UIMainControl"}
    ],
    "children": [
        {"name": "touch", "components": [{"type": "engine.RectTransform"}, {"type": "Vortak_UI.ZarnTouchInput"}]},
        {
            "name": "over",
            "components": [
                {"type": "engine.RectTransform"},
                {
                    "type": "Vortak_UI.UIGameOver",
                    "fields": {"lbTitle": "canvas/over/title", "butContinueObj": "canvas/over/on"}
                }
            ],
            "children": [{"name": "title", "components": [{"type": "engine.Text"}]}, {"name": "on"}]
        },
        {
            "name": "messages",
            "components": [
                {"type": "engine.RectTransform"},
                {"type": "Vortak_UI.UIMessage", "fields": {"msgObj": "canvas/messages/line"}}
            ],
            "children": [{"name": "line", "components": [{"type": "engine.Text"}]}]
        },
        {
            "name": "texts",
            "components": [
                {"type": "engine.RectTransform"},
                {"type": "Vortak_UI.UITextOverlay", "fields": {"label": "canvas/texts/text"}}
            ],
            "children": [{"name": "text", "components": [{"type": "engine.Text"}]}]
        },
        {
            "name": "effects",
            "components": [{"type": "Vortak_UI.UIBuffIcons", "fields": {"item": "canvas/effects/effect"}}],
            "children": [{"name": "effect", "children": [{"name": "Text", "components": [{"type": "engine.Text"}]}]}]
        },
        {
            "name": "bar",
            "components": [
                {"type": "engine.RectTransform"}, {"type": "engine.Image"}, {"type": "Vortak_UI.UIUnitOverlay"}
            ]
        }
    ]
}]})";

// What levels may put on the arena's canvas, beside a running arena.
class ArenaInterfaceTest : public testing::Test {
protected:
    ArenaInterfaceTest() {
        // The JSON names its components by type, so the interface's types are added before the
        // template is read.
        engine::AddInterfaceTypes();
        m_template = ArenaWorld::Template(Screen);
        m_screen = m_template->Copy();
        control = Find("canvas")->GetComponent<UIMainControl>();
        // Gives the copied panels one frame before a test looks at them; the first test relies on
        // the game over panel being hidden by then.
        world.Pass(0.02);
    }

    // Finds hidden objects as well, which the checks with IsActive need. The path has to exist,
    // because the result is followed without a check.
    Ref<Object> Find(const std::string& path) const { return m_screen->GetTransform().Find(path)->GetObject(); }
    // What can be read below this one, from the first child to the last.
    std::vector<std::string> Read(const std::string& path) const {
        // Texts of inactive objects are left out. That is why the hidden templates do not turn up
        // in the lists, nor do the spent texts that wait to be used again.
        std::vector<std::string> read;
        for (const auto& text : Find(path)->GetComponentsInChildren<Text>())
            read.push_back(text->GetText());
        return read;
    }

    // Declared first, so it is made before the copied screen and goes after it.
    ArenaWorld world;
    Ref<UIMainControl> control;

private:
    ObjectPoolManager::Template m_template;
    Ref<Object> m_screen;
};

}

TEST_F(ArenaInterfaceTest, TellsHowTheGameEnded) {
    EXPECT_FALSE(Find("canvas/over")->IsActive());
    // Going on is possible after a win, and after a loss if the control allows it. The rows share
    // one screen, so StartOver has to undo the panel before the next row begins.
    const struct {
        bool won, goesOnWhenLost;
        const char* title;
        bool canGoOn;
    } cases[] = {
        {false, false, "Level Lost", false}, {false, true, "Level Lost", true}, {true, false, "Level Cleared!", true}};
    for (const auto& row : cases) {
        control->showContinueButtonWhenLost = row.goesOnWhenLost;
        world.arena.events.onGameOver.Raise(row.won);
        world.Pass(0.5);
        EXPECT_THAT(Read("canvas/over"), ElementsAre(row.title));
        EXPECT_EQ(Find("canvas/over/on")->IsActive(), row.canGoOn);
        EXPECT_FALSE(Find("canvas/touch")->IsActive());
        control->StartOver();
        EXPECT_FALSE(Find("canvas/over")->IsActive());
        EXPECT_TRUE(Find("canvas/touch")->IsActive());
    }
}

TEST_F(ArenaInterfaceTest, HaltsEverythingWhileSkillsAreChosen) {
    control->ToggleLevelPerkMenu();
    EXPECT_EQ(engine::Clock::TimeScale(), 0);
    EXPECT_TRUE(world.manager->Pasused());
    control->ToggleLevelPerkMenu();
    // Closing takes between 0.2 and 0.3 seconds, and that time must be counted although the time
    // scale is still 0.
    world.Pass(0.2);
    EXPECT_EQ(engine::Clock::TimeScale(), 0) << "the menu is still to be seen";
    world.Pass(0.1);
    EXPECT_EQ(engine::Clock::TimeScale(), 1);
    EXPECT_FALSE(world.manager->Pasused());
}

TEST_F(ArenaInterfaceTest, StaysHaltedWhenTheSkillsAreOpenedAgainAtOnce) {
    control->ShowLevelPerkMenu();
    control->CloseLevelPerkMenu();
    world.Pass(0.1);
    // Comes 0.1 seconds after the closing began, so the end of the halt is still due. Opening
    // again has to call it off; the 0.5 seconds below reach well past the moment when it would
    // have come.
    control->ShowLevelPerkMenu();
    world.Pass(0.5);
    EXPECT_EQ(engine::Clock::TimeScale(), 0);
    EXPECT_TRUE(world.manager->Pasused());
}

TEST_F(ArenaInterfaceTest, ThePlayersPauseEndsAlsoAfterAnotherPanelLayOverIt) {
    control->TogglePause();
    // Hiding the canvas must neither end the pause nor make the control forget it, or the second
    // TogglePause would halt the game again instead of letting it go on.
    control->GetObject().SetActive(false);
    world.Pass(0.1);
    control->GetObject().SetActive(true);
    world.Pass(0.1);
    EXPECT_TRUE(world.manager->Pasused());
    control->TogglePause();
    EXPECT_FALSE(world.manager->Pasused());
}

TEST_F(ArenaInterfaceTest, ArrowsLeadToTheNearestBoxes) {
    const Ref<Object> eye = Object::Create("eye");
    // Looks straight down from a height of 20 with z as its upper edge, so that x in the world
    // points to the right on the screen.
    eye->GetTransform().SetLocalPlace({0, 20, 0}, engine::LookRotation(-engine::Up, engine::Forward));
    world.manager->cam = eye->AddComponent<engine::Camera>();
    const auto hud = Object::Create("hud", &control->GetTransform())->AddComponent<UIHUD>();
    hud->GetRectTransform().SetSizeDelta({200, 100});
    const auto arrow = Object::Create("arrow", &hud->GetTransform())->AddComponent<engine::Image>();
    hud->findList = {arrow};
    // One arrow for four boxes. The box at x = 1 is the nearest but in sight and needs no arrow;
    // of the others the one at x = 30 is the nearest, so the arrow goes to the right edge, half of
    // the width of 200.
    for (const engine::Vector3 place : {engine::Vector3(0, 0, 300), {30, 0, 0}, {-60, 0, 0}, {1, 0, 0}}) {
        const Ref<Object> box = Object::Create("box");
        box->GetTransform().SetPosition(place);
        world.arena.events.onRewardBoxChange.Raise(true, *box);
    }
    world.Pass(0.1);
    EXPECT_TRUE(arrow->IsEnabled());
    EXPECT_NEAR(arrow->GetTransform().LocalPosition().x, 100, 0.1f) << "to the right, where one lies just out of sight";
}

TEST_F(ArenaInterfaceTest, MessagesMoveUpForTheNextAndFade) {
    for (const char* const message : {"one", "two", "three"})
        world.arena.events.onGameMessage.Raise(message);
    world.Pass(0.2);
    EXPECT_THAT(Read("canvas/messages"), ElementsAre("one", "two", "three"));
    // The newest line stands at 0 and older ones are 20 higher for each that followed: "one" at
    // 40, "two" at 20, "three" at 0.
    const engine::Transform& messages = Find("canvas/messages")->GetTransform();
    // The first child is the template.
    for (int i = 1; i <= 3; ++i)
        EXPECT_NEAR(messages.Child(i).LocalPosition().y, 20 * (3 - i), 0.01f);
    world.Pass(2.1);
    EXPECT_EQ(messages.ChildCount(), 1);

    world.arena.events.onGameMessage.Raise("the last one");
    // Hidden while the line is still on show; it has to go with the canvas rather than wait for a
    // fading that no longer runs.
    control->GetObject().SetActive(false);
    world.Pass(0.02);
    EXPECT_EQ(messages.ChildCount(), 1) << "nobody would take it away any more";
}

TEST_F(ArenaInterfaceTest, TextsRiseAndAreUsedAgain) {
    const auto texts = Find("canvas/texts")->GetComponent<UITextOverlay>();
    // Taken from the template before a text is shown; the scale of 1.5 below multiplies this size,
    // rounded to a whole number.
    const int size = Find("canvas/texts/text")->GetComponent<Text>()->FontSize();
    texts->Show({1, 0, 0}, "12", 1.5f);
    texts->Show({1, 0, 0}, "7", 1, engine::Colour{1, 0, 0, 1});
    EXPECT_THAT(Read("canvas/texts"), ElementsAre("12", "7"));
    EXPECT_EQ(Find("canvas/texts")->GetComponentsInChildren<Text>()[0]->FontSize(),
              std::nearbyint(1.5f * static_cast<float>(size)));
    world.Pass(0.4);
    EXPECT_NEAR(Find("canvas/texts")->GetComponentsInChildren<Text>()[1]->GetColour().a, 0.4f, 0.1f);
    world.Pass(0.2);
    EXPECT_THAT(Read("canvas/texts"), ElementsAre());
    texts->Show({1, 0, 0}, "3", 1);
    EXPECT_THAT(Read("canvas/texts"), ElementsAre("3"));
    // The template and the two texts from before: "3" took over a spent one instead of adding a
    // fourth child.
    EXPECT_EQ(Find("canvas/texts")->GetTransform().ChildCount(), 3);
}

TEST_F(ArenaInterfaceTest, ShowsWhatIsInForceOnThePlayer) {
    // Id, seconds and whether the effect may be seen. The third lasts longest, so its absence from
    // the lists comes from the flag and not from its having run out.
    const std::tuple<int, float, bool> effects[] = {{5, 2, true}, {6, 1, true}, {7, 3, false}};
    for (const auto& [id, seconds, isShown] : effects) {
        Effect effect;
        effect.ID = id;
        effect.duration = seconds;
        effect.showOnUI = isShown;
        world.player->ApplyEffect(effect, nullptr);
    }
    world.Pass(0.5);
    EXPECT_THAT(Read("canvas/effects"), ElementsAre("1.5s", "0.5s"));
    // 1.1 seconds have passed in all: 2 - 1.1 leaves 0.9, and the effect of 1 second is gone.
    world.Pass(0.6);
    EXPECT_THAT(Read("canvas/effects"), ElementsAre("0.9s"));
    world.player->ClearAllEffect();
    world.Pass(0.02);
    EXPECT_THAT(Read("canvas/effects"), ElementsAre());
}

TEST_F(ArenaInterfaceTest, ABarShowsWhatAUnitLacks) {
    const Ref<Object> bar = Find("canvas/bar");
    const auto image = bar->GetComponent<engine::Image>();
    const float full = image->GetRectTransform().Size().x;
    const Ref<UnitAI> enemy = world.AddEnemy({9, 0, 0});
    // No frame passes between this and the next line, so the bar is not updated while it is active
    // without a unit.
    bar->SetActive(true);
    bar->GetComponent<UIUnitOverlay>()->unit = enemy;
    world.Pass(0.02);
    EXPECT_FALSE(image->IsEnabled());
    // 30 of 100 hit points, hence 0.3 of the full width. At full health the image was switched
    // off.
    enemy->hitPoint = 30;
    world.Pass(0.02);
    EXPECT_TRUE(image->IsEnabled());
    EXPECT_NEAR(image->GetRectTransform().Size().x, 0.3f * full, 0.01f);
    enemy->Die();
    world.Pass(0.02);
    EXPECT_FALSE(bar->IsActive());
}

TEST_F(ArenaInterfaceTest, ItemsBindThePartsThatTheyHave) {
    const auto items = ArenaWorld::Template(R"({"name": "items", "children": [{"name": "perk", "children": [
        {"name": "Text", "components": [{"type": "engine.Text"}]}, {"name": "SelectHighlight"},
        {"name": "Connector"}, {"name": "ConnectorBG"}]}]})");
    // The perk needs a parent of its own, because binding moves ConnectorBG out of the perk, and
    // Connector goes along below it.
    const Ref<Object> root = items->Copy()->GetTransform().Find("perk")->GetObject();
    const UIPerkItem perk(root);
    EXPECT_TRUE(perk.label);
    EXPECT_FALSE(perk.imgIcon || perk.button || perk.purchasedHighlight);
    EXPECT_FALSE(perk.selectHighlight->GetObject().IsActive());
    EXPECT_TRUE(perk.connector->IsBelow(*perk.connectorBG));
    EXPECT_FALSE(perk.connectorBG->IsBelow(root->GetTransform())) << "it lies below all items";

    std::vector<std::string> heard;
    const auto hear = [&heard](std::string what) {
        // Serves both kinds of callback: without a pointer the pack is empty and adds "", with one
        // its number is appended, as in "perk pressed by 2". The words are moved into the inner
        // function, which outlives the call of hear.
        return [&heard, what = std::move(what)](Object& on, auto... pointer) {
            heard.push_back(on.Name() + what + (std::to_string(pointer) + ... + ""));
        };
    };
    // Entering and pressing are heard, the other two callbacks stay empty. Leaving must therefore
    // pass without a call, and the list shows nothing for it.
    perk.SetCallback(UIItemCallback::Callback(hear(" entered")), {},
                     UIItemCallback::CallbackInputDependent(hear(" pressed by ")), {});
    engine::PointerEvent event;
    event.pointer = 2;
    engine::Execute<&engine::PointerEnterHandler::OnPointerEnter>(*root, event);
    engine::Execute<&engine::PointerExitHandler::OnPointerExit>(*root, event);
    engine::Execute<&engine::PointerDownHandler::OnPointerDown>(*root, event);
    EXPECT_THAT(heard, ElementsAre("perk entered", "perk pressed by 2"));
}

/*
 * Drives the movement stick and the flying stick of the joystick panel with simulated fingers and
 * checks what they report and where their parts stand. The fixture builds the panel, listens to
 * the shared joystick events and keeps what it hears in a list of words and a direction, which
 * each test reads after moving its fingers. The last two tests need no panel: they check the
 * arithmetic of the floating base and of the camera-relative direction on its own.
 */
#include "HudFixture.h"
#include "client/ui/game/hud/HeldStick.h"
#include "client/ui/game/hud/RollStick.h"
#include "client/ui/game/hud/UIJoystickControlPanel.h"
#include "client/world/input/CustomManager.h"

namespace Ombrin {

using engine::TouchPhase;
using engine::Vector2;
using engine::Vector3;
using testing::ElementsAre;
using testing::IsEmpty;

class StickTest : public HudTest {
protected:
    // The tree of named objects stands before the panel component is added, and one pass of the
    // world follows before a test touches anything. The centre of "move" at (200, 200) is where
    // the tests put their fingers down.
    StickTest() {
        MakeButton("move", {100, 100, 200, 200});
        MakeButton("move/touch", {60, 60, 80, 80});
        Make("fly_joycon", {0, 400, 200, 100});
        MakeButton("fly_joycon/bg", {0, 0, 200, 100});
        Make("fly_joycon/bg/touch", {80, 0, 40, 40});
        panel->AddComponent<UIJoystickControlPanel>();
        JoystickEvents& events = JoystickEvents::Get();
        events.moveStarted.Add(engine::Bind(canvas.Get(), [this] { heard.emplace_back("start"); }));
        events.moveEnded.Add(engine::Bind(canvas.Get(), [this] { heard.emplace_back("end"); }));
        events.mountClicked.Add(engine::Bind(canvas.Get(), [this] { heard.emplace_back("mount"); }));
        events.moved.Add(engine::Bind(canvas.Get(), [this](Vector3 direction) { way = direction; }));
        world.Pass(0.1);
    }
    // Reading also empties the list, so each check covers just what was heard since the last one.
    // The direction in way is not reset.
    std::vector<std::string> Heard() { return std::exchange(heard, {}); }
    Vector2 Base() const { return Vector2(panel->GetTransform().Find("move")->LocalPosition()); }

    std::vector<std::string> heard;
    Vector3 way{0};
};

TEST_F(StickTest, BelongsToTheFingerThatTookIt) {
    Finger(1, TouchPhase::Began, {200, 200});
    Finger(1, TouchPhase::Moved, {230, 240});
    EXPECT_THAT(Heard(), ElementsAre("start"));
    // From (200, 200) to (230, 240) is an offset of (30, 40). The screen's y becomes z, and y
    // stays zero.
    EXPECT_EQ(way, Vector3(30, 0, 40));
    Finger(2, TouchPhase::Began, {210, 200});
    Finger(2, TouchPhase::Moved, {150, 150});
    Finger(2, TouchPhase::Ended, {150, 150});
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_EQ(way, Vector3(30, 0, 40));
    Finger(1, TouchPhase::Ended, {230, 240});
    EXPECT_THAT(Heard(), ElementsAre("end"));
    EXPECT_EQ(Base(), Vector2(100, 100));
}

TEST_F(StickTest, ATapOnTheKnobMountsAndADragDoesNot) {
    Tap({200, 200});
    EXPECT_THAT(Heard(), ElementsAre("mount"));
    Finger(1, TouchPhase::Began, {200, 200});
    // Fifteen units are enough to count as a drag, so the lift ends a movement and no mount is
    // asked for.
    Finger(1, TouchPhase::Moved, {215, 200});
    Finger(1, TouchPhase::Ended, {215, 200});
    EXPECT_THAT(Heard(), ElementsAre("start", "end"));
}

TEST_F(StickTest, EndsOnceWhenItIsTakenAway) {
    // Heard() throws away the start, so that the checks below see nothing but how the hold ended.
    const auto hold = [this] {
        Finger(1, TouchPhase::Began, {200, 200});
        Finger(1, TouchPhase::Moved, {240, 200});
        Heard();
    };
    hold();
    // The end comes while the finger is still down. Its later move and lift must neither start the
    // stick again nor report a second end.
    Common::ClientEvent::ClientEventManager::Raise(Common::ClientEvent::CE_SceneLoadFinished);
    Finger(1, TouchPhase::Moved, {280, 200});
    Finger(1, TouchPhase::Ended, {280, 200});
    EXPECT_THAT(Heard(), ElementsAre("end"));
    hold();
    panel->SetActive(false);
    Finger(1, TouchPhase::Ended, {240, 200});
    EXPECT_THAT(Heard(), ElementsAre("end"));
}

// In scenes that one only flies through.
TEST_F(StickTest, ASecondStickLeadsAside) {
    // Make with nothing but a path serves here to get at the object that the constructor already
    // built.
    EXPECT_FALSE(Make("fly_joycon")->IsActive());
    world.Enter("client { map_type: 13 }");
    EXPECT_TRUE(Make("fly_joycon")->IsActive());
    EXPECT_FALSE(Make("move")->IsActive());
    const auto knob = [this] { return Vector2(Make("fly_joycon/bg/touch")->GetTransform().LocalPosition()); };
    const Vector2 rest = knob();
    Finger(1, TouchPhase::Began, {100, 450});
    Finger(1, TouchPhase::Moved, {130, 480});
    // The finger moves by (30, 30), but the knob follows sideways only: its height becomes 0,
    // whatever it was at rest.
    EXPECT_EQ(knob() - rest, Vector2(30, -rest.y));
    EXPECT_THAT(Heard(), IsEmpty());
    Finger(1, TouchPhase::Ended, {130, 480});
    EXPECT_EQ(knob(), rest);
}

TEST(FloatingStickTest, FollowsWhoeverGoesFartherThanItsKnob) {
    const struct {
        Vector2 by, offset, knob, base;
    } steps[] = {
        {{30, 40}, {30, 40}, {30, 40}, {100, 100}},
        {{30, 40}, {60, 80}, {30, 40}, {130, 140}},
        {{-30, -40}, {0, 0}, {0, 0}, {130, 140}},
        {{0, 0}, {0, 0}, {0, 0}, {130, 140}},
    };
    // The first step (30, 40) is exactly 50 long and leaves the base alone. The second makes the
    // offset (60, 80), 100 long, so the knob stays at (30, 40) and the base takes up the other
    // (30, 40). Going back by (-30, -40) then gives zero at once, as the excess is not kept.
    constexpr float Reach = 50;
    FloatingStick stick;
    stick.Take({100, 100});
    for (const auto& step : steps) {
        const Vector2 offset = stick.Move(step.by, Reach);
        EXPECT_TRUE(engine::AreEqual(offset, step.offset));
        EXPECT_TRUE(engine::AreEqual(FloatingStick::Knob(offset, Reach), step.knob));
        EXPECT_TRUE(engine::AreEqual(stick.base, step.base));
    }
}

TEST(RollStickTest, LeadsWhereItPointsAsTheCameraSeesIt) {
    // From high above, as usual.
    const engine::Quaternion lookingDownAndRight = engine::Euler(60, 90, 0);
    // (5, 5) shrinks to length one, √0.5 on each axis. With the camera turned by 90 degrees, its
    // right is -z and its up leans towards +x, of which sin 60° = √0.75 lies level. The height is
    // dropped without stretching the rest back to length one.
    const Vector3 upAndRight = RollStick::Direction({5, 5}, lookingDownAndRight);
    EXPECT_NEAR(upAndRight.x, std::sqrt(0.5f) * std::sqrt(0.75f), 1e-5);
    EXPECT_NEAR(upAndRight.z, -std::sqrt(0.5f), 1e-5);
    EXPECT_EQ(upAndRight.y, 0);
    EXPECT_EQ(RollStick::Direction({0, 0}, lookingDownAndRight), Vector3(0));
}

}

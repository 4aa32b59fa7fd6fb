/*
 * Plays tween components on one object and compares its state at chosen moments with numbers
 * worked out beforehand. The fixture registers the component types, sets the screen to 800 by 600
 * and makes the object; Add gives it an animation with a linear ease, so half the time means half
 * the way. Tests set the fields first and then play, because a tween takes its settings when it is
 * made. One test builds the same component from JSON, and the last one follows a path.
 */
#include <gtest/gtest.h>

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/Graphics.h"
#include "engine/motion/MotionTypes.h"
#include "engine/motion/TweenAnimation.h"
#include "engine/motion/TweenPath.h"
#include "engine/object/ObjectContent.h"
#include "engine/render/Camera.h"
#include "engine/ui/CanvasParts.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

class Listener : public Component {
public:
    // Shared by all listeners, since the test that reads it has no access to the component made
    // from JSON; the fixture empties it before each test.
    static inline std::string s_heard;
    void Hear(std::string text) { s_heard += text; }
    // Makes Hear known by name, so that calls written in content can reach it.
    static void Fields(FieldList& fields) { fields.Operation("Hear", &Listener::Hear); }
};

class MotionTest : public testing::Test {
protected:
    MotionTest() {
        // The types must be known before components are added or content names them.
        AddInterfaceTypes();
        AddMotionTypes();
        Types::Add<Listener>();
        Screen::SetSize(800, 600);
        Listener::s_heard.clear();
        moved = Object::CreateWith<RectTransform>("moved");
    }
    ~MotionTest() override { EndServices(); }

    // Takes a second, at an even pace, once somebody plays it.
    Ref<TweenAnimation> Add(TweenKind kind) const {
        const Ref<TweenAnimation> animation = moved->AddComponent<TweenAnimation>();
        animation->kind = kind;
        animation->ease = Ease::Linear;
        return animation;
    }
    Vector3 Position() const { return moved->GetTransform().Position(); }

    Ref<Object> moved;
};

}

TEST_F(MotionTest, EachKindComesToItsEndAndGoesBack) {
    const Ref<Text> text = moved->AddComponent<Text>();
    const Ref<CanvasGroup> group = moved->AddComponent<CanvasGroup>();
    const Ref<Camera> camera = moved->AddComponent<Camera>();
    // A known start: the aspect is later tweened from 1 to 2.
    camera->aspect = 1;
    const Ref<Object> parent = Object::Create("parent");
    parent->GetTransform().SetPosition({100, 0, 0});
    auto& place = static_cast<RectTransform&>(moved->GetTransform());
    // Keeps the local place, so the object now stands at 100 in the world and at 0 locally. Move
    // and LocalMove would otherwise not be told apart.
    place.SetParent(&parent->GetTransform(), Keep::LocalPlace);

    const auto vector = [](Vector3 read) { return Vector4(read, 0); };
    const auto number = [](float read) { return Vector4(read, 0, 0, 0); };
    const auto rect = [](Rect read) { return Vector4(read.x, read.y, read.width, read.height); };
    const struct {
        TweenKind kind;
        Vector4 end;
        std::function<Vector4()> read;
    } cases[] = {
        {TweenKind::Move, {0, 4, 0, 0}, [&] { return vector(place.Position()); }},
        {TweenKind::LocalMove, {0, 4, 0, 0}, [&] { return vector(place.LocalPosition()); }},
        {TweenKind::LocalRotate, {0, 90, 0, 0}, [&] { return vector(place.LocalEulerAngles()); }},
        {TweenKind::Scale, {3, 1, 1, 0}, [&] { return vector(place.LocalScale()); }},
        {TweenKind::Size, {200, 50, 0, 0}, [&] { return Vector4(place.SizeDelta(), 0, 0); }},
        {TweenKind::Colour, {0, 1, 0, 0}, [&] { return Vector4(text->GetColour()); }},
        {TweenKind::Fade, {0.5f, 0, 0, 0}, [&] { return number(group->Alpha()); }},
        {TweenKind::CameraAspect, {2, 0, 0, 0}, [&] { return number(camera->aspect); }},
        {TweenKind::CameraBackground, {0, 1, 0, 0}, [&] { return Vector4(camera->clearColour); }},
        {TweenKind::CameraFieldOfView, {40, 0, 0, 0}, [&] { return number(camera->fieldOfView); }},
        {TweenKind::CameraOrthographicSize, {7, 0, 0, 0}, [&] { return number(camera->orthographicSize); }},
        {TweenKind::CameraPixelRect, {400, 0, 400, 300}, [&] { return rect(camera->PixelRect()); }},
        {TweenKind::CameraRect, {0.5f, 0, 0.5f, 1}, [&] { return rect(camera->viewport); }},
    };
    for (const auto& [kind, end, read] : cases) {
        SCOPED_TRACE(static_cast<int>(kind));
        const Vector4 start = read();
        const Ref<TweenAnimation> animation = Add(kind);
        // Fills the end in all four forms; the kind decides which of them is used.
        animation->endVector = Vector3(end);
        animation->endNumber = end.x;
        animation->endColour = {end.r, end.g, end.b, end.a};
        animation->endRect = {end.x, end.y, end.z, end.w};
        animation->Play();
        Frame::Step(0.5);
        // After half a second of one the value must lie midway. Move, for example, goes from (100,
        // 0, 0) to (0, 4, 0) and passes (50, 2, 0).
        EXPECT_LT(glm::length(read() - (start + end) / 2.0f), 0.01f);
        // Goes well past the end, where the value must stay.
        Frame::Step(1);
        EXPECT_LT(glm::length(read() - end), 0.01f);
        // Also puts the object back for the next case.
        animation->Rewind();
        EXPECT_LT(glm::length(read() - start), 0.01f);
    }
}

TEST_F(MotionTest, TurnsGoTheShorterWayUnlessTheyAreRelative) {
    const struct {
        float from, end;
        bool isRelative;
        // 350 to 10 goes 20 degrees through 0 and not 340 back. Half a turn is equally long both
        // ways and keeps the direction of the numbers, so 180 to 0 passes 90 and 180 to 360 passes
        // 270. Only the relative turn goes the full 360.
        float half;
    } cases[] = {{350, 10, false, 0}, {180, 0, false, 90}, {180, 360, false, 270}, {0, 360, true, 180}};
    for (const auto& example : cases) {
        moved->GetTransform().SetLocalEulerAngles({0, 0, example.from});
        const Ref<TweenAnimation> animation = Add(TweenKind::LocalRotate);
        animation->endVector = {0, 0, example.end};
        animation->isRelative = example.isRelative;
        animation->Play();
        Frame::Step(0.5);
        // Compares as angles, so that 359.99 counts as close to 0.
        EXPECT_NEAR(DeltaAngle(moved->GetTransform().LocalEulerAngles().z, example.half), 0, 0.01f) << example.from;
        // The animation is only half done and would go on turning the object during the next case.
        animation->DestroyNow();
    }
}

TEST_F(MotionTest, PunchesAndShakesComeToRestWhereTheyBegan) {
    for (const TweenKind kind : {TweenKind::PunchPosition, TweenKind::ShakePosition}) {
        const Vector3 start = Position();
        const Ref<TweenAnimation> animation = Add(kind);
        animation->endVector = {3, 2, 1};
        animation->Play();
        Frame::Step(0.05);
        // Early in the second the object must be clearly away from its start, or the check for
        // rest below would prove nothing.
        EXPECT_GT(Distance(Position(), start), 0.5f);
        Frame::Step(1);
        EXPECT_TRUE(AreEqual(Position(), start));
    }
}

TEST_F(MotionTest, TextsAreWrittenWithoutBrokenMarks) {
    const Ref<Text> text = moved->AddComponent<Text>();
    text->SetText("old");
    const Ref<TweenAnimation> animation = Add(TweenKind::Text);
    animation->endText = "a<b>你<color=red>c</color></b>d";
    animation->Play();
    // Four characters can be seen, so each quarter of a second adds one; the marks take no time.
    // Marks that are open at that point are closed, and the colour mark does not appear before its
    // first letter.
    for (const char* expected :
         {"a", "a<b>你</b>", "a<b>你<color=red>c</color></b>", "a<b>你<color=red>c</color></b>d"}) {
        Frame::Step(0.25);
        EXPECT_EQ(text->GetText(), expected);
    }
    animation->Rewind();
    EXPECT_EQ(text->GetText(), "old");
}

TEST_F(MotionTest, ContentSetsThemUpAndHearsOfTheirEnd) {
    // The listener is named as the type registry writes a class in an unnamed namespace. Two loops
    // back and forth take two seconds.
    const TemplateObject made = ObjectContent::Read(*Json::Parse(R"({"components": [
        {"type": "(anonymous namespace).Listener"},
        {"type": "engine.TweenAnimation", "fields": {
            "kind": "localMove", "id": "open", "ease": 1, "endVector": [0, 10, 0], "loops": 2, "loopKind": "backAndForth",
            "startCalls": [{"target": "", "operation": "Hear", "value": "start "}],
            "completeCalls": [{"target": "", "operation": "Hear", "value": "end "}]}}]})"),
                                                    {});
    const Ref<Object> panel = made->Copy();
    Frame::Step(0.5);
    EXPECT_FLOAT_EQ(panel->GetTransform().LocalPosition().y, 5);
    Frame::Step(1);
    // 1.5 seconds in, the second loop is halfway back from 10.
    EXPECT_FLOAT_EQ(panel->GetTransform().LocalPosition().y, 5);
    // The start is called once, not again for the second loop, and the end not before both are
    // over.
    EXPECT_EQ(Listener::s_heard, "start ");
    Frame::Step(1);
    EXPECT_EQ(Listener::s_heard, "start end ");
    // A button could do this.
    EXPECT_TRUE(panel->Send("Restart"));
    Frame::Step(0.5);
    EXPECT_FLOAT_EQ(panel->GetTransform().LocalPosition().y, 5);
    // Destroys the panel in the middle of a motion; a frame later no tween may be left behind.
    panel->DestroyNow();
    Frame::Step(0.1);
    EXPECT_EQ(Tween::Count(), 0u);
}

TEST_F(MotionTest, PlaysAnewWithOtherSettings) {
    moved->SetActive(false);
    const Ref<TweenAnimation> animation = Add(TweenKind::LocalMove);
    animation->id = "door";
    animation->endVector = {10, 0, 0};
    // Hidden panels prepare their motions, too.
    animation->RestartAll("door");
    Frame::Step(2);
    EXPECT_FLOAT_EQ(Position().x, 10);

    // The tween already made does not take this over; a new one has to be made.
    animation->endVector = {20, 0, 0};
    animation->Rewind();
    // Takes the tween away, so the Play that follows has nothing to move.
    animation->Kill();
    animation->Play();
    Frame::Step(0.5);
    EXPECT_FLOAT_EQ(Position().x, 0);
    // Makes a new tween with the present settings but leaves it standing until Play.
    animation->Renew();
    Frame::Step(0.5);
    EXPECT_FLOAT_EQ(Position().x, 0);
    animation->Play();
    Frame::Step(0.5);
    // Halfway to the new end of 20, not the old end of 10.
    EXPECT_FLOAT_EQ(Position().x, 10);

    const Ref<TweenAnimation> fade = Add(TweenKind::Fade);
    // The object has nothing that could fade, so neither Play nor Renew may make a tween.
    EXPECT_FALSE(fade->IsValid());
    fade->Play();
    fade->Renew();
    EXPECT_FALSE(fade->Current().Exists());
}

TEST_F(MotionTest, PathsGoOnFromWhereTheObjectStands) {
    const Ref<TweenPath> path = moved->AddComponent<TweenPath>();
    path->ease = Ease::Linear;
    path->waypoints = {{3, 0, 0}, {3, 1, 0}};
    path->Play();
    Frame::Step(0.5);
    // The way is 3 + 1 = 4 long and is covered at an even pace, so half the time leads 2 along it,
    // regardless of the number of points.
    EXPECT_TRUE(AreEqual(Position(), {2, 0, 0}));
    path->waypoints.push_back({9, 9, 9});
    // Waits two seconds before it moves, so the object still stands at 2 after 1.9.
    path->RestartFromHere(2);
    Frame::Step(1.9);
    EXPECT_TRUE(AreEqual(Position(), {2, 0, 0}));
    Frame::Step(0.6);
    // Half a second into the new run. From (2, 0, 0) the way is 1 + 1 long, and half of it leads
    // to the corner.
    EXPECT_TRUE(AreEqual(Position(), {3, 0, 0}));
    Frame::Step(1);
    // The point added after Play is not visited: the path keeps the points it was made with.
    EXPECT_TRUE(AreEqual(Position(), {3, 1, 0}));
}

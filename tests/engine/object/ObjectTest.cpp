/*
 * Tests objects, components and transforms: the order of hooks, destruction, copying, reading from
 * content, searching, placing and tasks. Noter writes its hooks into a shared diary, which the
 * tests take and compare, while ActsOnce lets a test run its own code inside a hook. Walker and
 * Runner carry one field of many kinds for copying and reading. The fixture registers the types
 * that content refers to by name, and after each test it ends the services and checks that no
 * object is left.
 */
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"
#include "engine/object/ObjectContent.h"
#include "engine/object/ObjectWorld.h"

using namespace engine;

namespace {

// Shared by all Noters. The fixture empties it before each test, and Taken empties it on each
// reading.
std::vector<std::string> s_diary;
using Diary = std::vector<std::string>;

// Not a component itself, which lets the tests search and refer to components by an interface they
// implement.
struct Speaker {
    virtual ~Speaker() = default;
    virtual std::string Say() const = 0;
};

// Notes every hook as "<object> <hook>".
class Noter : public Component, public Speaker {
public:
    std::string Say() const override { return GetObject().Name(); }
    void Note(std::string what) { s_diary.push_back(GetObject().Name() + " " + std::move(what)); }

    void Created() override { Note("created"); }
    void Enabled() override { Note("enabled"); }
    void Started() override { Note("started"); }
    void FixedStep() override { Note("fixed"); }
    void EachFrame() override { Note("frame"); }
    void LateInFrame() override { Note("late"); }
    void Disabled() override { Note("disabled"); }
    void Destroyed() override { Note("destroyed"); }
};

enum class Mood { Calm, Wild };

// A plain structure with its own field list, so that a reference nested in a list has to be read
// and copied correctly too.
struct Step {
    Ref<Object> place;
    float seconds = 0;

    static void Fields(FieldList& fields) {
        fields.Add("place", &Step::place);
        fields.Add("seconds", &Step::seconds);
    }
};

class Walker : public Component {
public:
    std::string title = "walker";
    Mood mood = Mood::Calm;
    std::vector<Step> route;
    Ref<Walker> friendOf;
    Ref<Speaker> speaker;
    Curve pace;
    LayerMask sees;
    float heard = 0;

    void Hear(float value) { heard = value; }
    void Forget() { heard = 0; }

    static void Fields(FieldList& fields) {
        fields.Add("title", &Walker::title);
        // The names follow the order of the enumerators, so "calm" stands for 0 and "wild" for 1.
        fields.Add("mood", &Walker::mood, {"calm", "wild"});
        fields.Add("route", &Walker::route);
        fields.Add("friend", &Walker::friendOf);
        fields.Add("speaker", &Walker::speaker);
        fields.Add("pace", &Walker::pace);
        fields.Add("sees", &Walker::sees);
        // Operations can be called by name through Object::Send, with or without a value.
        fields.Operation("Hear", &Walker::Hear);
        fields.Operation("Forget", &Walker::Forget);
    }
};

class Runner : public Walker {
public:
    int speed = 1;

    static void Fields(FieldList& fields) {
        // The inherited fields have to be listed here as well, or content could set nothing but
        // the speed of a Runner.
        Walker::Fields(fields);
        fields.Add("speed", &Runner::speed);
    }
};

// Adding it to an object replaces the transform that is there, so references to the old one must
// not be used afterwards.
class Rectangle : public Transform {};

class Follower : public Component {
public:
    int moves = 0;
    void PlaceChanged() override { ++moves; }
};

class ActsOnce : public Component {
public:
    using Act = std::function<void(Component&)>;
    // Each runs at most once per assignment and may be set again later.
    Act act, whenEnabled, whenDisabled, whenDestroyed;

    void EachFrame() override { Do(act); }
    void Enabled() override { Do(whenEnabled); }
    void Disabled() override { Do(whenDisabled); }
    void Destroyed() override { Do(whenDestroyed); }

private:
    // The function moves into a local before the call. It may destroy this component, and its
    // captures must live until it returns; the emptied member also keeps a nested hook from
    // running it again.
    void Do(Act& once) {
        if (const auto now = std::exchange(once, nullptr))
            now(*this);
    }
};

// A registered type that is no component, for content that wrongly uses it as one.
class Table : public Asset {};

class ObjectTest : public testing::Test {
protected:
    ObjectTest() {
        s_diary.clear();
        Types::Add<Noter, Walker, Runner, Table>();
    }
    // The references held by a test body are gone by now, so an object still counted here was left
    // behind by the world itself.
    ~ObjectTest() override {
        EndServices();
        EXPECT_EQ(ObjectWorld::ObjectCount(), 0u);
    }
    // Hands over the notes and leaves the diary empty, so the next check sees only what came
    // after.
    static Diary Taken() { return std::exchange(s_diary, {}); }
};

}

TEST_F(ObjectTest, HooksComeInTheirOrder) {
    const Ref<Object> lamp = Object::Create("lamp");
    lamp->AddComponent<Noter>();
    EXPECT_EQ(Taken(), (Diary{"lamp created", "lamp enabled"}));
    Frame::Step(0.02);
    EXPECT_EQ(Taken(), (Diary{"lamp started", "lamp fixed", "lamp frame", "lamp late"}));
    // A frame passes while the lamp is off and leaves no note. Switching it on again brings
    // "enabled" but not a second "started".
    lamp->SetActive(false);
    Frame::Step(0.02);
    lamp->SetActive(true);
    EXPECT_EQ(Taken(), (Diary{"lamp disabled", "lamp enabled"}));
    lamp->Destroy();
    // Destroy works at the end of the frame. Searches stop finding the object at once, yet
    // references and components stay valid, and it still gets its hooks for the frame that
    // follows.
    EXPECT_FALSE(Object::Find("lamp"));
    EXPECT_TRUE(lamp);
    EXPECT_TRUE(lamp->GetComponent<Noter>());
    // Too short for a fixed step, so "fixed" is missing from the notes.
    Frame::Step(0.001);
    EXPECT_EQ(Taken(), (Diary{"lamp frame", "lamp late", "lamp disabled", "lamp destroyed"}));
    EXPECT_FALSE(lamp);
}

TEST_F(ObjectTest, MovesAreToldOnceUntilThePlaceIsRead) {
    const Ref<Object> cart = Object::Create("cart");
    const Ref<Object> load = Object::Create("load", &cart->GetTransform());
    const Ref<Follower> follower = load->AddComponent<Follower>();
    const auto movesOf = [&](const std::function<void()>& change) {
        // Reading the place first makes the next change count. Without it, a change still unread
        // from the previous case would swallow the new notice.
        load->GetTransform().LocalToWorld();
        follower->moves = 0;
        change();
        return follower->moves;
    };
    EXPECT_EQ(movesOf([&] { load->GetTransform().SetLocalPosition({1, 0, 0}); }), 1);
    // Two changes of the parent with no reading in between are told to the child once.
    EXPECT_EQ(movesOf([&] {
                  cart->GetTransform().SetEulerAngles({0, 90, 0}), cart->GetTransform().SetPosition({});
              }),
              1);
    EXPECT_EQ(movesOf([&] { load->GetTransform().SetParent(nullptr, Keep::LocalPlace); }), 1);
    // A change of layer is told through the same hook as a move.
    EXPECT_EQ(movesOf([&] { load->SetLayer(5), load->SetLayer(5); }), 1);
    // The load left the cart two cases earlier, so the cart's moves no longer concern it.
    EXPECT_EQ(movesOf([&] { cart->GetTransform().SetPosition({7, 0, 0}); }), 0);
    // A disabled component isn't told of moves.
    EXPECT_EQ(movesOf([&] { follower->SetEnabled(false), load->GetTransform().SetPosition({1, 2, 3}); }), 0);
}

TEST_F(ObjectTest, AnotherKindOfTransformCarriesItsChildrenOn) {
    const Ref<Object> panel = Object::Create("panel");
    const Ref<Object> icon = Object::Create("icon", &panel->GetTransform());
    icon->GetTransform().SetPosition({0, 1, 0});
    // Reading the position here means that the icon's place has been worked out under the old
    // transform. It must still be renewed when the new one moves.
    EXPECT_EQ(icon->GetTransform().Position(), Vector3(0, 1, 0));
    panel->AddComponent<Rectangle>();
    // GetTransform is called anew, since the panel now has another transform.
    panel->GetTransform().SetPosition({5, 0, 0});
    EXPECT_EQ(icon->GetTransform().Position(), Vector3(5, 1, 0));
}

TEST_F(ObjectTest, WhatWasCopiedIsChangedLikeAnythingElse) {
    const Ref<Object> root = Object::Create("root");
    for (const char* const name : {"first", "last"})
        Object::Create(name, &root->GetTransform());
    Transform& copy = root->Copy()->GetTransform();
    const Ref<Object> first = copy.Find("first")->GetObject();
    first->AddComponent<Rectangle>();
    Frame::Step(0.01);
    // Compares addresses: the parent's list of children must hold the new transform and not the
    // one it replaced.
    EXPECT_EQ(&copy.Child(0), &first->GetTransform());
    // Setting the parent it already has must not move the child to the end, behind "last".
    first->GetTransform().SetParent(&copy);
    EXPECT_EQ(first->GetTransform().SiblingIndex(), 0);
}

TEST_F(ObjectTest, AnotherKindOfTransformMayComeWhileTheTreeIsSwitchedOn) {
    const Ref<Object> panel = Object::Create("panel");
    panel->SetActive(false);
    const Ref<Object> first = Object::Create("first", &panel->GetTransform());
    const Ref<Object> second = Object::Create("second", &panel->GetTransform());
    // The panel is off, so "enabled" has not run yet when the function is assigned. It then swaps
    // the transform of the second child while the switch is still passing through the children,
    // and that child must not be skipped.
    first->AddComponent<ActsOnce>()->whenEnabled = [&](Component&) { second->AddComponent<Rectangle>(); };
    panel->SetActive(true);
    EXPECT_TRUE(second->IsActiveInScene());
}

TEST_F(ObjectTest, WhatNeverWasActiveGetsNoHook) {
    // A component that was never active gets no "created", and therefore no "disabled" or
    // "destroyed" at its end either.
    const Ref<Object> lamp = Object::Create("lamp");
    lamp->SetActive(false);
    lamp->AddComponent<Noter>();
    lamp->DestroyNow();
    EXPECT_FALSE(lamp);
    EXPECT_TRUE(Taken().empty());
}

TEST_F(ObjectTest, ActivityRunsThroughTheTreeBeforeSetActiveReturns) {
    const Ref<Object> root = Object::Create("root");
    const Ref<Object> child = Object::Create("child", &root->GetTransform());
    const Ref<Object> off = Object::Create("off", &root->GetTransform());
    off->SetActive(false);
    for (const auto& object : {root, child, off})
        object->AddComponent<Noter>();
    // Drops the notes made by adding the components.
    Taken();
    root->SetActive(false);
    // "off" is missing because its own flag had already kept it inactive.
    EXPECT_EQ(Taken(), (Diary{"root disabled", "child disabled"}));
    EXPECT_TRUE(child->IsActive());
    EXPECT_FALSE(child->IsActiveInScene());
    // The child's own flag was on all the time, so leaving the inactive parent enables it at once,
    // without waiting for a frame.
    child->GetTransform().SetParent(nullptr);
    EXPECT_EQ(Taken(), (Diary{"child enabled"}));
}

TEST_F(ObjectTest, AThingMayEndItselfAndOthersFromItsHook) {
    const Ref<Object> root = Object::Create("root");
    const Ref<Object> victim = Object::Create("victim", &root->GetTransform());
    victim->AddComponent<Noter>();
    const Ref<ActsOnce> actor = root->AddComponent<ActsOnce>();
    const Ref<Noter> after = root->AddComponent<Noter>();
    // Gets "started" out of the way, so that the notes of the next frame show only what the act
    // changes.
    Frame::Step(0.001);
    Taken();
    // Destroys an object whose turn in this frame is over, then its own component, and goes on
    // using its captures after that. ActsOnce::Do keeps the function alive meanwhile.
    actor->act = [&](Component& self) {
        victim->DestroyNow();
        EXPECT_FALSE(victim);
        self.DestroyNow();
        EXPECT_FALSE(actor);
        const Ref<Noter> late = Object::Create("late")->AddComponent<Noter>();
        EXPECT_TRUE(late);
    };
    Frame::Step(0.001);
    // The victim had its frame before the act and never reaches "late". The object made during the
    // act is too new for "frame", but is started and gets "late" in the same frame.
    EXPECT_EQ(Taken(), (Diary{"victim frame", "victim disabled", "victim destroyed", "late created", "late enabled",
                              "root frame", "late started", "root late", "late late"}));
    // A single component can be destroyed as well. It is hidden from GetComponent immediately, so
    // adding another gives a new one even before the frame ends.
    after->Destroy();
    EXPECT_FALSE(root->GetComponent<Noter>());
    EXPECT_NE(root->AddComponent<Noter>(), after);
}

TEST_F(ObjectTest, WhatGoesMayTakeTheOthersAlong) {
    const ActsOnce::Act acts[] = {
        [](Component& self) { self.GetObject().DestroyNow(); },
        [](Component& self) { self.GetTransform().Root().GetObject().DestroyNow(); },
        [](Component& self) { self.GetTransform().Root().DetachChildren(); },
    };
    for (const ActsOnce::Act& act : acts) {
        // Pointers to members choose the hook, which makes six cases with the three acts.
        for (const auto when : {&ActsOnce::whenDisabled, &ActsOnce::whenDestroyed}) {
            const Ref<Object> root = Object::Create("root");
            const Ref<Object> middle = Object::Create("middle", &root->GetTransform());
            const Ref<Object> leaf = Object::Create("leaf", &middle->GetTransform());
            (*middle->AddComponent<ActsOnce>()).*when = act;
            // The hook runs in the middle of this call and destroys the same object again,
            // destroys the tree above it, or detaches it from its parent. In each case the middle
            // and its leaf must be gone on return.
            middle->DestroyNow();
            EXPECT_FALSE(middle || leaf);
            // A frame over what remains shows whether something still refers to the destroyed
            // objects.
            Frame::Step(0.001);
        }
    }
}

TEST_F(ObjectTest, AFailingHookStopsNobody) {
    LogCapture log;
    const Ref<Object> root = Object::Create("root");
    const Ref<ActsOnce> actor = root->AddComponent<ActsOnce>();
    root->AddComponent<Noter>();
    actor->act = [](Component&) { throw std::runtime_error("tripped"); };
    Frame::Step(0.001);
    // The message names the component's type, its object, the hook and the error.
    EXPECT_TRUE(log.Contains("ActsOnce of \"root\", EachFrame: tripped"));
    // The Noter comes after the failing component on the same object and still gets its hooks.
    EXPECT_EQ(s_diary.back(), "root late");
    bool ranAgain = false;
    // A failure does not switch the component off; it takes part in the next frame as before.
    actor->act = [&](Component&) { ranAgain = true; };
    Frame::Step(0.001);
    EXPECT_TRUE(ranAgain);
}

TEST_F(ObjectTest, CopiesPointIntoThemselves) {
    const Ref<Object> root = Object::Create("root");
    const Ref<Object> hand = Object::Create("hand", &root->GetTransform());
    const Ref<Object> stranger = Object::Create("stranger");
    const Ref<Runner> runner = root->AddComponent<Runner>();
    const Ref<Runner> other = hand->AddComponent<Runner>();
    // The references form a net: from root to hand, from hand back to root, and to a stranger
    // outside the tree. The first two must be turned to the copies, the last must stay as it is.
    runner->speaker = hand->AddComponent<Noter>();
    runner->friendOf = other;
    other->friendOf = runner;
    runner->route = {{hand, 1}, {stranger, 2}};
    runner->speed = 7;
    hand->GetTransform().SetLocalPosition({1, 2, 3});
    Taken();

    const Ref<Object> copy = root->Copy();
    EXPECT_EQ(copy->Name(), "root(Clone)");
    // The hand's is the only Noter in the tree, and it was created anew in the copy.
    EXPECT_EQ(Taken(), (Diary{"hand created", "hand enabled"}));
    const Ref<Object> copiedHand = copy->GetTransform().Find("hand")->GetObject();
    const Ref<Runner> copied = copy->GetComponent<Runner>();
    EXPECT_EQ(copied->speed, 7);
    EXPECT_EQ(copied->friendOf, copiedHand->GetComponent<Runner>());
    // Follows the circle once round: the copied hand must point back to the copied root and not to
    // the original.
    EXPECT_EQ(copied->friendOf->friendOf, copied);
    // The field holds an interface, so it is turned into a component reference before comparing.
    EXPECT_EQ(copied->speaker.As<Component>(), copiedHand->GetComponent<Noter>());
    EXPECT_EQ(copied->route[0].place, copiedHand);
    EXPECT_EQ(copied->route[1].place, stranger);
    EXPECT_TRUE(AreEqual(copiedHand->GetTransform().Position(), {1, 2, 3}));

    copy->DestroyNow();
    // Destroying the copy must leave the original's references alone.
    EXPECT_EQ(runner->friendOf, other);
    // An inactive copy runs no hooks; the notes below come from destroying the first copy.
    root->CopyInactive();
    EXPECT_EQ(Taken(), (Diary{"hand disabled", "hand destroyed"}));

    // What goes with the frame does not come back in a copy.
    hand->Destroy();
    runner->Destroy();
    const Ref<Object> rest = root->Copy();
    // Both were still alive when the copy was made, but had already been marked to go.
    EXPECT_EQ(rest->GetTransform().ChildCount(), 0);
    EXPECT_FALSE(rest->GetComponent<Runner>());
}

TEST_F(ObjectTest, ContentDescribesATree) {
    const auto content = Json::Parse(
        R"({"name":"root","active":false,"tag":"Light","layer":"Terrain","position":[1,2,3],"rotation":[0,90,0],"scale":[2,2,2],
        "components":[{"type":"(anonymous namespace).Runner","enabled":false,
        "fields":{"title":"first","mood":"wild","route":[{"place":"arm/hand","seconds":0.5}],"friend":"arm","speaker":"arm/hand",
        "pace":{"wrap":1,"keys":[[0,1,0,0]]},"sees":["Water","Fly"],"speed":3}}],
        "children":[{"name":"arm","components":[{"type":"(anonymous namespace).Walker","fields":{"speaker":null}}],
        "children":[{"name":"hand","components":[{"type":"(anonymous namespace).Noter"}]}]}]})");
    ASSERT_TRUE(content);
    // What is read is a template outside the scene: its components are filled, but no hooks run
    // and Object::Find does not see it, as checked further down.
    const TemplateObject made = ObjectContent::Read(*content, nullptr);
    EXPECT_EQ(made->Tag(), "Light");
    EXPECT_EQ(made->Layer(), Layers::Number("Terrain"));
    // Scaling makes (0, 0, 1) into (0, 0, 2), the turn by 90 degrees makes that (2, 0, 0), and the
    // position adds (1, 2, 3).
    EXPECT_TRUE(AreEqual(made->GetTransform().ToWorld({0, 0, 1}), {3, 2, 3}));
    const Ref<Runner> runner = made->GetComponent<Runner>();
    const Ref<Object> arm = made->GetTransform().Find("arm")->GetObject();
    const Ref<Object> hand = arm->GetTransform().Find("hand")->GetObject();
    EXPECT_FALSE(runner->IsEnabled());
    EXPECT_EQ(runner->title, "first");
    EXPECT_EQ(runner->mood, Mood::Wild);
    ASSERT_EQ(runner->route.size(), 1u);
    EXPECT_EQ(runner->route[0].place, hand);
    EXPECT_EQ(runner->route[0].seconds, 0.5f);
    // The text names an object, and the type of the field decides which of its components is
    // meant.
    EXPECT_EQ(runner->friendOf, arm->GetComponent<Walker>());
    EXPECT_EQ(runner->speaker.As<Component>(), hand->GetComponent<Noter>());
    // With a single key the curve has the value 1 everywhere, also far from that key.
    EXPECT_EQ(runner->pace.At(5), 1);
    EXPECT_EQ(runner->sees, LayerMask::Of({"Water", "Fly"}));
    EXPECT_EQ(runner->speed, 3);
    EXPECT_TRUE(Taken().empty());
    EXPECT_FALSE(Object::Find("root"));

    const Ref<Object> copy = made->Copy();
    // The flag from the content carries over, so hooks wait until the copy is switched on.
    EXPECT_FALSE(copy->IsActive());
    copy->SetActive(true);
    EXPECT_EQ(Taken(), (Diary{"hand created", "hand enabled"}));
    // The number arrives as a double and is converted for Hear. The Runner is disabled in the
    // content and receives the call all the same.
    EXPECT_TRUE(copy->Send("Hear", 2.5));
    EXPECT_EQ(copy->GetComponent<Walker>()->heard, 2.5f);
    // No component offers an operation of this name, which shows in the result and not as an
    // error.
    EXPECT_FALSE(copy->Send("Fly"));
}

TEST_F(ObjectTest, BrokenContentLosesOnlyWhatIsBroken) {
    LogCapture log;
    const auto content = Json::Parse(
        R"({"components":[{"type":"Nothing"},{"type":"(anonymous namespace).Table"},{"type":"(anonymous namespace).Walker",
        "fields":{"title":5,"friend":"nowhere","mood":"wild","route":7}}],"children":[3,{"name":"b","layer":99}]})");
    const TemplateObject made = ObjectContent::Read(*content, nullptr);
    const Ref<Walker> walker = made->GetComponent<Walker>();
    // The mood is read although the title before it has the wrong kind of value; each field fails
    // on its own.
    EXPECT_EQ(walker->mood, Mood::Wild);
    EXPECT_FALSE(walker->friendOf);
    EXPECT_TRUE(log.Contains("Nothing"));
    EXPECT_TRUE(log.Contains("Table"));
    EXPECT_TRUE(log.Contains("\"friend\""));
    // The 3 is no description of an object, yet it still yields a child, so the siblings keep
    // their numbers.
    EXPECT_EQ(made->GetTransform().ChildCount(), 2);
}

TEST_F(ObjectTest, AnEnumerationTakesOnlyItsOwnNumbers) {
    const LogCapture log;
    const auto read = [](int number) {
        const std::string fields = R"("fields":{"mood":)" + std::to_string(number) + "}";
        const auto content = Json::Parse(R"({"components":[{"type":"(anonymous namespace).Walker",)" + fields + "}]}");
        // The mood is returned by value, since the template that holds the walker ends with this
        // statement.
        return ObjectContent::Read(*content, nullptr)->GetComponent<Walker>()->mood;
    };
    EXPECT_EQ(read(1), Mood::Wild);
    // The numbers just outside the valid 0 and 1. The field keeps its default, and each refusal
    // logs one warning.
    for (const int number : {-1, 2})
        EXPECT_EQ(read(number), Mood::Calm);
    EXPECT_EQ(log.Count(LogLevel::Warning), 2u);
}

TEST_F(ObjectTest, ReferencesBeginAtTheRootOrAtTheirOwnObject) {
    const auto content = Json::Parse(
        R"({"children":[{"name":"hand","components":[{"type":"(anonymous namespace).Walker"}]},
        {"name":"arm","components":[{"type":"(anonymous namespace).Walker","fields":{"friend":"./hand"}}],
        "children":[{"name":"hand","components":[{"type":"(anonymous namespace).Walker","fields":{"friend":"hand"}}]}]}]})");
    const TemplateObject made = ObjectContent::Read(*content, nullptr);
    // The order is that of the tree: the hand below the root, then the arm, then the arm's own
    // hand.
    const std::vector<Ref<Walker>> walkers = made->GetComponentsInChildren<Walker>();
    ASSERT_EQ(walkers.size(), 3u);
    // "./hand" begins at the arm itself, whereas the plain "hand" in the next check begins at the
    // root, although it is written on an object of the same name.
    EXPECT_EQ(walkers[1]->friendOf, walkers[2]);
    EXPECT_EQ(walkers[2]->friendOf, walkers[0]);
}

TEST_F(ObjectTest, SearchesWalkDepthFirst) {
    const Ref<Object> a = Object::Create("a");
    const Ref<Object> b = Object::Create("b", &a->GetTransform());
    const Ref<Object> c = Object::Create("c", &b->GetTransform());
    const Ref<Object> d = Object::Create("d", &a->GetTransform());
    // Added against the order of the tree, so the results below can't come from the order of
    // creation.
    for (const auto& object : {d, c, b})
        object->AddComponent<Noter>();
    b->SetActive(false);
    const auto names = [](const std::vector<Ref<Speaker>>& speakers) {
        std::string text;
        for (const auto& speaker : speakers)
            text += speaker->Say();
        return text;
    };
    EXPECT_EQ(names(a->GetComponentsInChildren<Speaker>(Search::WithInactive)), "bcd");
    // With b switched off the search passes over c as well, although c's own flag is on.
    EXPECT_EQ(names(a->GetComponentsInChildren<Speaker>()), "d");
    // Own flags decide, even while everything above is switched off.
    a->SetActive(false);
    EXPECT_EQ(names(a->GetComponentsInChildren<Speaker>()), "d");
    // A search of the whole scene starts above a and finds it inactive, unlike the search that
    // starts at a itself.
    EXPECT_EQ(names(Object::FindComponents<Speaker>()), "");
    // The search upwards begins with the object itself.
    EXPECT_EQ(c->GetComponentInParents<Speaker>()->Say(), "c");
    EXPECT_EQ(a->GetTransform().Find("b/c")->GetObject().Name(), "c");
    // Find follows a path from here and does not look deeper by itself, so c is found only by way
    // of b.
    EXPECT_FALSE(a->GetTransform().Find("c"));
    a->SetActive(true);
    EXPECT_EQ(Object::Find("a/d"), d);
    EXPECT_FALSE(Object::Find("c"));
    a->Destroy();
    EXPECT_FALSE(Object::Find("d") || Object::Find("a/d"));
}

TEST_F(ObjectTest, PlacesFollowTheirParents) {
    const Ref<Object> parent = Object::Create("parent");
    const Ref<Object> child = Object::Create("child");
    Transform& outer = parent->GetTransform();
    Transform& inner = child->GetTransform();
    outer.SetPosition({10, 0, 0});
    outer.SetEulerAngles({0, 90, 0});
    outer.SetLocalScale(Vector3(2));
    inner.SetPosition({10, 0, -4});
    inner.SetParent(&outer);
    // The child lies (0, 0, -4) from the parent. Turning back by 90 degrees gives (4, 0, 0), and
    // halving for the parent's scale gives (2, 0, 0).
    EXPECT_TRUE(AreEqual(inner.LocalPosition(), {2, 0, 0}));
    EXPECT_TRUE(AreEqual(inner.Position(), {10, 0, -4}));
    EXPECT_TRUE(AreEqual(inner.WorldScale(), Vector3(1)));
    const auto moves = inner.MoveCount();
    outer.SetPosition({0, 0, 0});
    // The count changes with the parent's move, before the child's own place has been read.
    EXPECT_NE(inner.MoveCount(), moves);
    EXPECT_TRUE(AreEqual(inner.Position(), {0, 0, -4}));
    // Keeps the local numbers, so (2, 0, 0) now counts in the world and the child jumps.
    inner.SetParent(nullptr, Keep::LocalPlace);
    EXPECT_TRUE(AreEqual(inner.Position(), {2, 0, 0}));
    LogCapture log;
    outer.SetParent(&inner);
    // The outer transform is below the inner one by now, so this would close a circle. It is
    // refused with the one error counted below.
    inner.SetParent(&outer);
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
}

TEST_F(ObjectTest, WhatComesBelowAParentOfScaleZeroHasAPlace) {
    const Ref<Object> parent = Object::Create("parent");
    const Ref<Object> child = Object::Create("child");
    Transform& outer = parent->GetTransform();
    Transform& inner = child->GetTransform();
    outer.SetLocalPlace({1, 2, 3}, Euler(0, 90, 0), {2, 0, 2});
    inner.SetPosition({5, 7, 9});
    inner.SetParent(&outer);
    // Only what lies along the flat axis is lost.
    EXPECT_TRUE(AreEqual(inner.LocalPosition(), Vector3(-3, 0, 2)));
    outer.SetLocalScale(Vector3(0));
    inner.SetPosition({5, 7, 9});
    // With no scale at all, no local place can match the wanted one. Zero is stored, so nothing
    // infinite remains when the scale returns.
    EXPECT_EQ(inner.LocalPosition(), Vector3(0));
    outer.SetLocalScale(Vector3(1));
    // The stored zero puts the child exactly on its parent.
    EXPECT_TRUE(AreEqual(inner.Position(), outer.Position()));
    EXPECT_TRUE(AreEqual(inner.ToLocal(inner.ToWorld({1, 2, 3})), Vector3(1, 2, 3)));
}

TEST_F(ObjectTest, TasksEndWhenTheObjectGoesInactive) {
    struct Sleeper : Component {
        Task Nap() {
            co_await Seconds(0.1);
            s_diary.push_back("woke");
        }
    };
    const Ref<Sleeper> sleeper = Object::Create("bed")->AddComponent<Sleeper>();
    const TaskHandle nap = sleeper->StartTask(sleeper->Nap());
    // Disabling the component leaves its tasks running; it is the object going inactive that ends
    // them.
    sleeper->SetEnabled(false);
    EXPECT_TRUE(nap.IsRunning());
    sleeper->GetObject().SetActive(false);
    EXPECT_FALSE(nap.IsRunning());
    sleeper->GetObject().SetActive(true);
    // This task belongs to the object and not to a component, and ends the same way.
    const TaskHandle ofObject = StartTask(sleeper->GetObject(), sleeper->Nap());
    sleeper->GetObject().SetActive(false);
    EXPECT_FALSE(ofObject.IsRunning());
    sleeper->GetObject().SetActive(true);
    // The component is still disabled, but its object is active, so the task runs. A single "woke"
    // shows that the two earlier tasks were not resumed.
    sleeper->StartTask(sleeper->Nap());
    Frame::Step(0.2);
    EXPECT_EQ(Taken(), (Diary{"woke"}));
}

TEST_F(ObjectTest, PersistentTreesSurviveTheScene) {
    const Ref<Object> keeper = Object::Create("keeper");
    const Ref<Object> below = Object::Create("below", &keeper->GetTransform());
    const Ref<Object> scenery = Object::Create("scenery");
    // Called on the child, it keeps the whole tree, including the parent above.
    below->Persist();
    ObjectWorld::ClearScene();
    EXPECT_TRUE(keeper);
    EXPECT_TRUE(below);
    EXPECT_FALSE(scenery);
}

TEST_F(ObjectTest, AnObjectStaysOnItsLayerWhenThereIsNoSuchOne) {
    const LogCapture log;
    const Ref<Object> object = Object::Create("chest");
    object->SetLayer(5);
    // One below and one above the 32 layers from 0 to 31. Each is refused with a warning, and the
    // layer set before stays.
    for (const int layer : {-1, 32})
        object->SetLayer(layer);
    EXPECT_EQ(object->Layer(), 5);
    EXPECT_EQ(log.Count(LogLevel::Warning), 2);
}

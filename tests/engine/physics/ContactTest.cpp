/*
 * Checks which trigger and touch messages colliders receive, in which order, and at what moment.
 * Listeners write what they hear into one shared diary; ContactTest::Step runs the physics and
 * hands the diary over, leaving it empty for the next comparison. Most tests compare that text
 * directly, while the random scene uses Census, which keeps a set of who is inside and compares it
 * with a fresh search. Leaving can be noted outside a step too, as soon as a collider is switched
 * off or destroyed, so some tests empty the diary themselves.
 */
#include "Scene.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"

namespace {

using Diary = std::vector<std::string>;
// Shared by the listeners of a test, so that the order of messages between different objects can
// be seen.
Diary s_diary;

// Notes what it hears as "<object> + <other>" for entered, "=" for stayed, "-" for left and "!" for touched.
class Listener : public Component {
public:
    // Both run after the note is written, so the diary has the message even if the hook destroys
    // something or throws.
    std::function<void(Collider&)> onEntered, onLeft;

    void TriggerEntered(Collider& other) override {
        Note("+", other);
        if (onEntered)
            onEntered(other);
    }
    void TriggerStayed(Collider& other) override { Note("=", other); }
    void TriggerLeft(Collider& other) override {
        Note("-", other);
        if (onLeft)
            onLeft(other);
    }
    void BodyTouched(Collider& other) override { Note("!", other); }

private:
    void Note(const char* what, const Collider& other) const {
        s_diary.push_back(GetObject().Name() + " " + what + " " + other.GetObject().Name());
    }
};

// Keeps the set of who is inside, and notes whatever does not fit together.
class Census : public Component {
public:
    std::set<Ref<Collider>> inside;

    // The insertion reports false if the collider was already in the set, which means it entered
    // twice without leaving.
    void TriggerEntered(Collider& other) override { Expect(inside.insert(other).second, "entered twice", other); }
    void TriggerStayed(Collider& other) override { Expect(inside.contains(other), "stayed outside", other); }
    void TriggerLeft(Collider& other) override { Expect(inside.erase(other) == 1, "left from outside", other); }
    // An object that goes inactive is not told who left. Kept entries would make the next entering
    // look like a second one.
    void Disabled() override { inside.clear(); }

private:
    void Expect(bool isTrue, const char* what, const Collider& other) const {
        EXPECT_TRUE(isTrue) << other.GetObject().Name() << " " << what << " of " << GetObject().Name();
    }
};

class ContactTest : public PhysicsTest {
protected:
    // The diary is static and would otherwise carry notes over from the test before.
    ContactTest() { s_diary.clear(); }

    static Diary Step() {
        FixedSteps();
        // Returns the notes and empties the diary in one go, including notes made between two
        // steps.
        return std::exchange(s_diary, {});
    }
    // Two objects without a body are not of one body: the check for null keeps two empty results
    // from counting as equal.
    static bool AreOfOneBody(const Object& a, const Object& b) {
        const auto body = a.GetComponentInParents<RigidBody>();
        return body && body == b.GetComponentInParents<RigidBody>();
    }
    static Ref<BoxCollider> Zone(const std::string& name, Vector3 position, Vector3 size) {
        const auto zone = Box(name, position, size);
        zone->SetTrigger(true);
        zone->AddComponent<Listener>();
        return zone;
    }
};

}

TEST_F(ContactTest, WhatIsMovedEntersStaysAndLeaves) {
    Zone("zone", {0, 0, 0}, {2, 2, 2});
    const auto walker = Ball("walker", {5, 0, 0}, 0.5f);
    const struct {
        float x;
        // The zone reaches 1 from its middle and the ball has a radius of 0.5, so they meet within
        // 1.5. At 1.49 the ball is in, at 1.51 it is out, and a jump from 0 to 99 is still heard
        // as leaving.
        Diary heard;
    } steps[] = {
        {5, {}},
        {1.51f, {}},
        {1.49f, {"zone + walker"}},
        {1.49f, {"zone = walker"}},
        {0, {"zone = walker"}},
        {-1.49f, {"zone = walker"}},
        {-1.51f, {"zone - walker"}},
        {-1.51f, {}},
        {0, {"zone + walker"}},
        {99, {"zone - walker"}},
    };
    for (const auto& [x, heard] : steps) {
        walker->GetTransform().SetPosition({x, 0, 0});
        EXPECT_EQ(Step(), heard) << x;
    }
}

TEST_F(ContactTest, ATriggerHearsOfSceneryAndOfOtherTriggers) {
    CollisionMesh square = Square(10);
    Add<MeshCollider>("ground", {0, 0, 0})->SetMesh(&square);
    Box("wall", {3, 0, 0}, {1, 4, 4});
    Zone("beam", {0, 5, 0}, {1, 1, 1});
    const auto camera = Zone("camera", {0, 5, 0}, {0.5f, 0.5f, 0.5f});
    camera->AddComponent<RigidBody>()->SetKinematic(true);
    EXPECT_EQ(Step(), (Diary{"beam + camera", "camera + beam"}));
    camera->SetSize({9, 0.5f, 0.5f});
    // The camera now spans x from -4.5 to 4.5 and meets the wall, which begins at 2.5. Its lower
    // side is at 0.2 - 0.25 = -0.05, just through the ground.
    camera->GetTransform().SetPosition({0, 0.2f, 0});
    EXPECT_EQ(Step(), (Diary{"beam - camera", "camera - beam", "camera + ground", "camera + wall"}));
    // Nothing moves any more, and they are still there.
    EXPECT_EQ(Step(), (Diary{"camera = ground", "camera = wall"}));
    EXPECT_EQ(Step(), (Diary{"camera = ground", "camera = wall"}));
    // The lower side rises to 0.05, so the ground is left while the wall, 4 high, is still met.
    camera->GetTransform().SetPosition({0, 0.3f, 0});
    EXPECT_EQ(Step(), (Diary{"camera - ground", "camera = wall"}));
}

TEST_F(ContactTest, OnlyTriggersAreHeardAndNobodyHearsHimself) {
    // Two solid boxes in the same place send no trigger messages, though both have a listener.
    Box("one", {0, 0, 0}, {2, 2, 2})->AddComponent<Listener>();
    Box("two", {0, 0, 0}, {2, 2, 2})->AddComponent<Listener>();
    const auto zone = Zone("zone", {9, 0, 0}, {2, 2, 2});
    // The controller sits on the zone's own object and must not be reported to it.
    zone->AddComponent<CharacterController>();
    const auto body = Add<RigidBody>("body", {20, 0, 0});
    body->SetKinematic(true);
    body->AddComponent<SphereCollider>();
    Box("part", {20, 0, 0}, {1, 1, 1}, &body->GetTransform())->SetTrigger(true);
    EXPECT_EQ(Step(), Diary());
}

TEST_F(ContactTest, TheBodyHearsForItsParts) {
    const auto body = Add<RigidBody>("body", {0, 0, 0});
    body->SetKinematic(true);
    body->AddComponent<Listener>();
    const auto part = Box("part", {0, 2, 0}, {1, 1, 1}, &body->GetTransform());
    part->AddComponent<Listener>();
    Zone("zone", {9, 2, 0}, {1, 1, 1});
    // Moving the body carries its part from (0, 2, 0) to (9, 2, 0), into the zone. The part hears
    // of it first and then the body above it, while the zone hears of the part alone.
    body->GetTransform().SetPosition({9, 0, 0});
    EXPECT_EQ(Step(), (Diary{"part + zone", "body + zone", "zone + part"}));
    // The part keeps its place in the world and stays in the zone. The body has lost the part
    // through which it was inside, so it hears a leaving.
    part->GetTransform().SetParent(nullptr);
    EXPECT_EQ(Step(), (Diary{"part = zone", "body - zone", "zone = part"}));
}

TEST_F(ContactTest, WhoeverGoesAwayHasLeft) {
    const struct {
        const char* how;
        void (*go)(Collider& walker);
        // A walker whose collider alone goes still has a working listener and hears the leaving
        // too. If its whole object goes inactive or is destroyed, just the zone is told.
        Diary heard;
    } cases[] = {
        {"switched off", [](Collider& walker) { walker.SetEnabled(false); }, {"zone - walker", "walker - zone"}},
        {"inactive", [](Collider& walker) { walker.GetObject().SetActive(false); }, {"zone - walker"}},
        {"destroyed", [](Collider& walker) { walker.GetObject().DestroyNow(); }, {"zone - walker"}},
        {"destroyed alone", [](Collider& walker) { walker.DestroyNow(); }, {"zone - walker", "walker - zone"}},
    };
    const auto zone = Zone("zone", {0, 0, 0}, {2, 2, 2});
    for (const auto& [how, go, heard] : cases) {
        const auto walker = Ball("walker", {0, 0, 0}, 0.5f);
        walker->AddComponent<Listener>();
        EXPECT_EQ(Step(), (Diary{"zone + walker", "walker + zone"})) << how;
        go(*walker);
        // Read without a step in between: the leaving is reported during the call that caused it.
        EXPECT_EQ(std::exchange(s_diary, {}), heard) << how;
        // The next step must not report the same leaving again.
        EXPECT_EQ(Step(), Diary()) << how;
    }
}

TEST_F(ContactTest, HooksMayEndWhatTheyHearOf) {
    const auto zone = Zone("zone", {0, 0, 0}, {2, 2, 2});
    Zone("other", {0, 0, 0}, {2, 2, 2});
    const auto bullet = Zone("bullet", {0, 0, 0}, {1, 1, 1});
    // Destroys the bullet in the middle of the step, while messages about it are still waiting to
    // be sent.
    zone->GetComponent<Listener>()->onEntered = [](Collider& entered) {
        if (entered.GetObject().Name() == "bullet")
            entered.GetObject().DestroyNow();
    };
    // The bullet had told nobody else yet.
    EXPECT_EQ(Step(), (Diary{"zone + other", "other + zone", "zone + bullet", "zone - bullet"}));
    EXPECT_FALSE(bullet);
    EXPECT_EQ(Step(), (Diary{"zone = other", "other = zone"}));
    LogCapture log;
    Zone("second", {0, 0, 0}, {1, 1, 1});
    zone->GetComponent<Listener>()->onEntered = [](Collider&) { throw std::runtime_error("no entry"); };
    // The exception ends up in the log, and the messages that come after it are still delivered.
    EXPECT_EQ(Step(), (Diary{"zone = other", "other = zone", "zone + second", "second + zone", "other + second",
                             "second + other"}));
    EXPECT_TRUE(log.Contains("no entry"));
}

// What a pool does when its last user returns a thing and the next one takes it at once.
TEST_F(ContactTest, WhoeverLeftMayComeBackInTheSameCall) {
    const auto zone = Zone("zone", {0, 0, 0}, {2, 2, 2});
    const auto walker = Ball("walker", {0, 0, 0}, 0.5f);
    // Switches the walker on again while the call that switches it off is still running.
    zone->GetComponent<Listener>()->onLeft = [](Collider& left) { left.SetEnabled(true); };
    EXPECT_EQ(Step(), (Diary{"zone + walker"}));
    walker->SetEnabled(false);
    EXPECT_TRUE(walker->IsWorking());
    // The leaving comes from SetEnabled above, the entering from this step, so the return counts
    // as a new visit.
    EXPECT_EQ(Step(), (Diary{"zone - walker", "zone + walker"}));
    // The zone and the walker, each found once: coming back during the call must not enter the
    // walker twice.
    EXPECT_EQ(Physics::FindInSphere({0, 0, 0}, 0.1f).size(), 2u);
    // The hook runs here as well and tries to switch on a collider that is being destroyed; the
    // search below must not find it any more.
    walker->DestroyNow();
    EXPECT_EQ(Physics::FindInSphere({0, 0, 0}, 0.1f).size(), 1u);
}

TEST_F(ContactTest, LayersDecideWhoMeets) {
    const auto zone = Zone("zone", {0, 0, 0}, {2, 2, 2});
    const auto walker = Ball("walker", {0, 0, 0}, 0.5f);
    walker->GetObject().SetLayer(9);
    Physics::SetLayersMeet(0, 9, false);
    EXPECT_EQ(Step(), Diary());
    // The order of the two layers does not matter: 9 and 0 undo what was set for 0 and 9.
    Physics::SetLayersMeet(9, 0, true);
    EXPECT_EQ(Step(), (Diary{"zone + walker"}));
    // Forbidding the pair while the walker is inside ends the contact at the next step.
    Physics::SetLayersMeet(0, 9, false);
    EXPECT_EQ(Step(), (Diary{"zone - walker"}));
    walker->GetObject().SetLayer(8);
    EXPECT_EQ(Step(), (Diary{"zone + walker"}));
}

TEST_F(ContactTest, ContactsFollowFixedSteps) {
    Zone("zone", {0, 0, 0}, {2, 2, 2});
    Ball("walker", {0, 0, 0}, 0.5f);
    Clock::SetTimeScale(0);
    EXPECT_EQ(Step(), Diary());
    Clock::SetTimeScale(1);
    // One frame as long as three fixed steps brings one entering and two stays, so messages follow
    // fixed steps and not frames.
    Frame::Step(Clock::FixedStep() * 3);
    EXPECT_EQ(std::exchange(s_diary, {}), (Diary{"zone + walker", "zone = walker", "zone = walker"}));
}

TEST_F(ContactTest, ATriggerMayTurnSolid) {
    const auto zone = Zone("zone", {0, 0, 0}, {2, 2, 2});
    Ball("walker", {0, 0, 0}, 0.5f);
    EXPECT_EQ(Step(), (Diary{"zone + walker"}));
    // A solid collider hears no triggers, so the contact ends although nothing has moved.
    zone->SetTrigger(false);
    EXPECT_EQ(Step(), (Diary{"zone - walker"}));
    zone->SetTrigger(true);
    EXPECT_EQ(Step(), (Diary{"zone + walker"}));
}

// Changes a crowd of 60 boxes at random for 400 steps. After each step the set built up from
// messages has to equal the result of a direct search.
TEST_F(ContactTest, TheAccountIsRightInARestlessScene) {
    Random::Seed(7);
    const auto anywhere = [] { return Random::InsideUnitSphere() * 6.0f; };
    std::vector<Ref<Object>> objects;
    const auto add = [&](int number) {
        // The offset is at most 0.6 along each axis, so sides measure 0.4 to 1.6 and never reach
        // zero.
        const auto box = Box(std::to_string(number), anywhere(), Vector3(1) + anywhere() * 0.1f);
        box->SetTrigger(number % 3 == 0);
        // The number decides the role: 3 is a trigger with a census, 4 a solid box with a moving
        // body, 8 one with a kinematic body, 12 a trigger with a moving body and no census. A
        // replaced box keeps its number, so the mixture stays the same.
        if (number % 4 == 0)
            box->AddComponent<RigidBody>()->SetKinematic(number % 8 == 0);
        else if (number % 3 == 0)
            box->AddComponent<Census>();
        return Ref<Object>(box->GetObject());
    };
    for (int i = 0; i < 60; ++i)
        objects.push_back(add(i));
    for (int step = 0; step < 400; ++step) {
        for (int i = 0; i < 6; ++i) {
            const int number = Random::Range(0, static_cast<int>(objects.size()));
            Ref<Object>& object = objects[static_cast<std::size_t>(number)];
            const Ref<Object>& other = objects[static_cast<std::size_t>(Random::Range(0, 60))];
            // The four cases come up once in eight each, and the other half of the draws moves the
            // object.
            switch (Random::Range(0, 8)) {
            case 0:
                object->SetActive(!object->IsActive());
                break;
            case 1:
                object->GetComponent<BoxCollider>()->SetEnabled(Random::Value() < 0.7f);
                break;
            case 2:
                // Children are boxes of the list too and would be destroyed along with their
                // parent.
                object->GetTransform().DetachChildren();
                object->DestroyNow();
                object = add(number);
                break;
            case 3:
                // An object must not be hung below itself or one of its own descendants, which
                // would close a circle. About three in ten get a parent, the others go back to the
                // top.
                if (!other->GetTransform().IsBelow(object->GetTransform()) && other != object)
                    object->GetTransform().SetParent(Random::Value() < 0.3f ? &other->GetTransform() : nullptr);
                break;
            default:
                object->GetTransform().SetPosition(anywhere());
            }
        }
        FixedSteps();
        for (const Ref<Object>& object : objects) {
            const auto census = object->GetComponent<Census>();
            const auto box = object->GetComponent<BoxCollider>();
            // A box that is off takes part in no contacts, so there is nothing to compare.
            if (!census || !box->IsWorking())
                continue;
            const Transform& place = object->GetTransform();
            std::set<Ref<Collider>> found;
            for (const auto& near : Physics::FindInBox(place.Position(), box->Size(), place.Rotation())) {
                // The search also returns the box itself and parts of the same body, which
                // contacts leave out.
                if (near != box && !AreOfOneBody(*object, near->GetObject()))
                    found.insert(near);
            }
            EXPECT_EQ(census->inside, found) << object->Name() << " in step " << step;
        }
        // Stops after the first step with a mismatch, so that the output is not flooded with later
        // ones.
        if (HasFailure())
            return;
    }
}

TEST_F(ContactTest, ContentDescribesColliders) {
    AddPhysicsTypes();
    const auto json = Json::Parse(R"({"name": "gate", "position": [0, 1, 0], "components": [
        {"type": "engine.BoxCollider", "fields": {"centre": [0, 1, 0], "size": [4, 2, 1], "trigger": true}},
        {"type": "engine.RigidBody", "fields": {"mass": 3, "kinematic": true, "frozenTurns": {"x": true, "z": true}}}
    ]})");
    const auto gate = ObjectContent::Read(json.value(), nullptr);
    const Ref<Object> copy = gate->Copy();
    copy->AddComponent<Listener>();
    // The gate stands at height 1 and its box is centred 1 above that, so it spans x from -2 to 2
    // and y from 1 to 3, with the walker inside.
    Ball("walker", {1.5f, 2, 0}, 0.1f);
    EXPECT_EQ(Step(), (Diary{"gate(Clone) + walker"}));
    EXPECT_EQ(copy->GetComponent<RigidBody>()->Mass(), 3);
    // The y axis is not named in the content and stays free.
    EXPECT_EQ(copy->GetComponent<RigidBody>()->FrozenTurns(), (Axes{true, false, true}));
}

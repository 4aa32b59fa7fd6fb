/*
 * Lets rigid bodies and character controllers move and compares where they end up with places
 * worked out by hand. Bodies are moved by the fixed steps, 50 of which make one second, so a test
 * sets a velocity or a place and then calls FixedSteps. Controllers move within the call of Move,
 * which also returns the sides on which they were stopped. Counter records what its object
 * touched, in order, and how many colliders entered its triggers.
 */
#include "Scene.h"

namespace {

class Counter : public Component {
public:
    // A name is added for each message, so a contact reported twice would appear twice.
    std::vector<std::string> touched;
    int entered = 0;

    void BodyTouched(Collider& other) override { touched.push_back(other.GetObject().Name()); }
    void TriggerEntered(Collider&) override { ++entered; }
};

class MotionTest : public PhysicsTest {
protected:
    static Ref<RigidBody> Body(Vector3 position) {
        const auto body = Add<RigidBody>("body", position);
        body->AddComponent<SphereCollider>();
        return body;
    }
    static Vector3 PlaceOf(const Ref<RigidBody>& body) { return body->GetTransform().Position(); }
};

}

TEST_F(MotionTest, BodiesFallUntilSomethingCarriesThem) {
    CollisionMesh square = Square(20);
    Add<MeshCollider>("ground", {0, 0, 0})->SetMesh(&square);
    Box("table", {5, 1, 0}, {2, 2, 2});
    const auto onGround = Body({0, 3, 0});
    const auto onTable = Add<RigidBody>("box", {5, 4, 0});
    onTable->AddComponent<BoxCollider>();
    const auto onBody = Body({0, 5, 0});
    const auto counter = onGround->AddComponent<Counter>();
    FixedSteps(10);
    // Ten steps are 0.2 seconds of free fall from a height of 3, so nothing has been hit yet.
    EXPECT_NEAR(onGround->Velocity().y, -9.81f * 0.2f, 0.01f);
    FixedSteps(200);
    // A ball of radius 0.5 rests at 0.5. The box stands on the table top at 2 with its middle at
    // 2.5, and the second ball lies one diameter above the first, at 1.5.
    ExpectNear(PlaceOf(onGround), {0, 0.5f, 0}, 0.03f);
    ExpectNear(PlaceOf(onTable), {5, 2.5f, 0}, 0.03f);
    ExpectNear(PlaceOf(onBody), {0, 1.5f, 0}, 0.06f);
    // Contacts that last for many steps are reported once, when they begin.
    EXPECT_EQ(counter->touched, (std::vector<std::string>{"ground", "body"}));
}

TEST_F(MotionTest, VelocityAndForcesMoveAlongFreeAxes) {
    const struct {
        const char* what;
        void (*prepare)(RigidBody& body);
        // After 50 steps, one second, the place equals the velocity along the axes that are free.
        Vector3 place;
    } cases[] = {
        {"velocity",
         [](RigidBody& body) {
             body.SetVelocity({1, 0, 2});
         },
         {1, 0, 2}},
        {"frozen",
         [](RigidBody& body) {
             body.Freeze({.x = true}, {}), body.SetVelocity({1, 0, 2});
         },
         {0, 0, 2}},
        {"all frozen",
         [](RigidBody& body) {
             body.Freeze(Axes::All(), Axes::All()), body.SetVelocity({1, 0, 2});
         },
         {}},
        {"kinematic",
         [](RigidBody& body) {
             // A kinematic body does not follow its velocity and stays where it is.
             body.SetKinematic(true), body.SetVelocity({1, 0, 2});
         },
         {}},
        {"light",
         [](RigidBody& body) {
             body.SetMass(1e-10f), body.SetVelocity({1, 0, 2});
         },
         {1, 0, 2}},
        {"gravity", [](RigidBody& body) { body.SetUsesGravity(true); }, {0, -9.81f * 0.51f, 0}},
    };
    for (const auto& [what, prepare, place] : cases) {
        SCOPED_TRACE(what);
        const auto body = Body({0, 0, 0});
        body->SetUsesGravity(false);
        prepare(*body);
        FixedSteps(50);
        ExpectNear(PlaceOf(body), place, 0.01f);
        // The next body starts in the same place and would collide with this one.
        body->GetObject().DestroyNow();
    }
}

TEST_F(MotionTest, ABodyGoesOnFromWhereItsTransformIsWritten) {
    const Ref<Object> flock = Object::Create("flock");
    // A parent that is raised, turned and scaled shows whether places and velocities are kept in
    // the world and not relative to the parent.
    flock->GetTransform().SetLocalPlace({0, 100, 0}, Euler(0, 90, 0), {2, 2, 2});
    const auto body = Body({0, 0, 0});
    body->GetTransform().SetParent(&flock->GetTransform());
    body->SetUsesGravity(false);
    body->Freeze({}, Axes::All());
    body->SetVelocity({1, 0, 0});
    FixedSteps(50);
    ExpectNear(PlaceOf(body), {1, 0, 0}, 0.01f);
    // Writing the transform moves the body but leaves its velocity, so one second later it is at x
    // = 1 again, now at height 7.
    body->GetTransform().SetPosition({0, 7, 0});
    body->GetTransform().SetEulerAngles({0, 30, 0});
    FixedSteps(50);
    ExpectNear(PlaceOf(body), {1, 7, 0}, 0.01f);
    EXPECT_NEAR(body->GetTransform().EulerAngles().y, 30, 0.01f);
    // Raising the parent by 100 takes the body from 7 to 107, and the single step adds 0.02 to x.
    flock->GetTransform().SetPosition({0, 200, 0});
    FixedSteps(1);
    ExpectNear(PlaceOf(body), {1.02f, 107, 0}, 0.01f);
}

TEST_F(MotionTest, ABodyMayReplaceOneThatGoesWithTheFrame) {
    Box("ground", {0, -1, 0}, {20, 2, 20});
    const auto old = Body({0, 0.5f, 0});
    const Ref<Object> object = old->GetObject();
    FixedSteps();
    // Destroy waits, unlike DestroyNow, so for a while the object has both the old body and the
    // new one.
    old->Destroy();
    const auto body = object->AddComponent<RigidBody>();
    FixedSteps();
    EXPECT_FALSE(old);
    body->SetVelocity({1, 0, 0});
    FixedSteps(50);
    // The ground slows the ball down, so the test just asks for clear movement. The height below
    // shows that the collider now carries the new body.
    EXPECT_GT(object->GetTransform().Position().x, 0.2f);
    EXPECT_NEAR(object->GetTransform().Position().y, 0.5f, 0.03f);
}

// A creature as scenes build it: the body on a container with a trigger, a solid model below it.
TEST_F(MotionTest, TheBodyHearsWhatItsPartsTouch) {
    Box("ground", {0, -1, 0}, {20, 2, 20});
    const auto body = Add<RigidBody>("container", {0, 3, 0});
    const auto reach = body->AddComponent<SphereCollider>();
    reach->SetRadius(1);
    reach->SetTrigger(true);
    const auto counter = body->AddComponent<Counter>();
    // The solid ball of 0.25 is what holds the creature up, so it rests at 0.25 although the
    // trigger around it has a radius of 1.
    const auto model = Add<SphereCollider>("model", {0, 3, 0}, &body->GetTransform());
    model->SetRadius(0.25f);
    FixedSteps(100);
    ExpectNear(PlaceOf(body), {0, 0.25f, 0}, 0.03f);
    EXPECT_EQ(counter->touched, std::vector<std::string>{"ground"});
    // The ground is the one that entered; the model belongs to the same body and is not counted.
    EXPECT_EQ(counter->entered, 1);
    // Now no solid part is left, and the body falls through the ground.
    model->SetTrigger(true);
    FixedSteps(50);
    EXPECT_LT(PlaceOf(body).y, -1);
}

TEST_F(MotionTest, BodiesPassThroughLayersThatDoNotMeet) {
    const auto ground = Box("ground", {0, -1, 0}, {20, 2, 20});
    const auto body = Body({0, 1, 0});
    FixedSteps(50);
    ExpectNear(PlaceOf(body), {0, 0.5f, 0}, 0.03f);
    Physics::SetLayersMeet(0, 7, false);
    // The body already lies still on the ground and has to notice that its support no longer
    // counts.
    ground->GetObject().SetLayer(7);
    FixedSteps(50);
    EXPECT_LT(PlaceOf(body).y, -2);
    // The last simulated body goes; what stood in its way is still there for everybody else.
    body->GetObject().DestroyNow();
    FixedSteps(2);
    EXPECT_TRUE(Physics::CastRay({{0, 5, 0}, {0, -1, 0}}, 10));
}

TEST_F(MotionTest, ControllersStopSlideAndClimb) {
    CollisionMesh square = Square(100);
    Add<MeshCollider>("ground", {0, 0, 0})->SetMesh(&square);
    Box("wall", {5, 2, 0}, {1, 4, 4});
    Box("step", {-5, 0.1f, 0}, {4, 0.2f, 4});
    Box("block", {-5, 0.3f, 10}, {4, 0.6f, 4});
    Box("ceiling", {0, 3, 10}, {2, 0.2f, 2});
    Box("zone", {0, 1, -5}, {4, 4, 4})->SetTrigger(true);
    const auto slope = [](const char* name, float z, float degrees) {
        Transform& ramp = Box(name, {0, 0, z}, {20, 1, 4})->GetTransform();
        ramp.SetEulerAngles({0, 0, degrees});
        // Moves the box so that the upper edge of its low end lies at x = 0, y = 0 and the slope
        // rises from there. Right and Up depend on the angle, so the turn has to come first.
        ramp.SetPosition(ramp.Position() + ramp.Right() * 10.0f - ramp.Up() * 0.5f);
    };
    slope("ramp", 20, 30);
    slope("cliff", 30, 60);

    // The gap a controller keeps from what stops it, which is why the expected places contain it.
    const float skin = 0.02f;
    const struct {
        const char* what;
        Vector3 from, step;
        int count;
        Vector3 to;
        // What the last of the moves returned, not a sum over them.
        Collisions last;
    } cases[] = {
        {"free", {0, 1, 0}, {0.1f, 0, 0}, 10, {1, 1, 0}, {}},
        {"onto the ground", {0, 3, 0}, {0, -0.5f, 0}, 8, {0, skin, 0}, {.below = true}},
        {"one long fall", {0, 90, 0}, {0, -500, 0}, 1, {0, skin, 0}, {.below = true}},
        {"along the ground", {0, skin, 2}, {0, -0.1f, 0.1f}, 20, {0, skin, 4}, {.below = true}},
        {"against the wall", {3, skin, 0}, {0.1f, -0.1f, 0}, 20, {4 - skin, skin, 0}, {.sides = true, .below = true}},
        {"a leap at the wall", {0, skin, 0}, {90, 0, 0}, 1, {4 - skin, skin, 0}, {.sides = true}},
        {"along the wall", {3.9f, skin, -1}, {0.1f, 0, 0.1f}, 10, {4 - skin, skin, 0}, {.sides = true}},
        {"up the step", {-2, skin, 0}, {-0.1f, -0.1f, 0}, 30, {-5, 0.2f + skin, 0}, {.below = true}},
        {"too high a step",
         {-2, skin, 10},
         {-0.1f, -0.1f, 0},
         30,
         {-2.5f + skin, skin, 10},
         {.sides = true, .below = true}},
        {"under the ceiling", {0, skin, 10}, {0, 0.3f, 0}, 9, {0, 0.9f - skin, 10}, {.above = true}},
        {"through a trigger", {0, skin, -9}, {0, 0, 0.5f}, 10, {0, skin, -4}, {}},
    };
    for (const auto& [what, from, step, count, to, last] : cases) {
        SCOPED_TRACE(what);
        const auto walker = Add<CharacterController>("walker", from);
        walker->SetCentre({0, 1, 0});
        Collisions collisions;
        for (int i = 0; i < count; ++i)
            collisions = walker->Move(step);
        ExpectNear(walker->GetTransform().Position(), to, 0.05f);
        EXPECT_EQ(collisions, last) << collisions.sides << collisions.above << collisions.below;
        // Otherwise this walker could stand in the way of the next one.
        walker->GetObject().DestroyNow();
    }

    // Walks 80 * 0.1 = 8 to the right, from -2 to at most about 6, with a slight push down to stay
    // on the slope. At 30 degrees that is a height of roughly 6 * 0.58 = 3.5; at 60 degrees the
    // walker must stay near the foot.
    const auto climb = [](float z) {
        const auto walker = Add<CharacterController>("walker", {-2, 0.02f, z});
        walker->SetCentre({0, 1, 0});
        for (int i = 0; i < 80; ++i)
            walker->Move({0.1f, -0.05f, 0});
        return walker->GetTransform().Position();
    };
    EXPECT_GT(climb(20).y, 2.5f);
    EXPECT_LT(climb(30).y, 0.3f);
}

TEST_F(MotionTest, ControllersAreFoundAndGetFreeAgain) {
    Box("wall", {5, 2, 0}, {1, 4, 4});
    const auto zone = Box("zone", {0, 1, 0}, {1, 1, 1});
    zone->SetTrigger(true);
    const auto counter = zone->AddComponent<Counter>();
    const auto walker = Add<CharacterController>("walker", {0, 0, 0});
    walker->SetCentre({0, 1, 0});
    // Its own parts are not in its way.
    Box("sword", {1, 1, 0}, {1, 1, 1}, &walker->GetTransform());
    FixedSteps(1);
    // The walker and the sword below it are both counted.
    EXPECT_EQ(counter->entered, 2);
    // The sword fills x from 0.5 to 1.5, right in the path, but being a child of the walker it
    // does not stop it.
    EXPECT_EQ(walker->Move({1, 0, 0}), Collisions());

    // With a radius of 0.5 the walker reaches 4.8, which is 0.3 inside the wall. A move of zero is
    // enough to push it back out to 4.
    walker->GetTransform().SetPosition({4.3f, 1, 0});
    walker->Move({0, 0, 0});
    ExpectNear(walker->GetTransform().Position(), {4, 1, 0}, 0.01f);

    walker->SetEnabled(false);
    // A controller that is off still moves its object but checks nothing: 4 + 9 = 13, straight
    // through the wall.
    EXPECT_EQ(walker->Move({9, 0, 0}), Collisions());
    ExpectNear(walker->GetTransform().Position(), {13, 1, 0}, 0.01f);
}

/*
 * Checks that obstacles cut holes into the navigation mesh and that agents respect the mesh while
 * walking. ObstacleTest supplies the helpers that place an obstacle and probe a spot, and
 * AgentTest builds on them, so that its tests can ask the same question about an agent's path. The
 * tests change the scene, let frames pass and then look, because carving and walking happen as
 * frames advance and not inside the setters.
 */
#include "tests/support/navigation/Ground.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationObstacle.h"

class ObstacleTest : public NavigationTest {
protected:
    Ref<NavigationObstacle> Put(Vector3 place, Vector3 size) {
        const Ref<Object> object = Object::Create("obstacle");
        object->GetTransform().SetPosition(place);
        const auto obstacle = object->AddComponent<NavigationObstacle>();
        obstacle->size = size;
        return obstacle;
    }
    // Nearest returns x and z unchanged for a point that lies over the mesh, so exact equality
    // means the spot is covered. In a hole it gives either nothing or a shifted point. Height is
    // left out, since the result may sit a little above or below.
    bool IsFree(Vector3 place) const {
        const auto found = Navigation::Nearest(place, 1, ground);
        return found && found->x == place.x && found->z == place.z;
    }
};

TEST_F(ObstacleTest, CarvesWhereItStands) {
    const auto obstacle = Put({5, 0, 5}, {1, 2, 1});
    Frame::Step(0.05);
    EXPECT_FALSE(IsFree({5, 0, 5}));

    // One frame after the move the old hole has closed, but the new one is cut only once the
    // obstacle has stood for secondsToStand.
    obstacle->GetTransform().SetPosition({-5, 0, 5});
    Frame::Step(0.05);
    EXPECT_TRUE(IsFree({5, 0, 5}));
    EXPECT_TRUE(IsFree({-5, 0, 5}));
    Step(obstacle->secondsToStand + 0.05);
    EXPECT_FALSE(IsFree({-5, 0, 5}));

    // A little stirring is no move.
    obstacle->GetTransform().SetPosition({-5.05f, 0, 5});
    // Had the shift of 0.05 counted as a move, the hole would be gone after this frame, as it was
    // above.
    Frame::Step(0.05);
    EXPECT_FALSE(IsFree({-5, 0, 5}));
    obstacle->GetObject().Destroy();
    Step(0.1);
    EXPECT_TRUE(IsFree({-5, 0, 5}));
}

TEST_F(ObstacleTest, TakesOutItsShape) {
    const auto plank = Put({0, 0, -6}, {10, 1, 0.2f});
    plank->GetTransform().SetEulerAngles({0, 30, 0});
    const auto barrel = Put({7, 0, 7}, {2, 1, 2});
    barrel->shape = ObstacleShape::Capsule;
    Step(0.2);
    // The plank reaches 5 to either side of its middle, so 4 along its own axis is still inside
    // it.
    const Vector3 along = plank->GetTransform().Right() * 4.0f;
    EXPECT_FALSE(IsFree(Vector3(0, 0, -6) + along));
    EXPECT_FALSE(IsFree(Vector3(0, 0, -6) - along));
    // Flipping z mirrors the point. At 30 degrees it lies about 3.5 from the plank, so a turn in
    // the wrong direction would show here.
    EXPECT_TRUE(IsFree(Vector3(0, 0, -6) + along * Vector3(1, 1, -1)));
    // The radius is 1 and this point is 1.1 from the middle, so the hole must reach past the
    // shape. The next point is about 1.98 away diagonally and stays free.
    EXPECT_FALSE(IsFree({8.1f, 0, 7}));
    EXPECT_TRUE(IsFree({8.4f, 0, 8.4f}));
}

TEST_F(ObstacleTest, LargeOnesAndManyAtOnceLoseNothing) {
    Put({0, 0, -6}, {19, 1, 3});
    std::vector<Vector3> places;
    // Ten columns 2 apart and ten rows 0.6 apart. For i = 37 this gives x = -9 + 7 * 2 = 5 and z =
    // 3 + 3 * 0.6 = 4.8; i / 10 must stay a whole-number division.
    for (int i = 0; i < 100; ++i)
        places.push_back({-9 + i % 10 * 2, 0, 3 + i / 10 * 0.6f});
    for (const Vector3 place : places)
        Put(place, {0.2f, 1, 0.2f});
    Step(1);
    for (const float x : {-9.0f, -4.0f, 0.0f, 4.0f, 9.0f})
        EXPECT_FALSE(IsFree({x, 0, -6})) << x;
    EXPECT_TRUE(std::none_of(places.begin(), places.end(), [&](Vector3 place) { return IsFree(place); }));
}

TEST_F(ObstacleTest, HoldsInTheMeshOfTheNextScene) {
    Put({5, 0, 5}, {1, 2, 1});
    Step(0.1);
    const Ref<NavigationMesh> first = Object::FindComponent<NavigationSurface>()->mesh;
    const auto next = Object::Create("next")->AddComponent<NavigationSurface>();
    next->mesh = MakeAsset<NavigationMesh>(Ground::Plan());
    Step(0.1);
    EXPECT_FALSE(IsFree({5, 0, 5}));
    // The hole has to outlast the second surface too.
    next->GetObject().Destroy();
    Step(0.1);
    EXPECT_FALSE(IsFree({5, 0, 5}));
}

class AgentTest : public ObstacleTest {
protected:
    Ref<NavigationAgent> Stand(Vector3 place) {
        const Ref<Object> object = Object::Create("agent");
        object->GetTransform().SetPosition(place);
        return object->AddComponent<NavigationAgent>();
    }
};

TEST_F(AgentTest, WalksRoundTheHole) {
    const auto agent = Stand({-5, 0, 0});
    agent->stoppingDistance = 1;
    agent->SetDestination({5, 0, 0});
    float widest = 0;
    for (int i = 0; i < 100; ++i) {
        Frame::Step(0.05);
        const Vector3 place = agent->GetTransform().Position();
        // The straight way has z = 0, so this records how far the agent swings aside.
        widest = std::max(widest, std::abs(place.z));
        EXPECT_TRUE(IsFree(place)) << place.x << " " << place.z;
        if (i == 20) {
            // By now the agent has walked for about a second. A dot product over 0.9 means it
            // faces within some 26 degrees of its motion.
            EXPECT_GT(Dot(agent->GetTransform().Forward(), Normalized(agent->Velocity())), 0.9f);
        }
    }
    EXPECT_GT(widest, 2);
    EXPECT_NEAR(Distance(agent->GetTransform().Position(), {5, 0, 0}), 1, 0.2f);
    EXPECT_NEAR(Length(agent->Velocity()), 0, 0.1f);
}

TEST_F(AgentTest, GoesOnFromWhereOthersPutIt) {
    const auto agent = Stand({-5, 0, -5});
    agent->SetDestination({-5, 0, 5});
    Step(0.5);
    // The destination isn't set again: the agent must go on from the new place, neither snapping
    // back to its old path nor losing its goal.
    agent->GetTransform().SetPosition({8, 0, -5});
    Step(0.5);
    EXPECT_GT(agent->GetTransform().Position().x, 4);
    Step(8);
    EXPECT_LT(Distance(agent->GetTransform().Position(), {-5, 0, 5}), 0.5f);
    agent->SetDestination({5, 0, 5});
    Step(0.5);
    agent->Stop();
    const Vector3 place = agent->GetTransform().Position();
    Step(0.5);
    EXPECT_LT(Distance(agent->GetTransform().Position(), place), 0.1f);
}

TEST_F(AgentTest, TwoDoNotWalkThroughEachOther) {
    const auto left = Stand({-5, 0, 5}), right = Stand({5, 0, 5});
    left->SetDestination({5, 0, 5});
    right->SetDestination({-5, 0, 5});
    // They start 10 apart on the same line, so the first closer sample replaces this value.
    float nearest = 10;
    for (int i = 0; i < 100; ++i) {
        Frame::Step(0.05);
        nearest = std::min(nearest, Distance(left->GetTransform().Position(), right->GetTransform().Position()));
    }
    EXPECT_GT(nearest, 0.7f);
    EXPECT_LT(Distance(left->GetTransform().Position(), {5, 0, 5}), 0.5f);
}

TEST_F(AgentTest, StandsStillWhenTheMeshIsTakenAway) {
    const auto agent = Stand({-5, 0, -5});
    agent->SetDestination({-5, 0, 5});
    Step(0.5);
    Assets::Destroy(Object::FindComponent<NavigationSurface>()->mesh);
    // Read after the mesh is destroyed but before another frame runs, so drift caused by the
    // missing mesh would show.
    const Vector3 place = agent->GetTransform().Position();
    Step(0.5);
    EXPECT_LT(Distance(agent->GetTransform().Position(), place), 0.1f);
}

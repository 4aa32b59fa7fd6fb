/*
 * Puts questions to a small scene of colliders and checks the answers: rays, swept spheres, and
 * searches in a sphere or a box. Tests place shapes through the helpers of the fixture, with round
 * measures, so that each expected point, normal and distance can be worked out by hand. Most tests
 * ask straight after a change without stepping a frame, so the queries themselves have to see the
 * present state. The last test does step frames, to let bad numbers run through the simulation
 * before it asks again.
 */
#include "Scene.h"

using QueryTest = PhysicsTest;

namespace {

// Keeps the order of the list and puts a space after each name, the last one too. Hence "shelf
// floor " in the expectations, and "" when nothing was found.
std::string Names(const std::vector<Ref<Collider>>& colliders) {
    std::string names;
    for (const auto& collider : colliders)
        names += collider->GetObject().Name() + " ";
    return names;
}

std::string Names(const std::vector<RayHit>& hits) {
    std::string names;
    for (const RayHit& hit : hits)
        names += hit.object->Name() + " ";
    return names;
}

}

TEST_F(QueryTest, RaysMeetEachShapeWhereItStands) {
    CollisionMesh square = Square(1);
    // Sizes are whole edge lengths about the centre: a height of 4 puts the top at y = 2.
    Box("box", {0, 0, 0}, {2, 4, 2});
    Ball("ball", {10, 0, 0}, 1);
    const auto capsule = Add<CapsuleCollider>("capsule", {20, 0, 0});
    capsule->SetRadius(1);
    // The height includes both caps. With 6 and a radius of 1 the ends lie at y = 3 and -3, the
    // centres of the caps at 2 and -2, and the straight side between those.
    capsule->SetHeight(6);
    Add<MeshCollider>("mesh", {30, 0, 0})->SetMesh(&square);
    const auto turned = Box("turned", {40, 0, 0}, {2, 2, 2});
    // A quarter of a right angle more or less matters here: at 45 degrees an upright edge points
    // at the ray, half a diagonal, sqrt(2), from the middle.
    turned->GetTransform().SetEulerAngles({0, 45, 0});
    const auto scaled = Box("scaled", {50, 0, 0}, {1, 1, 1});
    scaled->SetCentre({0, 1, 0});
    // The scale applies to the centre as well as to the size: the middle rises to 1 * 3 = 3 and
    // the height becomes 3, so the top is at 4.5. Half the width is 1, which is why a ray at x =
    // 50.9 still meets it.
    scaled->GetTransform().SetLocalScale({2, 3, 2});
    const auto hill = Add<MeshCollider>("hill", {60, 0, 0});
    hill->SetMesh(&square);
    // The negative x scale turns the winding of the triangles around, yet the normal must still
    // face the ray. Turned 45 degrees about z, the surface rises as fast as x grows, so 3 to the
    // right of the middle it is 3 high.
    hill->GetTransform().SetLocalPlace({60, 0, 0}, Euler(0, 0, 45), {-10, 1, 10});
    const auto lying = Add<CapsuleCollider>("lying", {80, 0, 0});
    lying->SetRadius(1);
    lying->SetHeight(6);
    // Lays the axis along z. The straight part then covers z from -2 to 2, and above z = 1.5 the
    // top is one radius high.
    lying->GetTransform().SetEulerAngles({90, 0, 0});

    const float diagonal = std::sqrt(0.5f);
    // The capsule is met on all its parts: on the tip at y = 3, on the side at y = 1.9, just below
    // the cap, and on the slope of the cap. There a ray sqrt(0.5) off the axis of a cap with
    // radius 1 lands sqrt(0.5) above its centre, at 2 + sqrt(0.5). The flat mesh is hit from above
    // and from below, and its normal faces the ray each time.
    const struct {
        const char* object;
        Vector3 from, direction;
        Vector3 point, normal;
    } cases[] = {
        {"box", {0.5f, 100, 0.5f}, {0, -1, 0}, {0.5f, 2, 0.5f}, {0, 1, 0}},
        {"box", {-9, 1, 0}, {5, 0, 0}, {-1, 1, 0}, {-1, 0, 0}},
        {"ball", {10, 1000, 0}, {0, -1, 0}, {10, 1, 0}, {0, 1, 0}},
        {"ball", {10 + diagonal, 0, -50}, {0, 0, 1}, {10 + diagonal, 0, -diagonal}, {diagonal, 0, -diagonal}},
        {"capsule", {20, 9, 0}, {0, -1, 0}, {20, 3, 0}, {0, 1, 0}},
        {"capsule", {20, 1.9f, -9}, {0, 0, 1}, {20, 1.9f, -1}, {0, 0, -1}},
        {"capsule", {20 + diagonal, 9, 0}, {0, -1, 0}, {20 + diagonal, 2 + diagonal, 0}, {diagonal, diagonal, 0}},
        {"mesh", {30.5f, 1000, -0.5f}, {0, -1, 0}, {30.5f, 0, -0.5f}, {0, 1, 0}},
        {"mesh", {30.5f, -3, -0.5f}, {0, 1, 0}, {30.5f, 0, -0.5f}, {0, -1, 0}},
        {"turned", {40, 0, -9}, {0, 0, 1}, {40, 0, -std::sqrt(2.0f)}, {0, 0, -1}},
        {"scaled", {50.9f, 9, 0.9f}, {0, -1, 0}, {50.9f, 4.5f, 0.9f}, {0, 1, 0}},
        {"hill", {63, 9, 8}, {0, -1, 0}, {63, 3, 8}, {-diagonal, diagonal, 0}},
        {"lying", {80, 9, 1.5f}, {0, -1, 0}, {80, 1, 1.5f}, {0, 1, 0}},
    };
    for (const auto& [object, from, direction, point, normal] : cases) {
        SCOPED_TRACE(object);
        const auto hit = Physics::CastRay({from, direction}, 2000);
        ASSERT_TRUE(hit);
        EXPECT_EQ(hit->object->Name(), object);
        EXPECT_EQ(&hit->collider->GetObject(), hit->object.Get());
        ExpectNear(hit->point, point);
        // The distance is in units of the world, whatever the length of the direction. The second
        // box ray has a direction of length 5 and goes from x = -9 to -1, which must give 8 and
        // not 1.6.
        EXPECT_NEAR(hit->distance, Distance(from, point), 1e-3f);
        // Where two faces meet either normal will do.
        if (std::string_view(object) != "turned")
            ExpectNear(hit->normal, normal);
    }
}

TEST_F(QueryTest, RaysMissWhatIsNotInTheWay) {
    CollisionMesh square = Square(1);
    Box("box", {0, 0, 0}, {2, 2, 2});
    Ball("ball", {10, 0, 0}, 1);
    const auto capsule = Add<CapsuleCollider>("capsule", {20, 0, 0});
    // The radius keeps its default. The ray 0.6 beside the axis relies on that being smaller than
    // 0.6.
    capsule->SetHeight(4);
    Add<MeshCollider>("mesh", {30, 0, 0})->SetMesh(&square);
    // The top of the box is 4 below the start, so 3.9 falls just short. A ray that begins inside a
    // shape does not report that shape on its way out. A zero direction, a zero length and NAN
    // count as no hit rather than as an error.
    const struct {
        const char* what;
        Vector3 from, direction;
        float length;
    } cases[] = {
        {"too short", {0, 5, 0}, {0, -1, 0}, 3.9f},
        {"away from it", {0, 5, 0}, {0, 1, 0}, 100},
        {"past a box", {1.1f, 5, 0}, {0, -1, 0}, 100},
        {"out of a box", {0.9f, 0, 0}, {0, 1, 0}, 100},
        {"out of a ball", {10, 0, 0}, {0, 1, 0}, 100},
        {"through a cap from within", {20, 1.7f, 0}, {0, -1, 0}, 100},
        {"past a capsule", {20.6f, 9, 0}, {0, -1, 0}, 100},
        {"past a mesh", {31.1f, 5, 0}, {0, -1, 0}, 100},
        {"no direction", {0, 5, 0}, {0, 0, 0}, 100},
        {"no length", {0, 5, 0}, {0, -1, 0}, 0},
        {"no number", {NAN, 5, 0}, {0, -1, 0}, 100},
        {"no number for a length", {0, 5, 0}, {0, -1, 0}, NAN},
    };
    // Both kinds of cast have to agree that there is nothing.
    for (const auto& [what, from, direction, length] : cases) {
        EXPECT_FALSE(Physics::CastRay({from, direction}, length)) << what;
        EXPECT_TRUE(Physics::CastRayThrough({from, direction}, length).empty()) << what;
    }
}

TEST_F(QueryTest, MasksAndTriggersChooseAmongTheHits) {
    Box("floor", {0, 0, 0}, {10, 1, 10})->GetObject().SetLayer(13);
    // From the top down the ray passes zone, hidden, shelf and floor. The zone is a trigger and
    // shows up only on request; the hidden box is disabled and never does.
    Box("zone", {0, 4, 0}, {2, 2, 2})->SetTrigger(true);
    Box("shelf", {0, 2, 0}, {2, 0.1f, 2});
    Box("hidden", {0, 3, 0}, {2, 0.1f, 2})->SetEnabled(false);

    const Ray down{{0, 9, 0}, {0, -1, 0}};
    const LayerMask all = LayerMask::All();
    // Hits come nearest first, although the floor was added before the shelf. Rays skip triggers
    // unless told otherwise.
    EXPECT_EQ(Names(Physics::CastRayThrough(down, 100)), "shelf floor ");
    EXPECT_EQ(Names(Physics::CastRayThrough(down, 100, all, Triggers::Include)), "zone shelf floor ");
    EXPECT_EQ(Names(Physics::CastRayThrough(down, 100, LayerMask::Of(13))), "floor ");
    EXPECT_EQ(Physics::CastRay(down, 100)->object->Name(), "shelf");
    EXPECT_EQ(Physics::CastRay(down, 100, all, Triggers::Include)->object->Name(), "zone");
    // From y = 9 down to the top of the floor at 0.5.
    EXPECT_EQ(Physics::CastRay(down, 100, LayerMask::Of(13))->distance, 8.5f);
    EXPECT_FALSE(Physics::CastRay(down, 100, LayerMask::Of(14)));
}

TEST_F(QueryTest, EveryQuestionSeesTheSceneAsItIsNow) {
    const auto box = Box("box", {0, 0, 0}, {2, 2, 2});
    const Ref<Object> cart = Object::Create("cart");
    // Gives the height of the highest surface on layer 0 above the origin, or -1000 if there is
    // none. No frame is stepped between a change and the question that follows it.
    const auto height = [] {
        const auto hit = Physics::CastRay({{0, 100, 0}, {0, -1, 0}}, 1000, LayerMask::Of(0));
        return hit ? hit->point.y : -1000;
    };
    EXPECT_EQ(height(), 1);
    box->GetTransform().SetPosition({0, 5, 0});
    EXPECT_EQ(height(), 6);
    box->SetSize({2, 4, 2});
    EXPECT_EQ(height(), 7);
    // The cart still stands at the origin without turn or scale, so the box stays where it is
    // until the cart moves.
    box->GetTransform().SetParent(&cart->GetTransform());
    cart->GetTransform().SetPosition({0, 10, 0});
    EXPECT_EQ(height(), 17);
    cart->GetTransform().SetLocalScale({1, 2, 1});
    // The scale of the parent stretches the offset and the size: 10 + 2 * 5 for the middle, and 2
    // * 2 for half the height, make 24.
    EXPECT_EQ(height(), 24);
    // The question asks for layer 0 only, so the box drops out of it without having moved.
    box->GetObject().SetLayer(3);
    EXPECT_EQ(height(), -1000);
    box->GetObject().SetLayer(0);
    cart->SetActive(false);
    EXPECT_EQ(height(), -1000);
    cart->SetActive(true);
    EXPECT_EQ(height(), 24);
    // The box goes with its parent.
    cart->DestroyNow();
    EXPECT_EQ(height(), -1000);
}

TEST_F(QueryTest, SpheresAreStoppedByWhatTheyTouchFirst) {
    CollisionMesh square = Square(50);
    Add<MeshCollider>("ground", {0, 0, 0})->SetMesh(&square);
    Box("wall", {10, 5, 0}, {1, 10, 10});
    Ball("ball", {0, 5, 10}, 1);
    // Encloses the start of the casts. A shape that the sphere overlaps from the beginning must
    // not stop it, just as a ray does not see what it starts in.
    Ball("around", {0, 5, 0}, 0.5f);
    // The distance is the way of the centre, while the point lies on the surface that was touched.
    // For the wall the face is at 9.5 and the radius 0.25, so the centre stops after 9.25.
    const struct {
        const char* object;
        Vector3 direction;
        float distance;
        Vector3 point, normal;
    } cases[] = {
        {"ground", {0, -1, 0}, 4.75f, {0, 0, 0}, {0, 1, 0}},
        {"wall", {1, 0, 0}, 9.25f, {9.5f, 5, 0}, {-1, 0, 0}},
        {"ball", {0, 0, 1}, 8.75f, {0, 5, 9}, {0, 0, -1}},
    };
    for (const auto& [object, direction, distance, point, normal] : cases) {
        SCOPED_TRACE(object);
        const auto hit = Physics::CastSphere({{0, 5, 0}, direction}, 0.25f, 100);
        ASSERT_TRUE(hit);
        EXPECT_EQ(hit->object->Name(), object);
        EXPECT_NEAR(hit->distance, distance, 1e-3f);
        ExpectNear(hit->point, point, 0.01f);
        ExpectNear(hit->normal, normal, 0.01f);
    }
    // It passes the ball at a distance of 1.2, which a ray would not notice.
    EXPECT_FALSE(Physics::CastSphere({{1.2f, 5, 0}, {0, 0, 1}}, 0.19f, 20));
    // The ball has a radius of 1, which leaves a gap of 0.2: a sphere of 0.19 slips by and one of
    // 0.21 does not.
    EXPECT_TRUE(Physics::CastSphere({{1.2f, 5, 0}, {0, 0, 1}}, 0.21f, 20));
    // The wall would be touched after 9.25, just beyond this length.
    EXPECT_FALSE(Physics::CastSphere({{0, 5, 0}, {1, 0, 0}}, 0.25f, 9.2f));
}

TEST_F(QueryTest, SearchesFindWhatTouchesThem) {
    CollisionMesh square = Square(50);
    Add<MeshCollider>("ground", {0, 0, 0})->SetMesh(&square);
    Box("near", {3, 1, 0}, {2, 2, 2})->GetObject().SetLayer(9);
    Box("far", {6, 1, 0}, {2, 2, 2});
    Box("zone", {0, 1, 3}, {2, 2, 2})->SetTrigger(true);
    Box("corner", {2, 3, 2}, {2, 2, 2});

    const LayerMask all = LayerMask::All();
    // The corner of that box nearest to {0, 1, 0} is {1, 2, 1}, one unit away on each axis. A test
    // against the axes alone would find it from a radius of 1 on; the true distance is sqrt(3).
    const float toCorner = std::sqrt(3.0f);
    EXPECT_EQ(Names(Physics::FindInSphere({0, 1, 0}, 0.9f)), "");
    EXPECT_EQ(Names(Physics::FindInSphere({0, 1, 0}, 1.1f)), "ground ");
    EXPECT_EQ(Names(Physics::FindInSphere({0, 1, 0}, toCorner - 0.001f)), "ground ");
    EXPECT_EQ(Names(Physics::FindInSphere({0, 1, 0}, toCorner + 0.001f)), "ground corner ");
    // Names appear in the order in which the colliders were added, not by distance: the corner is
    // nearer than the two before it. Unlike rays, searches include triggers unless told to skip
    // them.
    EXPECT_EQ(Names(Physics::FindInSphere({0, 1, 0}, 2.1f)), "ground near zone corner ");
    EXPECT_EQ(Names(Physics::FindInSphere({0, 1, 0}, 2.1f, all, Triggers::Skip)), "ground near corner ");
    EXPECT_EQ(Names(Physics::FindInSphere({0, 1, 0}, 99, LayerMask::Of(9))), "near ");
    // The second argument is the whole size, not half of it. The gap between near and far runs
    // from x = 4 to 5; a width of 0.9 around 4.5 fits into it and 1.1 reaches both.
    EXPECT_EQ(Names(Physics::FindInBox({4.5f, 1, 0}, {0.9f, 1, 1})), "");
    EXPECT_EQ(Names(Physics::FindInBox({4.5f, 1, 0}, {1.1f, 1, 1})), "near far ");
    // Turned by 45 degrees, the same 0.9 wide box reaches 0.9 * sqrt(0.5), about 0.64, to either
    // side and so touches both again.
    EXPECT_EQ(Names(Physics::FindInBox({4.5f, 1, 0}, {0.9f, 1, 0.9f}, Euler(0, 45, 0))), "near far ");
    EXPECT_EQ(Names(Physics::FindInSphere({0, 1, 0}, NAN)), "");
    EXPECT_EQ(Names(Physics::FindInBox({0, NAN, 0}, {1, 1, 1})), "");
}

// Whatever content says, the next question is answered.
TEST_F(QueryTest, BadMeasuresDoNoHarm) {
    // Has a corner that is not a number, indices outside the three corners (7 and -1), and a count
    // of indices that is no multiple of three.
    CollisionMesh broken({{0, 0, 0}, {1, 0, 0}, {0, 0, NAN}}, {0, 1, 2, 0, 1, 7, -1});
    CollisionMesh empty;
    Box("floor", {0, 0, 0}, {10, 1, 10});
    const auto box = Box("box", {0, 3, 0}, {1, 1, 1});
    const auto ball = Ball("ball", {0, 5, 0}, 1);
    const auto mesh = Add<MeshCollider>("mesh", {0, 0, 0});
    const auto body = Add<RigidBody>("body", {0, 7, 0});
    const auto capsule = body->AddComponent<CapsuleCollider>();
    const auto controller = Add<CharacterController>("controller", {3, 2, 0});
    // The objects are made once, so each bad value meets whatever the earlier ones left behind.
    // The last two are finite, but their squares are not usable as floats: 1e38 overflows to
    // infinity and 1e-38 vanishes to zero.
    for (const float bad : {0.0f, -1.0f, NAN, INFINITY, 1e38f, 1e-38f}) {
        SCOPED_TRACE(bad);
        const std::function<void()> changes[] = {
            [&] {
                box->SetSize({bad, bad, 1});
            },
            [&] {
                box->SetCentre({bad, 0, 0});
            },
            [&] { ball->SetRadius(bad); },
            [&] { ball->GetTransform().SetLocalScale(Vector3(bad)); },
            [&] { mesh->SetMesh(bad < 0 ? &broken : &empty); },
            [&] {
                mesh->GetTransform().SetLocalScale({1, bad, 1});
            },
            [&] { capsule->SetHeight(bad); },
            [&] { body->SetMass(bad); },
            [&] {
                body->SetVelocity({0, bad, 0});
            },
            [&] {
                body->GetTransform().SetPosition({0, bad, 0});
            },
            [&] { controller->SetRadius(bad); },
            [&] { controller->SetSkinWidth(bad); },
            [&] {
                controller->Move({bad, bad, 0});
            },
            [&] {
                controller->Move({0.1f, -0.1f, 0});
            },
        };
        for (const auto& change : changes) {
            change();
            // Lets the simulation work with the bad value before the questions are asked.
            FixedSteps();
            // The floor reaches 5 to each side, so this ray meets it away from the middle, where
            // the other objects were placed. However odd their measures are, it must still find
            // the floor.
            const auto hit = Physics::CastRay({{4, 9, 4}, {0, -1, 0}}, 100);
            ASSERT_TRUE(hit);
            EXPECT_EQ(hit->object->Name(), "floor");
            // The answers of these two do not matter, only that they come back.
            Physics::FindInSphere({0, 3, 0}, 5);
            Physics::CastSphere({{0, 9, 0}, {0, -1, 0}}, 0.5f, 100);
        }
    }
}

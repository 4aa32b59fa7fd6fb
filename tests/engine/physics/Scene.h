/*
 * Gives the physics tests a fixture with one-line ways to make named colliders, and a comparison
 * of vectors with a tolerance. A test fills the scene, asks or steps, and leaves its objects
 * alone; the fixture ends the services afterwards and checks that no object is left.
 */
#pragma once

#include <gtest/gtest.h>

#include <cmath>

#include "engine/base/Service.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"
#include "engine/object/ObjectContent.h"
#include "engine/object/ObjectWorld.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/CollisionMesh.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"

using namespace engine;

// Short ways to fill a scene.
class PhysicsTest : public testing::Test {
protected:
    // Runs after the locals of the test are gone. The count is taken after the services have
    // ended, so an object that something still keeps alive fails the test.
    ~PhysicsTest() override {
        EndServices();
        EXPECT_EQ(ObjectWorld::ObjectCount(), 0u);
    }

    // Each frame lasts exactly one fixed step of the clock.
    static void FixedSteps(int count = 1) {
        for (int i = 0; i < count; ++i)
            Frame::Step(Clock::FixedStep());
    }

    // The object is in its place before the component is added. The scene keeps the object, so a
    // caller may drop the result.
    template <class T>
    static Ref<T> Add(const std::string& name, Vector3 position, Transform* parent = nullptr) {
        const Ref<Object> object = Object::Create(name, parent);
        object->GetTransform().SetPosition(position);
        return object->AddComponent<T>();
    }
    static Ref<BoxCollider> Box(const std::string& name, Vector3 position, Vector3 size, Transform* parent = nullptr) {
        const auto box = Add<BoxCollider>(name, position, parent);
        box->SetSize(size);
        return box;
    }
    static Ref<SphereCollider> Ball(const std::string& name, Vector3 position, float radius) {
        const auto ball = Add<SphereCollider>(name, position);
        ball->SetRadius(radius);
        return ball;
    }

    // A level square of 2 * `half` with its middle in the origin, in two triangles.
    static CollisionMesh Square(float half) {
        // The corners run so that both triangles face up. Colliders are given the address of a
        // mesh, so a test has to store this result in a variable first.
        return {{{-half, 0, -half}, {-half, 0, half}, {half, 0, half}, {half, 0, -half}}, {0, 1, 2, 0, 2, 3}};
    }
};

// Compares the distance between the two, not each axis. A NAN anywhere fails, because it is not
// less than the tolerance.
inline void ExpectNear(Vector3 actual, Vector3 expected, float tolerance = 1e-3f) {
    EXPECT_LT(Distance(actual, expected), tolerance)
        << actual.x << ", " << actual.y << ", " << actual.z << " instead of " << expected.x << ", " << expected.y
        << ", " << expected.z;
}

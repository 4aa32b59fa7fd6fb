#pragma once

#include "client/resources/loading/LoadingTask.h"
#include "engine/object/Object.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Renderer.h"

// Birds, fish and small animals that keep together.
namespace Ombrin {

class Boid;

enum class BoidType { AIR, WATER, GROUND };

// How the members of a flock move. The numbers are weights; 0 leaves a rule out.
struct FlockRules {
    float minBoidVelocity = 10, maxBoidVelocity = 15;
    float randomFactor = 10, leaderStrength = 5;
    float distanceBetweenBoids = 10;

    struct Member {
        engine::Vector3 place{0}, velocity{0};
    };
    // What the others, a leader and chance make of its velocity. `wander` is a direction.
    engine::Vector3 Steer(const Member& self, const std::vector<engine::Vector3>& others, const Member& flock,
                          const std::optional<engine::Vector3>& leader, engine::Vector3 wander, float seconds) const;
    engine::Vector3 LimitVelocity(engine::Vector3 velocity) const;

    static void Fields(engine::FieldList& fields) {
        fields.Add("slowest", &FlockRules::minBoidVelocity);
        fields.Add("fastest", &FlockRules::maxBoidVelocity);
        fields.Add("wandering", &FlockRules::randomFactor);
        fields.Add("leading", &FlockRules::leaderStrength);
        fields.Add("distance", &FlockRules::distanceBetweenBoids);
    }
};

// Fills its collider with copies of a model, and keeps their number.
class Flock : public engine::Component {
public:
    const FlockRules& rules() const { return m_rules; }
    const std::vector<engine::Ref<Boid>>& GetBoids() const { return boids; }
    engine::Vector3 GetFlockCenter() const { return flockCenter; }
    engine::Vector3 GetFlockVelocity() const { return flockVelocity; }
    const engine::Ref<engine::Transform>& leader() const { return flockLeader; }
    bool looksAtLeader() const { return lookAtLeader && flockLeader; }
    float turnRate() const { return boidRotationDamping; }
    float lostLeaderDistance = 0;

    void Started() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    void OnLoaded(Common::Resource::AssetResource& resource);
    engine::Ref<Boid> Spawn(const engine::Ref<engine::Object>& model);
    void Measure();

    FlockRules m_rules;
    float boidMass = 1;
    bool useGravity = true;
    BoidType boidType = BoidType::AIR;
    bool lookAtLeader = true;
    float boidRotationDamping = 10;
    int flockSize = 50;
    float minBoidScale = 0.5f, maxBoidScale = 1.5f;
    std::string resUrl;
    engine::Ref<engine::Transform> flockLeader;
    // It rests while the camera is farther away.
    int farForMainCamera = 10;

    std::vector<engine::Ref<Boid>> boids;
    engine::Vector3 flockCenter{0}, flockVelocity{0};
    Common::Resource::LoadingTaskPtr loadingTask;
};

// One of a flock. On the ground it follows that.
class Boid : public engine::Component {
public:
    void Join(Flock& flock, BoidType type, engine::Vector3 size);
    engine::Vector3 Velocity() const { return m_body ? m_body->Velocity() : engine::Vector3(0); }

    void EachFrame() override;
    void BodyTouched(engine::Collider& other) override { Rise(other); }
    void TriggerEntered(engine::Collider& other) override { Rise(other); }

private:
    void Rise(engine::Collider& other);
    void FollowGround();
    // Where it looks, of any length.
    engine::Vector3 Heading() const;
    void TurnTo(engine::Quaternion rotation);
    void ProcessMovement(float seconds);
    void CheckLeader();

    engine::Ref<Flock> m_flock;
    engine::Ref<engine::Transform> m_leader;
    engine::Ref<engine::RigidBody> m_body;
    engine::Ref<engine::Renderer> m_renderer;
    BoidType m_type = BoidType::AIR;
    // Each takes its steps at times of its own.
    float m_untilStep = 0;
};

// Looks at the middle of a flock, and tells authors how that moves.
class FlockFollower : public engine::Component {
public:
    void LateInFrame() override;
    static void ShowAll(const Flock& flock);
    static void Fields(engine::FieldList& fields) {
        fields.Add("flock", &FlockFollower::flock);
        fields.Add("tells", &FlockFollower::flockInfoEnabled);
    }

private:
    engine::Ref<Flock> flock;
    bool flockInfoEnabled = true;
};

}

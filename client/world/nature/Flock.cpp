/*
 * Fills a flock with copies of a loaded model and moves each by simple rules. Flock loads the
 * model, keeps the number of its boids and measures their mean place and velocity; each Boid reads
 * these back, picks a leader and sets the velocity of its own body. FlockRules does the reckoning
 * without touching the scene. Places are mostly local ones, below the flock's transform, while
 * distances to the camera and the ground ray use world places. Boids on the ground take a path of
 * their own, without steering.
 */
#include "client/world/nature/Flock.h"

#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/typed/SharedLoad.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/frame/Clock.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/ui/QuickWidgets.h"

namespace Ombrin {

using engine::Random;
using engine::Ref;
using engine::Vector3;

namespace {

constexpr float FarFromCamera = 50;
constexpr float FarBelow = 1000;

// Without a main camera nothing is far, so flocks go on living then.
bool IsFar(Vector3 place, float distance) {
    const Ref<engine::Camera> camera = engine::Camera::Main();
    return camera && engine::Distance(camera->GetTransform().Position(), place) > distance;
}

std::optional<engine::RayHit> GroundBelow(const engine::Transform& place) {
    return engine::Physics::CastRay({place.Position(), -engine::Up}, FarBelow);
}

Vector3 RandomPart() {
    return {Random::Range(-1.0f, 1.0f), Random::Range(-1.0f, 1.0f), Random::Range(-1.0f, 1.0f)};
}

}

// Keeps the direction and bounds the speed: with the defaults 10 and 15, a speed of 20 becomes 15
// and one of 4 becomes 10. Should the bounds be crossed, the lower one wins.
Vector3 FlockRules::LimitVelocity(Vector3 velocity) const {
    const float speed = engine::Length(velocity);
    return engine::Normalized(velocity) * std::max(std::min(speed, maxBoidVelocity), minBoidVelocity);
}

Vector3 FlockRules::Steer(const Member& self, const std::vector<Vector3>& others, const Member& flock,
                          const std::optional<Vector3>& leader, Vector3 wander, float seconds) const {
    // Two pulls in one sum: towards the middle of the flock, and towards its mean velocity.
    Vector3 push = flock.place - self.place + flock.velocity - self.velocity;
    for (const Vector3 other : others) {
        // The push is the gap itself: at x = 0, with another at x = 4 and a distance of 10, it
        // adds -4 to x.
        if (engine::Distance(self.place, other) < distanceBetweenBoids)
            push += self.place - other;
    }
    if (leader && leaderStrength > 0)
        push += (*leader - self.place) * leaderStrength;
    if (randomFactor > 0)
        push += engine::Normalized(wander) * randomFactor;
    // The sum acts as an acceleration, so its share grows with the seconds given, and the result
    // is bounded once more.
    return LimitVelocity(self.velocity + push * seconds);
}

void Flock::Started() {
    const bool hasCollider = GetComponent<engine::Collider>() != nullptr;
    if (resUrl.empty())
        engine::LogError("Boid template is not added to the Flock script component - disabling Flock script!");
    else if (!hasCollider)
        engine::LogError("Collider is not added to the Flock script component - disabling Flock script!");
    // Either lack ends the start before anything is loaded, and the flock stays disabled.
    if (resUrl.empty() || !hasCollider) {
        SetEnabled(false);
        return;
    }
    std::vector<std::string> missing;
    if (MiniClientManager::GetInstance().CheckResAndNeedsByName(resUrl, EBundleType::EBundle_CharacterPrefab, missing))
        loadingTask = Common::Resource::StartLoading(resUrl, EBundleType::EBundle_CharacterPrefab,
                                                     Common::Resource::EAssetType::EAsset_Npc,
                                                     engine::Bind<&Flock::OnLoaded>(this));
}

// Runs when the load is done, and again from EachFrame when boids are lacking. It only fills up to
// flockSize, so a repeated call adds none too many. A copy that can't be made ends the loop, which
// would otherwise never finish.
void Flock::OnLoaded(Common::Resource::AssetResource& resource) {
    while (static_cast<int>(boids.size()) < flockSize) {
        const Ref<engine::Object> model = resource.Instantiate<engine::Object>();
        if (!model)
            return;
        boids.push_back(Spawn(model));
    }
}

// Puts the model into a holder that carries the body, the scale and the Boid, so the model keeps
// its own local place within it.
Ref<Boid> Flock::Spawn(const Ref<engine::Object>& model) {
    constexpr float SmallestMass = 1e-10f;
    // What it stands on and bumps into.
    if (!model->GetComponentInChildren<engine::Collider>())
        model->AddComponent<engine::SphereCollider>();
    const Ref<engine::Object> holder = engine::Object::Create(model->Name() + " Container", &GetTransform());
    model->GetTransform().SetParent(&holder->GetTransform(), engine::Keep::LocalPlace);
    const Ref<engine::RigidBody> body = holder->AddComponent<engine::RigidBody>();
    body->SetUsesGravity(useGravity);
    // A mass of 0 or less is replaced by a tiny one, so the body's mass stays above 0.
    body->SetMass(boidMass > 0 ? boidMass : SmallestMass);
    body->Freeze({}, engine::Axes::All());
    holder->GetTransform().SetLocalScale(Vector3(Random::Range(minBoidScale, maxBoidScale)));
    const Ref<engine::SphereCollider> space = holder->AddComponent<engine::SphereCollider>();
    space->SetRadius(1);
    space->SetTrigger(true);
    const Ref<Boid> boid = holder->AddComponent<Boid>();
    const Ref<engine::BoxCollider> box = GetComponent<engine::BoxCollider>();
    // Join looks for the body and the renderer, so it comes after both are in place. Only a box
    // gives the room to spread in; with another collider that is a cube of 1.
    boid->Join(*this, boidType, box ? box->Size() * GetTransform().WorldScale() : Vector3(1));
    return boid;
}

void Flock::EachFrame() {
    // While it rests, the number isn't corrected and the middle keeps its last value. The boids
    // don't rest with it: they measure their own distance to the camera.
    if (IsFar(GetTransform().Position(), static_cast<float>(farForMainCamera)))
        return;
    // Those that joined first go first, when flockSize has become smaller.
    while (!boids.empty() && static_cast<int>(boids.size()) > flockSize) {
        boids.front()->GetObject().Destroy();
        boids.erase(boids.begin());
    }
    if (static_cast<int>(boids.size()) < flockSize && loadingTask && loadingTask->isDone() &&
        loadingTask->GetMainResource())
        OnLoaded(*loadingTask->GetMainResource());
    Measure();
}

// Adds each boid's share of the mean: two at x = 2 and x = 6 give 1 + 3 = 4. An empty flock leaves
// both at 0, and nothing is divided.
void Flock::Measure() {
    flockCenter = flockVelocity = Vector3(0);
    for (const Ref<Boid>& boid : boids) {
        flockCenter += boid->GetTransform().LocalPosition() / static_cast<float>(boids.size());
        flockVelocity += boid->Velocity() / static_cast<float>(boids.size());
    }
}

void Flock::Fields(engine::FieldList& fields) {
    fields.Add("model", &Flock::resUrl);
    fields.Add("count", &Flock::flockSize);
    fields.Add("kind", &Flock::boidType, {"air", "water", "ground"});
    fields.Add("leader", &Flock::flockLeader);
    fields.Add("looksAtLeader", &Flock::lookAtLeader);
    fields.Add("lostLeaderDistance", &Flock::lostLeaderDistance);
    fields.Add("turnRate", &Flock::boidRotationDamping);
    fields.Add("mass", &Flock::boidMass);
    fields.Add("usesGravity", &Flock::useGravity);
    fields.Add("smallest", &Flock::minBoidScale);
    fields.Add("largest", &Flock::maxBoidScale);
    fields.Add("reach", &Flock::farForMainCamera);
    fields.Add("rules", &Flock::m_rules);
}

void Boid::Join(Flock& flock, BoidType type, Vector3 size) {
    m_flock = flock;
    m_leader = flock.leader();
    m_type = type;
    m_body = GetComponent<engine::RigidBody>();
    m_renderer = GetObject().GetComponentInChildren<engine::Renderer>();
    // Each part lies between -1 and 1, so half the size reaches from wall to wall: a width of 4
    // gives -2 to 2.
    Vector3 place = RandomPart() * size / 2.0f;
    if (type == BoidType::GROUND) {
        place.y = -size.y / 2;
        // The ray starts from the transform, so the boid must stand at its place on the floor of
        // the room before the ground is sought.
        GetTransform().SetLocalPosition(place);
        const auto ground = GroundBelow(GetTransform());
        // Stops a little short of the ground, so that later rays still start above it: of a
        // distance of 10 it goes down 9.9.
        place.y -= ground ? 0.99f * ground->distance : FarBelow;
    }
    GetTransform().SetLocalPosition(place);
}

void Boid::EachFrame() {
    if (!m_flock || !m_body)
        return;
    if (m_type == BoidType::GROUND) {
        FollowGround();
        return;
    }
    const bool isFar = IsFar(GetTransform().Position(), FarFromCamera);
    if (m_renderer)
        m_renderer->SetEnabled(!isFar);
    if (isFar) {
        // Set on each far frame, so gravity or a push can't carry off a boid that isn't drawn.
        m_body->SetVelocity(Vector3(0));
        return;
    }
    // A heading of 0 has no direction to look in; the boid then keeps its rotation.
    if (const Vector3 heading = Heading(); !engine::AreEqual(heading, Vector3(0)))
        TurnTo(engine::LookRotation(heading));
    CheckLeader();
    m_untilStep -= engine::Clock::FrameTime();
    if (m_untilStep > 0)
        return;
    // Random pauses keep the boids from all steering in the same frame, which matters as each step
    // goes through the whole flock.
    m_untilStep = Random::Range(0.1f, 0.5f);
    ProcessMovement(engine::Clock::FrameTime());
}

Vector3 Boid::Heading() const {
    // The leader here is the boid's own, which may be another boid that CheckLeader chose.
    return m_flock->looksAtLeader() && m_leader ? m_leader->Position() - GetTransform().Position() : m_body->Velocity();
}

void Boid::TurnTo(engine::Quaternion rotation) {
    GetTransform().SetRotation(
        engine::Slerp(GetTransform().Rotation(), rotation, engine::Clock::FrameTime() * m_flock->turnRate()));
}

void Boid::ProcessMovement(float seconds) {
    std::vector<Vector3> others;
    for (const Ref<Boid>& boid : m_flock->GetBoids()) {
        if (boid && boid.Get() != this)
            others.push_back(boid->GetTransform().LocalPosition());
    }
    const auto leader = m_leader ? std::optional(m_leader->LocalPosition()) : std::nullopt;
    m_body->SetVelocity(m_flock->rules().Steer({GetTransform().LocalPosition(), m_body->Velocity()}, others,
                                               {m_flock->GetFlockCenter(), m_flock->GetFlockVelocity()}, leader,
                                               RandomPart(), seconds));
}

// Who has lost the leader follows one of the others, as long as those don't follow him.
void Boid::CheckLeader() {
    const float lost = m_flock->lostLeaderDistance;
    const auto isNear = [&](const Ref<engine::Transform>& leader) {
        return leader && engine::Distance(leader->LocalPosition(), GetTransform().LocalPosition()) <= lost;
    };
    // The flock's leader comes first: he is taken back as soon as he is near, and kept when a
    // distance or strength of 0 turns the search off.
    if (lost <= 0 || m_flock->rules().leaderStrength <= 0 || !m_leader || isNear(m_flock->leader())) {
        m_leader = m_flock->leader();
        return;
    }
    if (isNear(m_leader))
        return;
    for (const Ref<Boid>& boid : m_flock->GetBoids()) {
        if (!boid || boid.Get() == this || !isNear(&boid->GetTransform()))
            continue;
        Ref<Boid> chain = boid;
        // Walks from leader to leader. If B follows C and C follows this boid, the walk ends here
        // and B is refused; if C follows someone who is no boid, it ends in null and B will do.
        // The count stops it in a ring that this boid isn't part of, and such a ring is refused
        // too.
        for (std::size_t i = 0; chain && chain.Get() != this && i < m_flock->GetBoids().size(); ++i)
            chain = chain->m_leader ? chain->m_leader->GetComponent<Boid>() : Ref<Boid>();
        if (chain)
            continue;
        m_leader = &boid->GetTransform();
        return;
    }
}

// It stands on its feet, however steep that is.
void Boid::FollowGround() {
    const auto ground = GroundBelow(GetTransform());
    const auto level = [](Vector3 direction) { return Vector3(direction.x, 0, direction.z); };
    const Vector3 heading = level(Heading());
    const Vector3 ahead = engine::AreEqual(heading, Vector3(0)) ? level(GetTransform().Forward()) : heading;
    // The level look is applied first and then tilted from upright to the slope, so the boid faces
    // its way along the ground.
    TurnTo(engine::FromToRotation(engine::Up, ground ? ground->normal : engine::Up) * engine::LookRotation(ahead));
    const Vector3 velocity = m_body->Velocity();
    // The higher it is, the faster it sinks: 0.5 above the ground with a mass of 2 gives -1. With
    // no ground in reach it doesn't sink.
    const float fall = ground ? -ground->distance * m_body->Mass() : 0;
    m_body->SetVelocity(m_flock->rules().LimitVelocity({velocity.x, fall, velocity.z}));
}

void Boid::Rise(engine::Collider& other) {
    // Other boids are left out, since their colliders meet all the time in a dense flock and would
    // drive it upwards. The parents are searched because a model's collider can lie below the
    // holder that has the Boid.
    if (m_type == BoidType::GROUND || !m_flock || !m_body || other.GetObject().GetComponentInParents<Boid>())
        return;
    const Vector3 velocity = m_body->Velocity();
    // Adds as much upward speed as it has in all: (10, 0, 0) becomes (10, 10, 0), about 14.1 long
    // and so within the default bounds.
    m_body->SetVelocity(m_flock->rules().LimitVelocity(velocity + engine::Up * engine::Length(velocity)));
}

void FlockFollower::LateInFrame() {
    if (!flock)
        return;
    // The middle is measured from the flock's own place, which therefore has to be added.
    GetTransform().LookAt(flock->GetTransform().Position() + flock->GetFlockCenter());
    if (flockInfoEnabled)
        ShowAll(*flock);
}

void FlockFollower::ShowAll(const Flock& flock) {
    engine::QuickWidgets::Box({10, 10, 200, 120}, "Flock Information");
    engine::Rect line{15, 30, 190, 20};
    const auto tell = [&line](std::string_view what, Vector3 value) {
        engine::QuickWidgets::Label(line,
                                    engine::Format("{0}: ({1:F1}, {2:F1}, {3:F1})", what, value.x, value.y, value.z));
        // Each label moves the line down by its height, so the rows start at 30, 50, 70 and, if
        // there is a leader, 90.
        line.y += line.height;
    };
    tell("Position", flock.GetTransform().Position());
    tell("Center", flock.GetFlockCenter());
    tell("Velocity", flock.GetFlockVelocity());
    if (flock.leader())
        tell("Leader", flock.leader()->Position());
}

}

/*
 * Simulates particles one step per frame. LateInFrame calls Advance, which ages the present
 * particles, lets SendOut add those that are due, and has Move shift them, drop the expired and
 * work out their present look. m_particles and m_births run in parallel, index for index, so what
 * adds, moves or removes an entry in one must do the same in the other. Reach works from the plan
 * and adds m_living only for particles in the world's space.
 */
#include "engine/particles/ParticleSystem.h"

#include <cmath>

#include "engine/base/Random.h"
#include "engine/frame/Clock.h"
#include "engine/particles/Emitter.h"
#include "engine/render/Frustum.h"

namespace engine {

namespace {

constexpr float EarthPull = 9.81f;
// No round is shorter, and no step has more of them, so that none goes round for ever.
constexpr float ShortestRound = 0.01f, MostRounds = 1000;

// Swirls that neither gather nor scatter what they carry: each part depends on the other two alone.
Vector3 Eddies(Vector3 at) {
    // Halving keeps each part within -1 to 1, so the plan's drift is the greatest speed along one
    // axis.
    return Vector3(std::sin(at.y) + std::cos(at.z), std::sin(at.z) + std::cos(at.x), std::sin(at.x) + std::cos(at.y)) /
           2.0f;
}

// Whatever a plan says, more than these nobody could draw.
int MostOf(const ParticlePlan& plan) {
    return std::clamp(plan.most, 0, 100'000);
}

float Pick(const Between& range) {
    return range.from == range.to ? range.from : range.At(Random::Value());
}

// The way at a speed of 1 that loses a part of itself.
float WayOf(float seconds, float drag) {
    // The integral of exp(-drag * t): with a drag of 2, one second covers 0.43 instead of 1. Near
    // a drag of 0 the quotient would become 0 / 0, so the plain time serves.
    return drag > 1e-3f ? (1 - std::exp(-drag * seconds)) / drag : seconds;
}

}

void ParticleSystem::LifeTable::Follow(const ParticlePlan& plan) {
    // The plan can change without notice, so it is compared with the copies kept here at each
    // step, and the curves are evaluated only after a difference.
    if (sizes == plan.sizeOverLife && colours == plan.colourOverLife)
        return;
    sizes = plan.sizeOverLife;
    colours = plan.colourOverLife;
    Fill();
}

void ParticleSystem::LifeTable::Fill() {
    // One entry more than there are steps, so that Move can blend the last step with its end.
    for (std::size_t i = 0; i <= Steps; ++i) {
        const float part = static_cast<float>(i) / Steps;
        size[i] = sizes.Keys().empty() ? 1 : sizes.At(part);
        colour[i] = colours.At(part);
    }
}

void ParticleSystem::PlayAlone() {
    // A system that still plays is left as it is, so its round does not start over.
    if (m_isPlaying || !IsWorking())
        return;
    m_isPlaying = true;
    m_time = 0;
    m_owed = 0;
    // Otherwise the first particles would be spread along the way from wherever the object was
    // when it last advanced.
    m_lastPlace = GetTransform().Position();
    if (!plan.beginsFull || !m_particles.empty())
        return;
    constexpr int Steps = 60;
    // One longest lifetime is run through at once, so that the system looks as if it had played
    // before: a lifetime of 3 gives 60 steps of 0.05 seconds.
    const float lifetime = plan.lifetime.Farthest() * lifetimeFactor;
    for (int i = 0; i < Steps; ++i)
        Advance(lifetime / Steps);
}

void ParticleSystem::Play() {
    for (const Ref<ParticleSystem>& system : GetObject().GetComponentsInChildren<ParticleSystem>())
        system->PlayAlone();
}

void ParticleSystem::Stop(bool withChildren, Living living) {
    if (withChildren) {
        // The search already reaches the systems below, so each is told to stop alone and does not
        // search again.
        for (const Ref<ParticleSystem>& system :
             GetObject().GetComponentsInChildren<ParticleSystem>(Search::WithInactive))
            system->Stop(false, living);
        return;
    }
    m_isPlaying = false;
    if (living == Living::Vanishes)
        Clear();
}

void ParticleSystem::Clear() {
    m_particles.clear();
    m_births.clear();
    m_living = {};
}

void ParticleSystem::Enabled() {
    if (playsOnCreation)
        PlayAlone();
}

void ParticleSystem::Disabled() {
    m_isPlaying = false;
    Clear();
}

void ParticleSystem::LateInFrame() {
    // A stopped system still advances until its last particle has expired.
    if (IsAlive())
        Advance(Clock::FrameTime());
}

void ParticleSystem::Advance(float seconds) {
    if (seconds <= 0)
        return;
    m_life.Follow(plan);
    // New ones come with the age that they have by now, and are moved with the others.
    for (Birth& birth : m_births)
        birth.age += seconds;
    SendOut(seconds);
    Move(seconds);
    m_lastPlace = GetTransform().Position();
}

void ParticleSystem::SendOut(float seconds) {
    const float round = std::max({plan.duration, ShortestRound, seconds / MostRounds});
    // The duration may have become shorter since the last step; a time beyond the end would make
    // the span below negative.
    m_time = std::min(m_time, round);
    while (m_isPlaying && seconds > 0) {
        // A step that crosses the end is split. With a round of 5, a time of 4.9 and a step of
        // 0.25, this pass covers 0.1 and the next one the 0.15 left, from 0.
        const bool isOver = m_time + seconds >= round;
        const float to = isOver ? round : m_time + seconds;
        const float left = isOver ? m_time + seconds - round : 0;
        const float rate = emits ? plan.rate : 0;
        m_owed = std::min(m_owed + rate * (to - m_time), static_cast<float>(MostOf(plan)));
        // Ages are counted back from the end of the step, which spaces the particles evenly at any
        // frame rate. At a rate of 10 with 2.5 owed, they are 0.15 and 0.05 seconds old, and 0.5
        // stays owed.
        for (; m_owed >= 1; --m_owed)
            Add(left + (m_owed - 1) / rate);
        bool hasMore = plan.rate > 0;
        for (const Burst& burst : plan.bursts) {
            // The start counts and the end does not, so a burst on the border of two steps is sent
            // once.
            const bool isDue = burst.time >= m_time && burst.time < to;
            hasMore |= burst.time >= to;
            for (int i = isDue && emits ? static_cast<int>(std::lround(Pick(burst.count))) : 0;
                 i > 0 && std::ssize(m_particles) < MostOf(plan); --i)
                Add(left + to - burst.time);
        }
        // Without looping it ends as soon as nothing more is due: a lone burst at 0 ends it in the
        // first step. The plan's rate counts even while emits is off.
        m_isPlaying = plan.loops || (hasMore && !isOver);
        m_time = isOver ? 0 : to;
        seconds = left;
    }
}

void ParticleSystem::Add(float age) {
    const float lifetime = Pick(plan.lifetime) * lifetimeFactor;
    if (std::ssize(m_particles) >= MostOf(plan) || age >= lifetime)
        return;
    const Start start = StartIn(plan.shape);
    const int pictures = plan.sheet.Count();
    Birth birth{age,
                lifetime,
                Pick(plan.size),
                Pick(plan.turn),
                Pick(plan.spin),
                plan.colour,
                plan.sheet.beginsAnywhere ? Random::Range(0, pictures) : 0};
    Particle particle{.place = start.place,
                      .velocity = start.direction * Pick(plan.speed),
                      .axis = Normalized(Random::InsideUnitSphere())};
    if (plan.usesWorldSpace) {
        const Transform& place = GetTransform();
        const float frame = Clock::FrameTime();
        // Sets the particle back to where the object was at its birth. If the object moved 2 units
        // in a frame of 0.02 seconds, an age of 0.01 means 1 unit back.
        const Vector3 wayBack = (m_lastPlace - place.Position()) * (frame > 0 ? Clamp01(age / frame) : 0);
        particle.place = place.ToWorld(particle.place) + wayBack;
        particle.velocity = TransformDirection(place.LocalToWorld(), particle.velocity);
        birth.size *= place.WorldScale().x;
    }
    // Move does not shift particles younger than its step, so their way since birth is added here,
    // at a steady speed.
    particle.place += particle.velocity * age;
    m_particles.push_back(particle);
    m_births.push_back(birth);
}

void ParticleSystem::Move(float seconds) {
    const Transform& object = GetTransform();
    const float scale = plan.usesWorldSpace ? object.WorldScale().x : 1;
    Vector3 pull = Vector3(0, -EarthPull * plan.gravity * scale, 0);
    // Turned into the object's space, so that the pull still points down in the world when the
    // object is tilted.
    if (!plan.usesWorldSpace && plan.gravity != 0)
        pull = Inverse(object.Rotation()) * pull;
    // An exponential makes the loss independent of the frame rate: two half steps keep as much as
    // one whole.
    const float kept = std::exp(-plan.drag * seconds);
    // Makes driftSize the length after which the eddies repeat.
    const float eddies = 2 * Pi / std::max(plan.driftSize * scale, 1e-3f);
    // Wrapped at a full turn before it becomes a float, so the sines see no jump and lose no
    // precision in a long session.
    const Vector3 wind(static_cast<float>(std::fmod(Clock::Time() * 0.5, 2 * Pi)));
    const auto pictures = static_cast<float>(plan.sheet.Count());

    std::size_t left = 0;
    Vector3 low(1e30f), high(-1e30f);
    for (std::size_t i = 0; i < m_particles.size(); ++i) {
        const Birth& birth = m_births[i];
        if (birth.age >= birth.lifetime)
            continue;
        // Survivors close the gaps in place, which keeps the oldest first.
        Particle& particle = m_particles[left];
        if (left != i) {
            particle = m_particles[i];
            m_births[left] = birth;
        }
        ++left;
        // Those that began within this step have their way behind them.
        if (birth.age >= seconds) {
            particle.velocity = (particle.velocity + pull * seconds) * kept;
            particle.place += particle.velocity * seconds;
            if (plan.drift > 0)
                particle.place += Eddies(particle.place * eddies + wind) * (plan.drift * scale * seconds);
        }
        const float part = birth.age / birth.lifetime;
        // Blends neighbouring table entries: a part of 0.3 gives 19.2, so step 19 and 0.2 of the
        // way to 20. The cap keeps step + 1 inside the table.
        const float at = part * LifeTable::Steps;
        const auto step = std::min(static_cast<std::size_t>(at), LifeTable::Steps - 1);
        const float between = at - static_cast<float>(step);
        const Vector4 colour = m_life.colour[step] + (m_life.colour[step + 1] - m_life.colour[step]) * between;
        particle.size = birth.size * Lerp(m_life.size[step], m_life.size[step + 1], between);
        particle.colour = birth.colour * Colour{colour.x, colour.y, colour.z, colour.w};
        particle.turn = birth.turn + birth.spin * birth.age;
        particle.picture =
            (birth.picture + static_cast<int>(part * plan.sheet.rounds * pictures)) % static_cast<int>(pictures);
        low = glm::min(low, particle.place);
        high = glm::max(high, particle.place);
    }
    m_particles.resize(left);
    m_births.resize(left, m_births.empty() ? Birth() : m_births.front());
    // With no survivors the corners still hold their huge starting values, so empty bounds are
    // used.
    m_living = left > 0 ? Bounds{(low + high) / 2.0f, (high - low) / 2.0f} : Bounds{};
}

Bounds ParticleSystem::Reach() const {
    const float lifetime = plan.lifetime.Farthest() * lifetimeFactor;
    Bounds reach = BoundsOf(plan.shape);
    const Bounds directions = DirectionsOf(plan.shape);
    const Vector3 start = reach.centre, extents = reach.extents;
    // Both ends of the range are followed, as a speed may be negative.
    for (const float speed : {plan.speed.from, plan.speed.to}) {
        const float way = speed * WayOf(lifetime, plan.drag);
        for (const Vector3 end : {directions.Min() * way, directions.Max() * way}) {
            reach.Include(start + end - extents);
            reach.Include(start + end + extents);
        }
    }
    // Starting at 1 covers a curve without keys. The 0.71 below is half the diagonal of a unit
    // square.
    float largest = 1;
    for (const Curve::Key& key : plan.sizeOverLife.Keys())
        largest = std::max(largest, key.value);
    // A picture that is turned reaches out with its corners.
    reach.extents += Vector3(plan.size.Farthest() * largest * 0.71f + plan.drift * lifetime);

    const Matrix4& object = GetTransform().LocalToWorld();
    reach = TransformBounds(object, reach);
    // The way fallen under a pull of 1: a lifetime of 2 without drag gives 2.
    const float fall =
        plan.drag > 1e-3f ? (lifetime - WayOf(lifetime, plan.drag)) / plan.drag : lifetime * lifetime / 2;
    const float drop = -EarthPull * plan.gravity * GetTransform().WorldScale().x * fall;
    // Extends one side only: a drop of -4 moves the centre down 2 and adds 2 to the extents, so
    // the top stays and the bottom sinks by 4.
    reach.centre.y += drop / 2;
    reach.extents.y += std::abs(drop) / 2;
    // What was left behind by a moving object.
    if (plan.usesWorldSpace && !m_particles.empty()) {
        const float margin = reach.extents.y > 0 ? plan.size.Farthest() * largest * GetTransform().WorldScale().x : 0;
        reach.Include(m_living.Min() - Vector3(margin));
        reach.Include(m_living.Max() + Vector3(margin));
    }
    return reach;
}

void ParticleSystem::Fields(FieldList& fields) {
    fields.Add("plan", &ParticleSystem::plan);
    fields.Add("playsOnCreation", &ParticleSystem::playsOnCreation);
    fields.Add("emits", &ParticleSystem::emits);
    fields.Add("lifetimeFactor", &ParticleSystem::lifetimeFactor);
}

}

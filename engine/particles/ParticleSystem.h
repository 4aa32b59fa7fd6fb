#pragma once

#include <span>

#include "engine/object/LateOrder.h"
#include "engine/object/Object.h"
#include "engine/particles/ParticlePlan.h"

namespace engine {

// As it is in this frame.
struct Particle {
    // In the object's space, or in the world's when the plan says so.
    Vector3 place{0}, velocity{0};
    float size = 1;
    Colour colour;
    // In degrees; a solid one turns about an axis of its own.
    float turn = 0;
    Vector3 axis = Up;
    // Of its sheet, from 0.
    int picture = 0;
};

// What happens to the particles that are there.
enum class Living { GoesOn, Vanishes };

// Sends out particles. A ParticleRenderer on the same object shows them.
class ParticleSystem final : public Component {
public:
    static constexpr int Order = LateOrder::Particles;

    // It may change at any time.
    ParticlePlan plan;
    // Each time when it is enabled.
    bool playsOnCreation = true;
    // Whether new particles come while it plays.
    bool emits = true;
    float lifetimeFactor = 1;

    // Begins anew when the last round has nothing more to send out, and goes on otherwise. The children are all systems
    // below this one.
    void Play();
    void Stop(bool withChildren = true, Living living = Living::GoesOn);
    // It sends out particles, or will in this round.
    bool IsPlaying() const { return m_isPlaying; }
    // Or some are still there.
    bool IsAlive() const { return m_isPlaying || !m_particles.empty(); }

    // The oldest first.
    std::span<const Particle> Particles() const { return m_particles; }
    // All that the plan can reach, in the world, also while there is no particle.
    Bounds Reach() const;

    void Enabled() override;
    void Disabled() override;
    void LateInFrame() override;
    static void Fields(FieldList& fields);

private:
    // What a particle began with.
    struct Birth {
        float age, lifetime;
        float size, turn, spin;
        Colour colour;
        int picture;
    };
    // The factors over a life, read from the plan's curves when these have changed.
    struct LifeTable {
        static constexpr std::size_t Steps = 64;
        Curve sizes;
        Gradient colours;
        std::array<float, Steps + 1> size;
        std::array<Vector4, Steps + 1> colour;

        LifeTable() { Fill(); }
        void Follow(const ParticlePlan& plan);
        void Fill();
    };

    void PlayAlone();
    void Advance(float seconds);
    // Sends out what is due within so many seconds.
    void SendOut(float seconds);
    // One that began so many seconds ago.
    void Add(float age);
    void Move(float seconds);
    void Clear();

    std::vector<Particle> m_particles;
    std::vector<Birth> m_births;
    LifeTable m_life;
    bool m_isPlaying = false;
    // Of the round.
    float m_time = 0;
    // The part of the next particle that is due already.
    float m_owed = 0;
    // Where the object was in the last frame, so that a moving one leaves an even trail.
    Vector3 m_lastPlace{0};
    // Around those that are there, in their space.
    Bounds m_living;
};

}

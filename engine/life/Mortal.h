#pragma once

namespace engine {

class Mortal;

// Something that hangs on a life and ends with it: the tasks that run for a target, for example.
class LifeCompanion {
public:
    virtual ~LifeCompanion() = default;
    virtual void TargetDied() = 0;
};

// What remains of a thing while somebody still refers to it. Kept by the references, not by the thing.
struct LifeMark {
    Mortal* target = nullptr;
    std::uint32_t references = 0;
    // The target's memory is gone: the last reference frees the mark.
    bool isOrphaned = false;
    std::uint64_t number = 0;
    std::string epitaph;
    std::unique_ptr<LifeCompanion> companion;
    // Where a running copy put this thing's twin.
    Mortal* twin = nullptr;
};

// Whatever can die while others still refer to it: scene things, assets, and plain classes that want to be the target
// of a `Ref`, a delegate or a task. Main thread only.
class Mortal {
public:
    Mortal() = default;
    // A copy is another thing with a life of its own.
    Mortal(const Mortal&) {}
    Mortal& operator=(const Mortal&) { return *this; }
    virtual ~Mortal();

    LifeMark& Life() const;
    // Never given twice in a run of the program.
    std::uint64_t InstanceNumber() const { return Life().number; }
    // How many `Ref`s are held to this.
    std::uint32_t ReferenceCount() const { return m_life ? m_life->references : 0; }
    // While a tree is copied: where this one's copy stands. Without references to this nobody will ask.
    void SetTwin(Mortal* twin) const {
        if (m_life)
            m_life->twin = twin;
    }
    // For error texts: what this is, and which one.
    virtual std::string Describe() const;

protected:
    // From here on every `Ref` to this reads as absent. The destructor does it at the latest.
    void Die();
    // For what goes back to a pool and is then somebody else's: every `Ref` made so far reads absent from here on, and
    // the tasks and delegates that hang on this end. New ones can be made.
    void BeginNewLife();

private:
    void LeaveLife();

    mutable LifeMark* m_life = nullptr;
    bool m_isDead = false;
};

}

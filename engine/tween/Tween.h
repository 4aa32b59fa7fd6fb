#pragma once

#include "engine/life/Delegate.h"
#include "engine/object/Transform.h"
#include "engine/tween/Ease.h"

namespace engine {

enum class LoopKind { Restart, BackAndForth, GoOn };

struct TweenPlan {
    float duration = 1;
    float delay = 0;
    Ease ease = Ease::OutQuad;
    // Below 1 for ever.
    int loops = 1;
    LoopKind loopKind = LoopKind::Restart;
    bool ignoresTimeScale = false;
    // Stays when it has ended, to be played again.
    bool isKept = false;
    std::string id;

    // Hears how far the motion has come: 0 at the start, 1 at the end, beyond them where the curve swings over.
    Delegate<void(float)> step;
    Delegate<void()> started, completed, rewound;
};

// A motion between two states. The handle is harmless once the tween is gone. All tweens advance at one point of the
// frame, after the tasks; one whose target dies ends without a word, and one whose step fails is logged and ends.
class Tween {
public:
    Tween() = default;
    // Begins to play at once; the first step comes with the frame's tweens.
    static Tween Start(Mortal& target, TweenPlan plan);
    // Waits for Play or Restart.
    static Tween Prepare(Mortal& target, TweenPlan plan);

    // A value from one end to the other, a move and a size.
    static Tween Value(Mortal& target, float from, float to, float seconds, Delegate<void(float)> set,
                       TweenPlan plan = {});
    static Tween LocalMove(Transform& target, Vector3 to, float seconds, TweenPlan plan = {});
    static Tween Scale(Transform& target, Vector3 to, float seconds, TweenPlan plan = {});

    bool Exists() const { return !m_run.expired(); }
    bool IsPlaying() const;

    void Play() const;
    void PlayForward() const;
    void PlayBackwards() const;
    void Pause() const;
    // To the start, at rest there.
    void Rewind() const;
    // From the start, the delay included.
    void Restart() const;
    void SetDelay(float seconds) const;
    // To the end. An endless one completes its running loop.
    void Complete(bool tellsHandlers = true) const;
    // Leaves things as they are.
    void Kill() const;

    static void CompleteAllOf(const Mortal& target, bool tellsHandlers = true);
    static void KillAllOf(const Mortal& target);
    static void RestartAll(std::string_view id);
    static std::size_t Count();

private:
    struct Run;
    class List;
    static List& All();
    static void ForAll(const std::function<bool(const Run&)>& isMeant, void (*act)(const Tween&));
    std::weak_ptr<Run> m_run;
};

}

#pragma once

#include "engine/life/Event.h"
#include "engine/object/BoundCall.h"
#include "engine/tween/Tween.h"

namespace engine {

// A tween that content sets up. It stays when it has ended, to be played again.
class TweenPlayer : public Component {
public:
    std::string id;
    float duration = 1;
    float delay = 0;
    Ease ease = Ease::OutQuad;
    // Below 1 for ever.
    int loops = 1;
    LoopKind loopKind = LoopKind::Restart;
    bool ignoresTimeScale = false;
    bool playsOnCreation = true;

    Event<> started, completed, rewound;
    std::vector<BoundCall> startCalls, completeCalls, rewindCalls;

    ~TweenPlayer() override;

    // Whether the object has what this moves.
    bool IsValid() const { return FindMoved() != nullptr; }
    // The present one. The first is made when somebody asks, also while the object is off.
    Tween Current();
    // Makes another from the settings of now, at rest. The one before is left as it is: rewind or kill it first.
    void Renew();

    void Play() { Current().Play(); }
    void PlayForward() { Current().PlayForward(); }
    void PlayBackwards() { Current().PlayBackwards(); }
    void Restart() { Current().Restart(); }
    // Every tween of this id, on other objects too.
    void RestartAll(std::string_view ofId);
    void Rewind() { Current().Rewind(); }
    void Complete() { Current().Complete(); }
    // For good, until it is renewed.
    void Kill() { Current().Kill(); }

    void Created() override;
    static void Fields(FieldList& fields);

protected:
    // Tweens of one thing can be completed and killed together, see Tween::CompleteAllOf.
    virtual Ref<Component> FindMoved() const = 0;
    // The next step begins where things stand then.
    virtual void ForgetStart() = 0;
    virtual void Step(float part) = 0;

private:
    TweenPlan MakePlan();

    Tween m_current;
    bool m_isMade = false;
};

}

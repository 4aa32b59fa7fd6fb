/*
 * Makes a tween from the component's settings when it is first needed and keeps it for later
 * calls. Current() leads to it and calls Renew while none has been made. Renew asks the derived
 * class what moves, lets it drop its stored start and prepares the tween from a plan; the tween
 * then reaches the derived class through Step.
 */
#include "engine/motion/TweenPlayer.h"

namespace engine {

void TweenPlayer::Fields(FieldList& fields) {
    fields.Add("id", &TweenPlayer::id);
    fields.Add("duration", &TweenPlayer::duration);
    fields.Add("delay", &TweenPlayer::delay);
    fields.Add("ease", &TweenPlayer::ease);
    fields.Add("loops", &TweenPlayer::loops);
    fields.Add("loopKind", &TweenPlayer::loopKind, {"restart", "backAndForth", "goOn"});
    fields.Add("ignoresTimeScale", &TweenPlayer::ignoresTimeScale);
    fields.Add("playsOnCreation", &TweenPlayer::playsOnCreation);
    fields.Add("startCalls", &TweenPlayer::startCalls);
    fields.Add("completeCalls", &TweenPlayer::completeCalls);
    fields.Add("rewindCalls", &TweenPlayer::rewindCalls);

    fields.Operation("Play", &TweenPlayer::Play);
    fields.Operation("PlayForward", &TweenPlayer::PlayForward);
    fields.Operation("PlayBackwards", &TweenPlayer::PlayBackwards);
    fields.Operation("Restart", &TweenPlayer::Restart);
    fields.Operation("Rewind", &TweenPlayer::Rewind);
    fields.Operation("Complete", &TweenPlayer::Complete);
    fields.Operation("Kill", &TweenPlayer::Kill);
}

TweenPlayer::~TweenPlayer() {
    // The plan's calls are bound to this object, so the tween must not outlast it.
    m_current.Kill();
}

void TweenPlayer::Created() {
    if (playsOnCreation)
        Play();
}

Tween TweenPlayer::Current() {
    if (!m_isMade)
        Renew();
    return m_current;
}

void TweenPlayer::Renew() {
    const Ref<Component> moved = FindMoved();
    // m_isMade isn't set here, so as long as no tween was made, each Current() tries again and
    // returns the tween as it stands.
    if (!moved)
        return;
    m_isMade = true;
    // Before the new tween, so that its first step doesn't go on from a start recorded for the
    // former one.
    ForgetStart();
    m_current = Tween::Prepare(*moved, MakePlan());
}

void TweenPlayer::RestartAll(std::string_view ofId) {
    // It may be one of them, and not be made yet.
    Current();
    Tween::RestartAll(ofId);
}

TweenPlan TweenPlayer::MakePlan() {
    TweenPlan plan;
    plan.duration = duration;
    plan.delay = delay;
    plan.ease = ease;
    plan.loops = loops;
    plan.loopKind = loopKind;
    plan.ignoresTimeScale = ignoresTimeScale;
    plan.isKept = true;
    plan.id = id;
    plan.started = Bind(this, [this] { BoundCall::Tell(started, startCalls); });
    plan.completed = Bind(this, [this] { BoundCall::Tell(completed, completeCalls); });
    plan.rewound = Bind(this, [this] { BoundCall::Tell(rewound, rewindCalls); });
    // Step is virtual, so the call through the member pointer still ends in the derived class.
    plan.step = Bind<&TweenPlayer::Step>(this);
    return plan;
}

}

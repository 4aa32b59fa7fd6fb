/*
 * Lets scripts find, change and play the tweens of a panel. A script first asks for a tween by
 * kind, id or place and gets the id under which the panel's widgets keep it; the other tween rows
 * then act on that tween. Rows that change a tween's end write the new value first and then
 * rebuild the tween, since the running one was made from the old value. The DOPlay rows need no
 * prepared tween: they work directly on a RectTransform.
 */
#include "client/api/panels/PanelFunctions.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/ui/framework/widgets/RivexCamera.h"
#include "engine/motion/TweenAnimation.h"
#include "engine/motion/TweenPath.h"
#include "engine/ui/CanvasParts.h"

namespace Ombrin {

using engine::Event;
using engine::RectTransform;
using engine::Ref;
using engine::Tween;
using engine::TweenAnimation;
using engine::TweenKind;
using engine::TweenPath;
using engine::TweenPlayer;
using engine::Vector3;
using Voltis::PanelWidgets;

namespace {

// Gives the first tween on the object at that place that is meant its id.
template <class T, class IsMeant>
LuaId Register(PanelWidgets& panel, std::string_view place, IsMeant isMeant) {
    // The search takes the components in the order in which GetChildComponents lists them and
    // stops at the first match, so of two fitting tweens the later one cannot be reached this way.
    for (const Ref<T>& each : ObjectCommonUtils::GetChildComponents<T>(panel.GetObject(), place)) {
        if (isMeant(*each))
            return {panel.widgets.Add(each)};
    }
    // No match gives an empty LuaId, and nothing is added to the widgets.
    return {};
}

constexpr auto FindByKind = [](PanelWidgets& panel, TweenKind kind, std::string_view place) {
    return Register<TweenAnimation>(panel, place, [kind](const TweenAnimation& each) { return each.kind == kind; });
};
constexpr auto FindById = [](PanelWidgets& panel, std::string_view id, std::string_view place) {
    return Register<TweenAnimation>(panel, place, [id](const TweenAnimation& each) { return each.id == id; });
};
// A path is chosen by its place alone, so the first one found there is taken.
constexpr auto FindPath = [](PanelWidgets& panel, std::string_view place) {
    return Register<TweenPath>(panel, place, [](const TweenPath&) { return true; });
};

// Calls the function with the id of the panel or part, each time.
template <class T, Event<> TweenPlayer::*event>
constexpr auto Hear = [](PanelWidgets& panel, T& tween, const LuaFunction& heard) {
    (tween.*event).Add(engine::Event<>::Handler([heard, id = panel.PanelId()] { heard.Notify(id); }));
};

// Renew is left out for a tween that is not valid, so callers need not check before they rebuild.
void RenewIfValid(TweenPlayer& tween) {
    if (tween.IsValid())
        tween.Renew();
}
// What was set holds from the next time that it is played.
void Replace(TweenPlayer& tween) {
    // Rewind has to come before Kill, while there is still a tween to take back to its start.
    // Renew comes last and builds from the fields as they are now, so callers set these before
    // they call Replace.
    tween.Rewind();
    tween.Kill();
    RenewIfValid(tween);
}

constexpr auto CommitAndRestart = [](TweenAnimation& tween) {
    Replace(tween);
    // Validity is asked again here because Replace returns quietly when it could not renew the
    // tween.
    if (tween.IsValid())
        tween.Play();
};

// For tweens of kind Move, which head for another object. Other kinds are left untouched, delay
// included.
constexpr auto SetEndTarget = [](PanelWidgets& panel, TweenAnimation& tween, int target, float delay) {
    if (tween.kind != TweenKind::Move)
        return;
    // The target comes as a widget id of the same panel and is looked up at this moment.
    tween.endTarget = panel.widgets.Get<RectTransform>(target);
    tween.delay = delay;
    Replace(tween);
};

// The counterpart of SetEndTarget for kind LocalMove, whose end is a vector and not an object.
constexpr auto SetEndPosition = [](TweenAnimation& tween, float x, float y, float z) {
    if (tween.kind != TweenKind::LocalMove)
        return;
    tween.endVector = {x, y, z};
    Replace(tween);
};

// Rewinds and renews a Move tween without Kill, and leaves its end as it is.
constexpr auto MoveAnew = [](TweenAnimation& tween) {
    if (tween.kind != TweenKind::Move)
        return;
    tween.Rewind();
    RenewIfValid(tween);
};

// Unlike SetEndPosition this does not look at the kind, so the vector is written to whatever tween
// is given. Without isRewind the tween is killed at the point it has reached.
constexpr auto SetEnd = [](TweenAnimation& tween, bool isRewind, float x, float y, float z) {
    tween.endVector = {x, y, z};
    if (isRewind)
        tween.Rewind();
    tween.Kill();
    RenewIfValid(tween);
};

constexpr auto SetEndText = [](TweenAnimation& tween, std::string text) {
    if (tween.kind != TweenKind::Text)
        return;
    tween.endText = std::move(text);
    Replace(tween);
};

// Every call appends one more waypoint, so the order of the calls is the order of the path. The
// point is converted from screen to world at once; without a UI camera it is dropped.
constexpr auto AddScreenPoint = [](TweenPath& path, float x, float y, float z) {
    if (RivexCamera::uiCamera)
        path.waypoints.push_back(RivexCamera::uiCamera->ScreenToWorld({x, y, z}));
};

// From the other end of its range, so 1 fades in and 0 fades out.
constexpr auto FadeGroup = [](RectTransform& rect, float end, float seconds, float delay) {
    const auto group = rect.GetObject().GetComponent<engine::CanvasGroup>();
    if (!group)
        return;
    // Earlier tweens of the group are finished first, so that two of them do not write the alpha
    // in turn.
    Tween::CompleteAllOf(*group, false);
    // Set right away, so that the group already has its starting alpha while the delay runs. An
    // end of 0.25 starts from 0.75.
    group->SetAlpha(1 - end);
    Tween::Value(*group, 1 - end, end, seconds,
                 engine::Bind(group.Get(), [group](float alpha) { group->SetAlpha(alpha); }), {.delay = delay});
};

constexpr auto MoveEvenly = [](RectTransform& rect, float seconds, float x, float y, float z) {
    // Running tweens of this rect are finished before the new move begins. Fades are started on
    // the CanvasGroup instead, so they are addressed separately.
    Tween::CompleteAllOf(rect, false);
    Tween::LocalMove(rect, {x, y, z}, seconds, {.ease = engine::Ease::Linear});
};

// The form of DOComplete that takes the panel and a widget id. An id that leads to no
// TweenAnimation does nothing.
void CompleteOfPanel(Voltis::LuaBehaviour& panel, int id) {
    if (const auto tween = panel.widgets.Get<TweenAnimation>(id))
        tween->Complete();
}

}

PanelRows TweenFunctions() {
    // DOComplete stands twice, with different parameters. The Hear rows add a handler at each call
    // and do not replace the one before, so a script that registers twice is told twice.
    return {
        {"GetSarvelAnimation", FindByKind},
        {"GetSarvelAnimationByID", FindById},
        {"GetSarvelPath", FindPath},

        {"SarvelAnimationPlay", OfPanel([](TweenAnimation& tween) { tween.Play(); })},
        {"SarvelAnimationRestart", [](TweenAnimation& tween) { tween.Restart(); }},
        {"SarvelAnimationRestartByID",
         OfPanel([](TweenAnimation& tween, std::string_view id) { tween.RestartAll(id); })},
        {"SarvelAnimationPlayForward", [](TweenAnimation& tween) { tween.PlayForward(); }},
        {"SarvelAnimationPlayBackwards", [](TweenAnimation& tween) { tween.PlayBackwards(); }},
        {"SarvelAnimationRewind", [](TweenAnimation& tween) { tween.Rewind(); }},
        {"SarvelAnimationKill",
         [](TweenAnimation& tween) {
             // Rewinding first leaves the object at the start of the tween and not halfway.
             tween.Rewind();
             tween.Kill();
         }},
        {"SarvelAnimationCommitChangeAndRestart", CommitAndRestart},
        {"DOComplete", &CompleteOfPanel},
        {"DOComplete", [](TweenAnimation& tween) { tween.Complete(); }},
        {"SetOnStart", Hear<TweenAnimation, &TweenPlayer::started>},
        {"SetOnComplete", Hear<TweenAnimation, &TweenPlayer::completed>},
        {"SetOnRewind", Hear<TweenAnimation, &TweenPlayer::rewound>},
        {"SetTweenMoveEndTargetAndDelay", OfPanel(SetEndTarget)},
        {"SetTweenMoveEndPosition", SetEndPosition},
        {"SetTweenMoveEndPositionNoKill", MoveAnew},
        {"SetTweenMoveEndPositionDORewind", SetEnd},
        {"SetTweenTextEndTarget", SetEndText},

        {"SarvelPathPlay", [](TweenPath& path, float delay) { path.RestartFromHere(delay); }},
        {"SetTweenPathDesPosition", AddScreenPoint},
        {"SetTweenPathOnStart", Hear<TweenPath, &TweenPlayer::started>},
        {"SetTweenPathOnComplete", Hear<TweenPath, &TweenPlayer::completed>},

        {"DOPlayAlphaGroup", FadeGroup},
        {"DOPlayLocalMove", MoveEvenly},
        {"DOPlayEnd", [](RectTransform& rect) { Tween::CompleteAllOf(rect, false); }},
    };
}

}

/*
 * Lets scripts run the moving parts of a panel: particle effects, videos and animation clips.
 * PanelRow or OfPanel looks the widget up by its ids first, so the rules receive one that exists
 * and mostly pass the call on. The clip rules go one step further and look for a player component
 * on the object they are given.
 */
#include "client/api/panels/PanelFunctions.h"
#include "client/ui/framework/widgets/effects/UIFxController.h"
#include "client/ui/framework/widgets/media/UIVideoWidget.h"
#include "client/ui/game/heads/ShowTextAnimController.h"
#include "engine/animation/ClipPlayer.h"

namespace Ombrin {

using engine::Object;

namespace {

// An object without a ClipPlayer is left as it is; none is added, unlike in PlayAnimationClip.
constexpr auto PlayAnimation = [](Object& object, std::string_view name) {
    if (const auto player = object.GetComponent<engine::ClipPlayer>()) {
        player->Stop();
        player->Play(name);
    }
};

// One of the clips for flying texts.
constexpr auto PlayAnimationClip = [](Object& object, const std::string& name) {
    // Added on first use and found again on later calls. The clip has to be set before Play, which
    // is given no name.
    const auto player = object.GetOrAddComponent<ShowTextAnimController>();
    player->SetAnimClip(name);
    player->Play();
};

constexpr auto PlayEffect = [](UIFxController& effect, const std::string& name) {
    // Its own one is loaded afresh.
    if (name.empty())
        effect.Play(true);
    else
        effect.Play(name);
};

}

// ByPanel builds each widget rule anew with F(), so these lambdas must not capture anything. A
// bare widget rule yields a row for the panel and one for a part, while OfPanel yields the first
// alone.
PanelRows MotionFunctions() {
    return {
        {"PlayUIParticle", PlayEffect},
        {"RemoveUIParticle", [](UIFxController& effect) { effect.Stop(); }},
        {"ClearUIParticle", [](UIFxController& effect) { effect.Clear(); }},
        {"PreloadUIParticle", [](UIFxController& effect) { effect.PreloadFx(); }},
        {"ChangeUIParticleDepth", [](UIFxController& effect, int depth) { effect.ChangeDepth(depth); }},

        {"PauseVideo", [](UIVideoWidget& film, bool pause) { film.Pause(pause); }},
        {"StopVideo", OfPanel([](UIVideoWidget& film) { film.Stop(); })},
        {"SetVideoResolution",
         [](UIVideoWidget& film, int width, int height) { film.SetVideoResolution(width, height); }},
        {"EnableDrag", [](UIVideoWidget& film, bool value) { film.EnableDrag(value); }},
        {"SetAspectRatio", [](UIVideoWidget& film, int value) { film.SetAspectRatio(value); }},
        {"SetLoop", [](UIVideoWidget& film, bool loop) { film.SetLoop(loop); }},
        {"SetCountDownTime", [](UIVideoWidget& film, float seconds) { film.SetCountDownTime(seconds); }},

        {"PlayAnimation", OfPanel(PlayAnimation)},
        {"PlayAnimationClip", OfPanel(PlayAnimationClip)},
        // Old scripts still call it, and expect nothing of it.
        {"PlayResAnim", [](int, int, std::string_view, const LuaFunction&) {}},
    };
}

}

#include "client/api/panels/PanelFunctions.h"
#include "engine/animation/ClipPlayer.h"

using engine::Object;

namespace Ombrin {

namespace {

constexpr auto PlayAnimation = [](Object& object, std::string_view name) {
    if (const auto player = object.GetComponent<engine::ClipPlayer>()) {
        player->Stop();
        player->Play(name);
    }
};

}

PanelRows MotionFunctions() {
    return {
        {"PlayAnimation", OfPanel(PlayAnimation)},
        // Old scripts still call it, and expect nothing of it.
        {"PlayResAnim", [](int, int, std::string_view, const LuaFunction&) {}},
    };
}

}

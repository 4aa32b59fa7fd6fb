/*
 * Lets scripts open custom windows, play prompt effects and read the attack count through
 * Voltis.CallCorvaneFromLua, handing the work to the window class, the prompt manager or a client
 * event.
 */
#include "client/api/ApiTables.h"
#include "client/core/base/ClientEventManager.h"
#include "client/ui/game/CustomWindow.h"
#include "client/ui/game/prompts/ScreenPromptManager.h"

namespace Ombrin {

namespace {

// On the screen, or in the world before the player.
void PlayEffect(int type, const std::string& effect, bool effect_queue, bool enable_setting) {
    using namespace Common::ClientEvent;
    constexpr int OnScreen = 0, InWorld = 1;
    // A type other than 0 or 1 plays nothing. enable_setting goes out only with the screen event;
    // for type 1 it is dropped and PlaySceneFx gets a fixed 0 instead.
    if (type == InWorld)
        ScreenPromptManager::GetInstance().PlaySceneFx(effect, 0, effect_queue);
    else if (type == OnScreen)
        ClientEventManager::Raise(CE_ScreenUIEffect, {effect, effect_queue, enable_setting});
}

}

void AddPromptsToScripts(LuaModule& globals) {
    globals.Module("Voltis")
        .Module("CallCorvaneFromLua")
        .Add({
            {"ShowCW", &CustomWindow::Show},
            {"SetCWUpdateEnable", [](bool enable) { CustomWindow::sEnableUpdate = enable; }},
            {"PlayEffect", &PlayEffect},
            {"GetAttackCount", [] { return ScreenPromptManager::GetInstance().GetAttackCount(); }},
        });
}

}

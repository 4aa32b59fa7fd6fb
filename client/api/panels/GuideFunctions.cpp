/*
 * Opens the guide manager to scripts: showing and cancelling a target, checking paths and asking
 * where the target is and how large. State is kept in the one manager instance, not here.
 */
#include "client/api/panels/PanelFunctions.h"
#include "client/ui/game/guide/GuideManager.h"

namespace Ombrin {

namespace {

GuideManager& TheGuide() {
    return GuideManager::GetInstance();
}

// Returned by the show and close rows whatever the manager did, so it doesn't tell a script that
// the target was found.
constexpr int Done = 1;

}

PanelRows GuideFunctions() {
    using Name = const std::string&;
    return {
        {"ShowGuide",
         [](Name target, int layer, bool checkIsClone, bool force, int touchType) {
             TheGuide().ShowTarget(target, layer, checkIsClone, force, touchType);
             return Done;
         },
         {true, false, 1}},
        {"CloseGuide",
         [] {
             TheGuide().CancelTargetObj();
             return Done;
         }},
        {"CheckGuidePath", [](Name name, int layer) -> LuaSwitch { return GuideManager::CheckGuidePath(name, layer); }},
        {"CountGuideTargetIsInView", &GuideManager::CountGuideTargetIsInView},
        {"GetGuideTargetPosition", [] { return TheGuide().GetGuideTargetPosition(); }},
        {"GetGuideTargetSize", [] { return TheGuide().GetGuideTargetSize(); }},
        {"PlayBgCyc", [] { TheGuide().PlayBgCyc(); }},
    };
}

}

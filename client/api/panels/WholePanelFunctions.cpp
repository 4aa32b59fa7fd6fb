/*
 * Gives scripts the rows that act on panels by name: showing and closing them, asking for their
 * state and changing their backgrounds. Nearly all of them pass their arguments on to the
 * PanelCoreManager and hold no state of their own. Only ShowPanel completes a shortened name.
 */
#include "client/api/panels/PanelFunctions.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "client/ui/loading/UILoadingPanel.h"

namespace Ombrin {

namespace {

// Fetched anew by each row when it is called, so filling the table does not touch the manager.
PanelCoreManager& Panels() {
    return PanelCoreManager::GetInstance();
}

// Scripts may leave out the end of a panel's name.
void ShowPanel(std::string panelName, LuaSwitch show) {
    // Checked before the ending is added, since an empty name would otherwise become "Panel".
    if (panelName.empty())
        return;
    // The search covers the whole name and minds case: "Bag" becomes "BagPanel", "PanelBag" stays
    // as it is and "Bagpanel" becomes "BagpanelPanel".
    if (panelName.find("Panel") == std::string::npos)
        panelName += "Panel";
    Panels().ShowUIPanel(panelName, show);
}

}

PanelRows WholePanelFunctions() {
    using Name = const std::string&;
    // Rows other than ShowPanel use the name exactly as given, so scripts have to write it out in
    // full there. GetUIObjForPath answers whether the object exists and does not hand it over.
    return {
        {"ShowPanel", &ShowPanel},
        {"IsPanelVisible", [](Name panel, LuaSwitch realShow) { return Panels().IsPanelActive(panel, realShow); }, {0}},
        {"IsShowMainRoot", [] { return Panels().isShowMainRoot(); }},
        {"IsShowPopRoot", [] { return Panels().isShowPopRoot(); }},
        {"IsInitOver", [](Name panel) { return Panels().IsInited(panel); }},
        {"IsActiveAndEnabled", [](Name panel) { return Panels().IsActiveAndEnabled(panel); }},
        {"IsChildActiveAndEnabled",
         [](Name panel, std::string_view target) { return Panels().IsChildActiveAndEnabled(panel, target); }},
        {"GetUIObjForPath", [](std::string_view path) { return LuaSwitch(Panels().GetUIObjByPath(path) != nullptr); }},
        {"IsPanelLayerVisible", [](int layer) { return Panels().IsPanelLayerVisible(layer); }},
        {"CloseAllUI",
         [] {
             Panels().ChangeSceneCloseAllUI(false);
             // A fixed answer, which says nothing about whether a panel was closed.
             return 1;
         }},
        {"CloseAllUIByGuide",
         [](Name panel) {
             Panels().CloseAllUIByGuide(panel);
             return 1;
         }},
        {"ShowShareCanvas", [](bool show) { Panels().ShowShareCanvas(show); }},
        {"ReplacePanelBg", [](Name panel, Name scene) { Panels().ReplacePanelBg(panel, scene); }},
        {"RemovePanelBg", [](Name panel) { Panels().RemovePanelBg(panel); }},
        {"RemoveAllPanelBg", [] { Panels().RemoveAllPanelBg(); }},
        {"GetLoadingState", &UILoadingPanel::IsLoading},
        // Old scripts still call it, and expect nothing of it.
        {"LoadPrefabid", [](int, std::string_view, const LuaFunction&) {}},
    };
}

}

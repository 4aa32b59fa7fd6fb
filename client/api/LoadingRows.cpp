/*
 * Lets scripts open the confirm panels, play a film by its address and control the loading screen.
 * AskOne and AskTwo turn the scripts' positional arguments into the named fields of ShowUIInfo.
 * The rest deals with UILoadingPanel, whose instance can be null.
 */
#include "client/api/ApiTables.h"
#include "client/api/panels/PanelRow.h"
#include "client/resources/startup/ServerManager.h"
#include "client/resources/update/UpdateSteps.h"
#include "client/ui/framework/widgets/media/UIVideoWidget.h"
#include "client/ui/loading/UILoadingPanel.h"

namespace Ombrin {

namespace {

using Text = const std::string&;
using Answer = engine::Delegate<void()>;

// Only one button gets a text, yet onCancel still goes along as onSecond. The answers are taken by
// value so that they can be moved into the panel's data.
void AskOne(Text title, Text content, Text ok, Answer onOk, Answer onCancel) {
    ShowUIInfo(
        EUpdate_CommonSingle,
        {.text = content, .title = title, .first = ok, .onFirst = std::move(onOk), .onSecond = std::move(onCancel)});
}

void AskTwo(Text title, Text content, Text ok, Text cancel, Answer onOk, Answer onCancel) {
    ShowUIInfo(EUpdate_CommonMulti, {.text = content,
                                     .title = title,
                                     .first = ok,
                                     .second = cancel,
                                     .onFirst = std::move(onOk),
                                     .onSecond = std::move(onCancel)});
}

// A player's first game begins with a film: the loading screen gives way to it.
constexpr auto PlayFilm = [](UIVideoWidget& film, Text url, bool isAbsPath, Answer ended) {
    // The panel is closed before the film starts, and only in a first game with a panel present.
    // Otherwise the film plays and the loading screen is left alone.
    if (UILoadingPanel* const panel = UILoadingPanel::Instance(); panel && ServerManager::instance().firstGame)
        panel->CloseDirect(false);
    film.PlayWithUrl(url, isAbsPath, std::move(ended));
};

void ShowDebugInfos() {
    const UILoadingPanel* const panel = UILoadingPanel::Instance();
    // Either the loading panel or its debug panel may be missing; then the call does nothing.
    if (panel && panel->debugPanel())
        panel->debugPanel()->ShowDebugInfos();
}

}

void AddLoadingToScripts(LuaModule& globals) {
    LuaModule voltis = globals.Module("Voltis");
    voltis.Module("PanelManager").Add(PanelRows{{"PlayWithUrl", PlayFilm}});
    voltis.Module("CallCorvaneFromLua")
        .Add({
            {"CloseUILoadingPanel", [] { UILoadingPanel::Tell<&UILoadingPanel::Close>(true); }},
            {"ShowUpdateSingleConfirmPanel", &AskOne},
            {"ShowUpdateMultiConfirmPanel", &AskTwo},
            {"ShowDebugInfos", &ShowDebugInfos},
        });
}

}

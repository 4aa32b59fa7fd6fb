#include "client/api/ApiTables.h"
#include "client/ui/loading/UILoadingPanel.h"

namespace Ombrin {

namespace {

using Text = const std::string&;
using Answer = engine::Delegate<void()>;

void AskOne(Text title, Text content, Text ok, Answer onOk, Answer onCancel) {
    LoadingServices::Get().ShowUpdateConfirm({title, content, ok, {}, std::move(onOk), std::move(onCancel)});
}

void AskTwo(Text title, Text content, Text ok, Text cancel, Answer onOk, Answer onCancel) {
    LoadingServices::Get().ShowUpdateConfirm({title, content, ok, cancel, std::move(onOk), std::move(onCancel)});
}

void ShowDebugInfos() {
    const UILoadingPanel* const panel = UILoadingPanel::Instance();
    if (panel && panel->debugPanel())
        panel->debugPanel()->ShowDebugInfos();
}

}

void AddLoadingToScripts(LuaModule& globals) {
    globals.Module("Voltis")
        .Module("CallCorvaneFromLua")
        .Add({
            {"CloseUILoadingPanel", [] { LoadingServices::Get().CloseLoadingPanel(true); }},
            {"ShowUpdateSingleConfirmPanel", &AskOne},
            {"ShowUpdateMultiConfirmPanel", &AskTwo},
            {"ShowDebugInfos", &ShowDebugInfos},
        });
}

}

#include "client/api/ApiTables.h"
#include "client/api/Facades.h"
#include "client/api/panels/PanelFunctions.h"

namespace Ombrin {

void AddPanelsToScripts(LuaModule& globals) {
    LuaModule voltis = globals.Module("Voltis");
    voltis.Module("LuaHelper").Add({{"GetPanelManager", &Voltis::PanelManager::GetInstance}});
    LuaModule panels = voltis.Class<Voltis::PanelManager>("PanelManager", ServiceRows<Voltis::PanelManager>());
    for (const auto functions : AllPanelFunctions)
        panels.Add(functions());
}

}

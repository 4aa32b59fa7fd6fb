#include "PanelScripts.h"

#include "client/ui/framework/widgets/WidgetTypes.h"
#include "engine/motion/MotionTypes.h"

using namespace Ombrin;

PanelScripts::PanelScripts(const std::string& widgets) {
    engine::AddMotionTypes();
    AddWidgetTypes();
    LuaModule manager = lua.Globals().Module("PM");
    for (const auto functions : AllPanelFunctions)
        manager.Add(functions());
    Run(R"(
        local function text(value)
            if type(value) ~= 'string' and type(value) ~= 'nil' and type(value) ~= 'number'
                    and type(value) ~= 'boolean' and value.Length then
                local entries = {}
                for i = 0, value.Length - 1 do
                    entries[i + 1] = ('%g'):format(math.floor(value[i] * 100 + 0.5) / 100)
                end
                return '{' .. table.concat(entries, ' ') .. '}'
            end
            return tostring(value)
        end
        function show(...)
            local t = {...}
            for i = 1, select('#', ...) do
                t[i] = text(t[i])
            end
            return table.concat(t, ' ')
        end
        function find(code, place) return PM.GetPanelComponent(P, code, place) end
        BagPanel = {OnStart = function(id) P = id end}
    )");
    lua.Start();
    world.Add("BagPanel", widgets);
    world.Start(R"(panel_list { panel_info { name: "BagPanel" layer: 1 } panel_info { name: "ShopPanel" layer: 1 }
        panel_info { name: "MoneyBarItem" } panel_info { name: "ChargeSliderItem" } })");
    world.Show("BagPanel");
    Run("row = PM.GetPanelCloneGameObject(P, find(13, 'Row'), find(13, 'List'))");
}

std::string PanelScripts::Show(const std::string& expression) {
    try {
        return lua.Run<std::string>({"return show(" + expression + ")"}, "=test");
    } catch (const LuaError& error) {
        const std::string text = error.what();
        return text.substr(0, text.find('\n'));
    }
}

void PanelScripts::Expect(std::initializer_list<std::pair<std::string, std::string>> cases) {
    for (const auto& [expression, wanted] : cases)
        EXPECT_EQ(Show(expression), wanted) << expression;
}

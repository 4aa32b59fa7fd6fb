/*
 * Keeps the panels that scripts drive in one list, where the id of a panel is its index.
 * AddLuaBehaviour fills a place and DestroyLuaBehaviour empties it without closing the gap, so
 * that the ids of the others stay good. The configuration decides which place a new panel gets:
 * the one that its name had before, or the first free one.
 */
#include "client/ui/framework/binding/LuaPanels.h"

#include "client/config/UIPanelConfigManager.h"
#include "engine/base/Log.h"

namespace Ombrin {

using engine::Ref;
using Voltis::LuaBehaviour;

struct LuaPanels::List {
    // By id; free places have none.
    std::vector<Ref<LuaBehaviour>> panels;
    // By the panel's name, where that decides.
    std::map<std::string, int> ids;

    int Append(LuaBehaviour& panel) {
        panels.emplace_back(panel);
        return static_cast<int>(panels.size()) - 1;
    }
    // A panel that comes back gets its old id once that place is empty. If another of the same
    // name still holds place 3 in a list of 8, the new one is appended as 8 and the name leads to
    // 8 from then on, while the older panel keeps 3.
    int PlaceByName(LuaBehaviour& panel) {
        const std::string& name = panel.GetObject().Name();
        const auto found = ids.find(name);
        if (found == ids.end())
            return ids[name] = Append(panel);
        Ref<LuaBehaviour>& place = panels[static_cast<std::size_t>(found->second)];
        if (!place) {
            place = panel;
            return found->second;
        }
        engine::LogWarning("AddLuaBehaviour:{0} error pid:{1}  m_UIWindows.Count:{2}", name, found->second,
                           panels.size());
        return found->second = Append(panel);
    }
    int PlaceAnywhere(LuaBehaviour& panel) {
        const auto free = std::ranges::find(panels, nullptr);
        if (free == panels.end())
            return Append(panel);
        *free = panel;
        return static_cast<int>(free - panels.begin());
    }
};

LuaPanels::List& LuaPanels::Now() {
    return engine::Service<List>::Get();
}

int LuaPanels::AddLuaBehaviour(LuaBehaviour& panel) {
    List& list = Now();
    // Looked up first in both modes, so that adding a panel again takes no second place.
    const auto known = std::ranges::find(list.panels, Ref(panel));
    if (known != list.panels.end())
        return static_cast<int>(known - list.panels.begin());
    return UIPanelConfigManager::GetInstance().pid_only() ? list.PlaceByName(panel) : list.PlaceAnywhere(panel);
}

void LuaPanels::DestroyLuaBehaviour(const LuaBehaviour& panel) {
    for (Ref<LuaBehaviour>& each : Now().panels) {
        if (each.Get() == &panel)
            each = nullptr;
    }
}

Ref<LuaBehaviour> LuaPanels::GetLuaBehaviourByID(int id) {
    const std::vector<Ref<LuaBehaviour>>& panels = Now().panels;
    return id >= 0 && static_cast<std::size_t>(id) < panels.size() ? panels[static_cast<std::size_t>(id)]
                                                                   : Ref<LuaBehaviour>();
}

// Where several panels share a name, the one with the lowest id is found.
Ref<LuaBehaviour> LuaPanels::GetLuaBehaviourByName(std::string_view panelName) {
    for (const Ref<LuaBehaviour>& each : Now().panels) {
        if (each && !panelName.empty() && each->GetObject().Name() == panelName)
            return each;
    }
    return {};
}

}

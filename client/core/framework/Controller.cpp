/*
 * Routes each message by its name: a registered command takes it alone, otherwise the listening
 * views get it in the order of their first registration.
 */
#include "client/core/framework/Controller.h"

#include "client/core/framework/Facade.h"

namespace Voltis::Core {

Controller& Controller::Instance() {
    return engine::Service<Controller>::Get();
}

void Controller::ExecuteCommand(const Message& message) {
    if (const auto found = m_commandMap.find(message.Name); found != m_commandMap.end()) {
        found->second()->Execute(message);
        return;
    }
    // Collected before the calls, since OnMessage may register views and so change m_viewCmdMap
    // during the walk.
    std::vector<engine::Ref<View>> listening;
    for (const Listener& listener : m_viewCmdMap) {
        if (listener.names.contains(message.Name))
            listening.push_back(listener.view);
    }
    for (const engine::Ref<View>& view : listening) {
        // A view may have gone since the list was made, through an earlier view's handler.
        if (view)
            view->OnMessage(message);
    }
}

void Controller::RegisterViewCommand(View& view, const Names& names) {
    // Entries of vanished views are dropped only here; RemoveViewCommand keeps an entry even when
    // its last name goes.
    std::erase_if(m_viewCmdMap, [](const Listener& listener) { return !listener.view; });
    auto found =
        std::ranges::find_if(m_viewCmdMap, [&](const Listener& listener) { return listener.view.Get() == &view; });
    if (found == m_viewCmdMap.end())
        found = m_viewCmdMap.insert(found, {view, {}});
    found->names.insert(names.begin(), names.end());
}

void Controller::RemoveViewCommand(View& view, const Names& names) {
    for (Listener& listener : m_viewCmdMap) {
        if (listener.view.Get() != &view)
            continue;
        for (const std::string& name : names)
            listener.names.erase(name);
    }
}

}

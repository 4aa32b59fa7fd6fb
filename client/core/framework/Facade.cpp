/*
 * Passes messages and view registrations on to the one Controller, and keeps the managers in a
 * single table by name that every Facade shares.
 */
#include "client/core/framework/Facade.h"

namespace Voltis::Core {

namespace {

struct ManagerTable {
    std::map<std::string, engine::Ref<engine::Mortal>> managers;
};

auto& Managers() {
    return engine::Service<ManagerTable>::Get().managers;
}

}

void Facade::RemoveMultiCommand(const Names& names) {
    for (const std::string& name : names)
        RemoveCommand(name);
}

void Facade::SendMessageCommand(const std::string& name, engine::Value body) {
    // Type is left empty, and the call runs the receivers before it returns.
    Controller::Instance().ExecuteCommand({name, std::move(body)});
}

engine::Ref<engine::Mortal> Facade::Find(const std::string& name) {
    const auto found = Managers().find(name);
    return found == Managers().end() ? engine::Ref<engine::Mortal>() : found->second;
}

void Facade::AddManager(const std::string& name, engine::Ref<engine::Mortal> manager) {
    // A name whose reference has become empty counts as free and is overwritten.
    if (!Find(name))
        Managers()[name] = std::move(manager);
}

void Facade::RemoveManager(const std::string& name) {
    // The cast is empty for a manager that is no component; such a one merely leaves the table.
    if (const auto component = GetManager<engine::Component>(name))
        component->Destroy();
    Managers().erase(name);
}

void Base::RegisterMessage(View& view, const Facade::Names& names) {
    Controller::Instance().RegisterViewCommand(view, names);
}

void Base::RemoveMessage(View& view, const Facade::Names& names) {
    Controller::Instance().RemoveViewCommand(view, names);
}

}

#pragma once

#include "client/core/framework/Message.h"

namespace Voltis::Core {

class View;

// Does one thing for one message. A new one is made for every message.
class ControllerCommand {
public:
    virtual ~ControllerCommand() = default;
    virtual void Execute(const Message&) {}
};

// Turns messages into commands; those without a command reach the views that listen to their name. Main thread only.
class Controller {
public:
    using MakeCommand = std::function<std::unique_ptr<ControllerCommand>()>;
    using Names = std::vector<std::string>;

    static Controller& Instance();

    void ExecuteCommand(const Message& message);
    // Replaces an earlier one.
    void RegisterCommand(const std::string& name, MakeCommand make) { m_commandMap[name] = std::move(make); }
    void RemoveCommand(const std::string& name) { m_commandMap.erase(name); }
    bool HasCommand(const std::string& name) const { return m_commandMap.contains(name); }
    void RegisterViewCommand(View& view, const Names& names);
    void RemoveViewCommand(View& view, const Names& names);

private:
    struct Listener {
        engine::Ref<View> view;
        std::set<std::string> names;
    };

    std::map<std::string, MakeCommand> m_commandMap;
    std::vector<Listener> m_viewCmdMap;
};

}

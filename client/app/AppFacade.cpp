/*
 * Starts the application through a one-time command: the constructor registers StartUpCommand, and
 * StartUp sends its message and then removes it. The command attaches the managers.
 */
#include "client/app/AppFacade.h"

#include "client/app/AppView.h"
#include "client/app/GameRoot.h"
#include "client/core/framework/ManagerName.h"
#include "client/lua/framework/TimerManager.h"
#include "client/lua/host/LuaManager.h"

namespace Ombrin {

AppFacade::AppFacade() {
    RegisterCommand<StartUpCommand>(NotiConst::START_UP);
}

void AppFacade::StartUp() {
    SendMessageCommand(NotiConst::START_UP);
    // Removed after sending, so a second StartUp finds no command and adds no manager twice.
    RemoveMultiCommand({NotiConst::START_UP});
}

void StartUpCommand::Execute(const Voltis::Core::Message&) {
    // Without this object the start goes on, just without the view.
    if (const auto generator = engine::Object::Find("GlobalGenerator"))
        generator->AddComponent<AppView>();
    AppFacade& facade = AppFacade::Instance();
    facade.AddManager<Voltis::LuaManager>(Voltis::ManagerName::Lua);
    facade.AddManager<Voltis::TimerManager>(Voltis::ManagerName::Timer);
    facade.AddManager<GameRoot>("OmbrinGame");
}

void SocketCommand::Execute(const Voltis::Core::Message& message) {
    const auto body = message.Body.To<engine::ValueList>();
    // Lists of another length are dropped silently.
    if (body.size() == 2)
        Voltis::Util::Call("Network", "OnSocket", body[0], body[1]);
}

}

#pragma once

#include "client/core/framework/Facade.h"

namespace Ombrin {

// The framework with the commands of this application.
class AppFacade : public Voltis::Core::Facade {
public:
    AppFacade();

    static AppFacade& Instance() { return engine::Service<AppFacade>::Get(); }
    // Runs StartUpCommand, the first time that it is called. The scene has to hold the object "GameManager".
    void StartUp();
};

// Puts the scripts, the timers and the game root on "GameManager". Everything else starts from the game root.
class StartUpCommand : public Voltis::Core::ControllerCommand {
public:
    void Execute(const Voltis::Core::Message& message) override;
};

// Hands a received socket message, a list of its id and its bytes, to the scripts.
class SocketCommand : public Voltis::Core::ControllerCommand {
public:
    void Execute(const Voltis::Core::Message& message) override;
};

}

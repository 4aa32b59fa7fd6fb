#pragma once

#include "engine/object/Component.h"

namespace DevServer {

// Does what the scripts' login panels would do as long as there are none: logs in at the game server of this machine,
// makes a role when the account has none, and enters the game. Says so in the log.
class Visitor : public engine::Component {
public:
    int port = 30000;

    void Started() override { StartTask(Visit()); }
    static void Fields(engine::FieldList& fields);

private:
    engine::Task Visit();
    engine::Task LogIn();
};

}

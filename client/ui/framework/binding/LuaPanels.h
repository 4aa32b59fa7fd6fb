#pragma once

#include "client/ui/framework/binding/LuaBehaviour.h"

namespace Ombrin {

// The panels that scripts drive, by the ids that these have for them.
class LuaPanels {
public:
    // The same id for the same panel. A new one gets one that is free, or that of its name where the configuration
    // keeps ids by name.
    static int AddLuaBehaviour(Voltis::LuaBehaviour& panel);
    // Its id is free from now on.
    static void DestroyLuaBehaviour(const Voltis::LuaBehaviour& panel);

    static engine::Ref<Voltis::LuaBehaviour> GetLuaBehaviourByID(int id);
    static engine::Ref<Voltis::LuaBehaviour> GetLuaBehaviourByName(std::string_view panelName);

private:
    struct List;
    static List& Now();
};

}

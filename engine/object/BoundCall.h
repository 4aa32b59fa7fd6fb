#pragma once

#include "engine/life/Event.h"
#include "engine/object/Object.h"

namespace engine {

// An operation of components that content binds to a button or to the end of a motion, by name.
struct BoundCall {
    Ref<Object> target;
    std::string operation;
    // What the operation takes, if it takes anything.
    std::string value;

    void Run() const;
    // Raises the event, then runs what is bound to it in content. Any of them may end whatever holds both.
    static void Tell(const Event<>& event, std::vector<BoundCall> calls);
    static void Fields(FieldList& fields);
};

}

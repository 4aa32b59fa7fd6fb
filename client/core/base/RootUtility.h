#pragma once

#include "engine/object/Object.h"

namespace Ombrin {

// The persistent objects that others hang below, made on first use.
class RootUtility {
public:
    // "Manager_Root"
    static engine::Transform& managerRootTrans();
    // "Pool_Root"
    static engine::Transform& poolRootTrans();
};

// Where classes that are no components run their tasks: StartTask on it.
class CoroutineManager : public engine::Component {
public:
    static CoroutineManager& Instance();
};

}

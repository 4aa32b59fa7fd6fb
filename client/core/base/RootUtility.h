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
    // A component that is the only one of its kind, on an object of its own that is called like it.
    template <class T>
    static T& Only(engine::Ref<T>& component) {
        if (!component)
            component = CreatePersistent(engine::TypeOf<T>().shortName).template AddComponent<T>();
        return *component;
    }

private:
    static engine::Object& CreatePersistent(std::string name);
};

// Where classes that are no components run their tasks: StartTask on it.
class CoroutineManager : public engine::Component {
public:
    static CoroutineManager& Instance();
};

}

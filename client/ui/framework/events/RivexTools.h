#pragma once

#include "engine/ui/RectTransform.h"

namespace Ombrin {

// New objects of the interface.
class RivexTools {
public:
    // Empty, with a rectangle and the layer of its parent.
    static engine::Ref<engine::Object> AddChild(engine::Transform* parent, std::string name = "GameObject");
    // With a component, and called like that component's type unless it is given a name.
    template <class T>
    static engine::Ref<T> AddChild(engine::Transform* parent, std::string name = engine::TypeOf<T>().shortName) {
        return AddChild(parent, std::move(name))->template AddComponent<T>();
    }
};

}

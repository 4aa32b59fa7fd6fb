#pragma once

#include "client/lua/binding/LuaType.h"
#include "engine/object/Object.h"

namespace Ombrin {

// Where something stands. Scripts name it by the object or by one of its components, as they have it.
struct ScenePlace {
    engine::Transform* transform = nullptr;

    operator engine::Transform*() const { return transform; }
};

template <>
struct LuaType<ScenePlace> {
    static std::string Kind() { return "an object, a component or nil"; }
    static bool Fits(lua_State* lua, int index) {
        return LuaType<engine::Object*>::Fits(lua, index) || LuaType<engine::Component*>::Fits(lua, index);
    }
    static ScenePlace Get(lua_State* lua, int index) {
        if (const auto* const object = LuaObjectAt<engine::Object>(lua, index))
            return {&object->GetTransform()};
        const auto* const component = LuaObjectAt<engine::Component>(lua, index);
        return {component ? &component->GetTransform() : nullptr};
    }
};

}

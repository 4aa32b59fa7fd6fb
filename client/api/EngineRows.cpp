/*
 * Opens the engine to scripts: the application, objects, components and transforms under the
 * module engine, and callback types under engine and System. ComponentRows is used for both
 * Component and Transform, which then adds rows of its own. The callback rows all rest on
 * Callback, where the type of the parameter does the work and the body only hands the value back.
 */
#include "client/api/ApiTables.h"
#include "client/lua/framework/ThreadManager.h"
#include "engine/device/Application.h"
#include "engine/frame/Clock.h"
#include "engine/object/Object.h"
#include "engine/runtime/Runtime.h"

namespace Ombrin {

using engine::Clock;
using engine::Component;
using engine::Object;
using engine::Ref;
using engine::Transform;

namespace {

// By the name of its type, with or without the namespace.
Ref<Component> GetComponent(const Object& object, std::string_view type) {
    // The first match in the order of GetComponents wins, so an object with two components of one
    // type gives the earlier one. Only the two names that Type() reports are compared; base types
    // are not looked up.
    for (const Ref<Component>& each : object.GetComponents<Component>()) {
        if (each->Type().fullName == type || each->Type().shortName == type)
            return each;
    }
    // An empty reference tells the caller that no component has this type.
    return {};
}
// Searches by the full name, so it follows the same rules as the search by text.
Ref<Component> GetComponentOf(const Object& object, const engine::TypeInfo& type) {
    return GetComponent(object, type.fullName);
}

// Takes a function and gives the native callback that calls it.
template <class Signature>
engine::Delegate<Signature> Callback(const engine::Delegate<Signature>& function) {
    // The function has become a delegate of this signature by the time it gets here, as that is
    // the type of the parameter.
    return function;
}

}

// Builds a new list for each call, so the rows that Transform adds do not reach Component. Object
// and Transform are given a getter alone, IsEnabled a setter as well.
LuaRows ComponentRows() {
    return {
        {"Destroy", &Component::Destroy},
        {"Object", LuaProperty(&Component::GetObject)},
        {"Transform", LuaProperty(&Component::GetTransform)},
        {"IsEnabled", LuaProperty(&Component::IsEnabled, &Component::SetEnabled)},
    };
}

void AddEngineToScripts(LuaModule& globals) {
    LuaModule engine = globals.Module("engine");
    engine.Module("Application")
        .Add({
            {"Version", LuaProperty(&engine::Application::Version)},
            {"Identifier", LuaProperty(&engine::Application::Identifier)},
            {"TargetFrameRate", LuaProperty(&Clock::TargetFrameRate, &Clock::SetTargetFrameRate)},
            {"OpenAddress", &engine::Application::OpenAddress},
            {"Quit", &engine::Runtime::Quit},
            // Callbacks for little memory, for the advertising identifier and for the lines of the log.
            {"LowMemoryCallback", &Callback<void()>},
            {"AdvertisingIdentifierCallback", &Callback<void(std::string, bool, std::string)>},
            {"LogCallback", &Callback<void(std::string, std::string, int)>},
        });
    // GetComponent stands here twice, once for the name of a type and once for the type itself.
    engine.Class<Object>("Object", {
                                       {"Find", &Object::Find},
                                       {"Destroy", &Object::Destroy},
                                       {"GetComponent", &GetComponent},
                                       {"GetComponent", &GetComponentOf},
                                       {"Name", LuaProperty(&Object::Name, &Object::SetName)},
                                       {"IsActive", LuaProperty(&Object::IsActive, &Object::SetActive)},
                                       {"IsActiveInScene", LuaProperty(&Object::IsActiveInScene)},
                                       {"Transform", LuaProperty(&Object::GetTransform)},
                                   });
    engine.Class<Component>("Component", ComponentRows());
    // Starts from the rows of Component, so a row added there is there for transforms too.
    engine.Class<Transform>("Transform", ComponentRows())
        .Add({
            {"Position", LuaProperty(&Transform::Position, &Transform::SetPosition)},
            {"LocalPosition", LuaProperty(&Transform::LocalPosition, &Transform::SetLocalPosition)},
            {"LocalEulerAngles", LuaProperty(&Transform::LocalEulerAngles, &Transform::SetLocalEulerAngles)},
            {"LocalScale", LuaProperty(&Transform::LocalScale, &Transform::SetLocalScale)},
            {"Parent", LuaProperty(&Transform::Parent)},
            {"ChildCount", LuaProperty(&Transform::ChildCount)},
            {"Child", &Transform::Child},
            {"Find", &Transform::Find},
        });
    engine.Module("Events").Add({{"Action", &Callback<void()>}});
}

void AddCallbacksToScripts(LuaModule& globals) {
    // The names are fixed by what scripts write, and each stands for one signature: Comparison_int
    // takes two numbers and returns one, Predicate_int takes one and returns yes or no.
    globals.Module("System").Add({
        {"Action", &Callback<void()>},
        {"Predicate_int", &Callback<bool(int)>},
        {"Action_int", &Callback<void(int)>},
        {"Comparison_int", &Callback<int(int, int)>},
        {"Func_int_int", &Callback<int(int)>},
        {"Action_NotiData", &Callback<void(const Voltis::NotiData&)>},
    });
}

}

#pragma once

#include "client/core/framework/Controller.h"
#include "engine/base/Service.h"
#include "engine/object/Object.h"

namespace Voltis::Core {

// The front of the framework: messages, and the components on the object "GameManager" by their names.
class Facade {
public:
    using Names = Controller::Names;

    template <class Command>
    void RegisterCommand(const std::string& name) {
        Controller::Instance().RegisterCommand(name, [] { return std::make_unique<Command>(); });
    }
    template <class Command>
    void RegisterMultiCommand(const Names& names) {
        for (const std::string& name : names)
            RegisterCommand<Command>(name);
    }
    void RemoveCommand(const std::string& name) { Controller::Instance().RemoveCommand(name); }
    void RemoveMultiCommand(const Names& names);
    bool HasCommand(const std::string& name) const { return Controller::Instance().HasCommand(name); }
    // Returns after the command or the views have run.
    void SendMessageCommand(const std::string& name, engine::Value body = {});

    // Of the first scene. Not made here.
    engine::Ref<engine::Object> AppGameManager() const { return engine::Object::Find("GameManager"); }

    // Does nothing when the name is taken.
    void AddManager(const std::string& name, engine::Ref<engine::Mortal> manager);
    // Adds a T to "GameManager". When the name is taken: what has it, if that is a T.
    template <class T>
    engine::Ref<T> AddManager(const std::string& name) {
        if (const engine::Ref<engine::Mortal> present = Find(name))
            return present.As<T>();
        const engine::Ref<engine::Object> place = AppGameManager();
        if (!place)
            throw std::runtime_error("no object \"GameManager\" for the " + name);
        const engine::Ref<T> made = place->AddComponent<T>();
        AddManager(name, made.template As<engine::Mortal>());
        return made;
    }
    template <class T>
    engine::Ref<T> GetManager(const std::string& name) const {
        return Find(name).As<T>();
    }
    // A component is destroyed.
    void RemoveManager(const std::string& name);

private:
    static engine::Ref<engine::Mortal> Find(const std::string& name);
};

// A component that reaches the framework.
class Base : public engine::Component {
public:
    Facade& facade() const { return engine::Service<Facade>::Get(); }
    void RegisterMessage(View& view, const Facade::Names& names);
    void RemoveMessage(View& view, const Facade::Names& names);
};

// One of the components on "GameManager".
class Manager : public Base {};

// A component that hears messages.
class View : public Base {
public:
    virtual void OnMessage(const Message&) {}
};

}

#pragma once

#include "engine/object/Object.h"

namespace engine {

enum class Contact { Entered, Stayed, Left, Touched };

// What runs the objects: the hooks of each frame, the scene's roots, and the end of what was destroyed.
class ObjectWorld {
public:
    // Destroys at once every object that is not persistent, with what their hooks make on the way.
    static void ClearScene();
    static void TellFocus(bool hasFocus);
    static void TellPause(bool isPaused);
    static void TellQuit();
    // To the working components of the object.
    static void TellContact(Object& receiver, Contact contact, Collider& other);
    // Templates and what waits for the end of the frame included.
    static std::size_t ObjectCount() { return Object::s_count; }

private:
    friend class Component;
    friend class Object;
    friend class Transform;
    struct State;
    static State& Now();

    static void TellAll(const std::function<void(Component&)>& tell);
    static void AddSteps(Component& component);
    static void RemoveSteps(Component& component);
    static void QueueStart(Component& component);
    static void ForgetStart(Component& component);
    static void Start(Component& component);
    static void RunSteps(StepKind kind);
    static void RunStarts();
    static std::vector<Transform*>& Roots();

    // While the world ends nothing new begins to work: two that make each other anew would never let it.
    static inline bool s_isEnding = false;

    static void Doom(Ref<Mortal> thing);
    static void Bury(std::unique_ptr<Mortal> dead);
    static void EndFrame();
};

}

#pragma once

#include "engine/frame/Task.h"
#include "engine/object/TypeInfo.h"

namespace engine {

class Collider;
class Object;
class Transform;

// One ability of an object. A type overrides the hooks that it needs; they are public, since the type's description
// looks at which ones there are. An error in a hook is logged and stops neither the component nor the frame.
//
// A component that was added while its object is inactive is created when the object first becomes active. If that
// never comes it gets no hook at all.
class Component : public Mortal {
public:
    ~Component() override;

    // Inside the call that adds it; in a copy, when the whole tree stands.
    virtual void Created() {}
    // Each time when it begins and ceases to work: it and its object, with all parents, are on.
    virtual void Enabled() {}
    virtual void Disabled() {}
    // Once, before any step or contact reaches it.
    virtual void Started() {}
    virtual void EachFrame() {}
    virtual void LateInFrame() {}
    virtual void FixedStep() {}
    virtual void Destroyed() {}

    // Inside the call that moves the object or changes its layer, and not again until its place was read. For keeping
    // something else in step: only take note here.
    virtual void PlaceChanged() {}

    // Something wrote into its described fields past its setters, an animation for example.
    virtual void FieldsChanged() {}

    virtual void TriggerEntered(Collider& /*other*/) {}
    virtual void TriggerStayed(Collider& /*other*/) {}
    virtual void TriggerLeft(Collider& /*other*/) {}
    virtual void BodyTouched(Collider& /*other*/) {}

    virtual void FocusChanged(bool /*hasFocus*/) {}
    virtual void PauseChanged(bool /*isPaused*/) {}
    virtual void Quitting() {}

    static void Fields(FieldList&) {}
    // Among the components of a frame a lower order comes first.
    static constexpr int Order = 0;

    const TypeInfo& Type() const { return *m_type; }
    Object& GetObject() const { return *m_object; }
    Transform& GetTransform() const;
    std::string Describe() const override;

    // The component's own switch; it works when its object is active too.
    bool IsEnabled() const { return m_isEnabled; }
    void SetEnabled(bool isEnabled);
    bool IsWorking() const { return m_isWorking; }

    // At the end of the frame; look-ups pass it over from now on.
    void Destroy();
    // Its hooks run, and every `Ref` to it reads absent, before this returns.
    void DestroyNow();
    // One of the two was called, for it or for its object.
    bool IsPassedOver() const;

    // Tasks end when this component's object goes inactive, or with the component.
    TaskHandle StartTask(Task task);
    void StopTasks() { engine::StopTasks(*this); }

    // Of the same object.
    template <class T>
    Ref<T> GetComponent() const;
    template <class T>
    Ref<T> AddComponent() const;

    // Runs the operation that the type's fields list under this name. False when there is none.
    bool Call(std::string_view operation, const Json& value = {});

private:
    friend class Object;
    friend class ObjectContent;
    friend class ObjectCopier;
    friend class ObjectWorld;

    static constexpr int NoSlot = -1;

    bool RefusesToGoAlone() const;
    void Wake();
    void Sleep();
    // Ends with every `Ref` to this absent. The memory stays until the end of the frame.
    void Kill();
    void RunHook(void (Component::*hook)(), std::string_view name);

    const TypeInfo* m_type = nullptr;
    Object* m_object = nullptr;
    int m_slots[StepKindCount] = {NoSlot, NoSlot, NoSlot};
    int m_startSlot = NoSlot;
    bool m_isEnabled = true;
    bool m_isCreated = false;
    bool m_isWorking = false;
    bool m_isStarted = false;
    bool m_isDoomed = false;
    bool m_isDead = false;
};

}

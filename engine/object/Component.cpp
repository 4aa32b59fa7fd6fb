/*
 * Moves a component through its life and runs its hooks on the way. Wake and Sleep switch it on
 * and off, and register or remove its steps with the object world; Kill ends it for good, passing
 * through Sleep. Flags are set before the hooks run, so a hook that calls back into these methods
 * doesn't set off the same step twice.
 */
#include "engine/object/Component.h"

#include "engine/base/Log.h"
#include "engine/object/ObjectWorld.h"

namespace engine {

Component::~Component() = default;

Transform& Component::GetTransform() const {
    return m_object->GetTransform();
}

std::string Component::Describe() const {
    return m_type && m_object ? m_type->shortName + " of " + m_object->Describe() : Mortal::Describe();
}

void Component::RunHook(void (Component::*hook)(), std::string_view name) {
    try {
        (this->*hook)();
    } catch (...) {
        LogError("{0}, {1}: {2}", Describe(), name, CurrentErrorText());
    }
}

void Component::Wake() {
    if (!std::exchange(m_isCreated, true))
        RunHook(&Component::Created, "Created");
    // Checked after Created, which may itself have switched the component off or ended it. A
    // component that is switched off has still been created by now.
    if (m_isDead || m_isWorking || !m_isEnabled || !m_object->IsActiveInScene())
        return;
    m_isWorking = true;
    ObjectWorld::AddSteps(*this);
    GetTransform().ComponentsChanged();
    RunHook(&Component::Enabled, "Enabled");
    // Enabled may have put it to sleep again; then the start waits for a later Wake.
    if (m_isWorking && !m_isStarted)
        ObjectWorld::QueueStart(*this);
}

void Component::Sleep() {
    if (!std::exchange(m_isWorking, false))
        return;
    ObjectWorld::RemoveSteps(*this);
    GetTransform().ComponentsChanged();
    RunHook(&Component::Disabled, "Disabled");
}

void Component::Kill() {
    if (std::exchange(m_isDead, true))
        return;
    m_isDoomed = true;
    // Sleep tells the transform only of a component that was working, so one that wasn't is
    // reported here.
    if (!m_isWorking)
        GetTransform().ComponentsChanged();
    Sleep();
    ObjectWorld::ForgetStart(*this);
    if (m_isCreated)
        RunHook(&Component::Destroyed, "Destroyed");
    // Last, so that references to the component still hold while Disabled and Destroyed run.
    Die();
}

void Component::SetEnabled(bool isEnabled) {
    // The switch is kept even when nothing else happens: with an inactive object, Wake reads it
    // later.
    if (std::exchange(m_isEnabled, isEnabled) == isEnabled || m_isDead || !m_object)
        return;
    if (!isEnabled)
        Sleep();
    else if (m_object->IsActiveInScene())
        Wake();
}

// Said of an attempt to end it alone.
bool Component::RefusesToGoAlone() const {
    if (this != &GetTransform())
        return false;
    LogError("{0} goes with its object only", Describe());
    return true;
}

void Component::Destroy() {
    if (!RefusesToGoAlone() && !std::exchange(m_isDoomed, true))
        ObjectWorld::Doom(Ref<Mortal>(this));
}

void Component::DestroyNow() {
    if (m_isDead || RefusesToGoAlone())
        return;
    Kill();
    auto& components = m_object->m_components;
    // Looked up only after Kill, since the hooks may have changed the list or taken this component
    // out of it.
    const auto mine = std::ranges::find_if(components, [this](const auto& other) { return other.get() == this; });
    if (mine == components.end())
        return;
    std::unique_ptr<Component> dead = std::move(*mine);
    components.erase(mine);
    ObjectWorld::Bury(std::move(dead));
}

bool Component::IsPassedOver() const {
    return m_isDoomed || m_object->IsPassedOver();
}

TaskHandle Component::StartTask(Task task) {
    if (m_isDead || !m_object->IsActiveInScene()) {
        LogWarning("{0} is not active: its task does not start", Describe());
        return {};
    }
    return engine::StartTask(*this, std::move(task));
}

bool Component::Call(std::string_view operation, const Json& value) {
    for (const NamedOperation& known : m_type->fields->operations) {
        if (known.name != operation)
            continue;
        known.call(*this, value);
        return true;
    }
    return false;
}

}

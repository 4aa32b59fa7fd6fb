#pragma once

#include "engine/assets/ObjectTemplate.h"
#include "engine/physics/Collider.h"
#include "engine/render/LineRenderer.h"

namespace Vortak {

// An invisible zone. What makes it fire is up to those that derive from it.
class Trigger : public engine::Component {
public:
    using Template = engine::Ref<engine::ObjectTemplate>;
    using TriggerCallback = engine::Delegate<void(Trigger&)>;

    std::vector<TriggerCallback> triggerCallbackList;
    // Its object goes with it.
    bool destroyedAfterTriggered = true;
    Template triggerEffObj, altTriggerEffObj;
    bool autoDestroyEffObj = true, autoDestroyAltEffObj = true;
    float effActiveDur = 2, altEffActiveDur = 2;

    static void Fields(engine::FieldList& fields);
    void Created() override;
    void Enabled() override;

    virtual bool UseAltTriggerEffectObj() const { return false; }
    void SetTriggerCallback(TriggerCallback callback) { triggerCallbackList.push_back(std::move(callback)); }
    void Triggered();

protected:
    // Where the effects are shown: the zone's place when it began, and where the other one belongs.
    engine::Vector3 effPos{0}, targetEffPos{0};
};

// Lets a trail begin anew each time when its object is used again.
class TrailController final : public engine::Component {
public:
    void Disabled() override;
};

// Content marks things with them.
class AudioManager final : public engine::Component {};
class AbilityManager final : public engine::Component {};

}

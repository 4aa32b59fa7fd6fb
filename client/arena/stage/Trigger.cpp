/*
 * Prepares a hidden zone each time it is enabled, and shows its effect once a derived type calls
 * Triggered. The effect comes from the object pool, and the zone's own object may be destroyed
 * right after it. A separate component empties trails when their object is disabled.
 */
#include "client/arena/stage/Trigger.h"

#include "client/arena/base/ObjectPoolManager.h"
#include "client/arena/base/Zarn.h"

namespace Vortak {

void Trigger::Created() {
    GetObject().SetLayer(ArenaLayer::Trigger);
}

void Trigger::Enabled() {
    if (const auto renderer = GetComponent<engine::Renderer>())
        renderer->SetEnabled(false);
    engine::Ref<engine::Collider> zone = GetComponent<engine::Collider>();
    // A collider of any shape that is already there is kept. The added box is found again when the
    // zone is next enabled.
    if (!zone)
        zone = AddComponent<engine::BoxCollider>();
    zone->SetTrigger(true);
    for (const Template& effect : {triggerEffObj, altTriggerEffObj})
        ObjectPoolManager::New(effect, 1);
    // Taken once for each enabling, so a zone that moves afterwards still shows its effect here.
    effPos = GetTransform().Position();
}

void Trigger::Triggered() {
    // An effect that is not to end by itself gets -1 in place of a duration.
    if (triggerEffObj)
        ObjectPoolManager::Spawn(triggerEffObj, effPos, engine::NoRotation, autoDestroyEffObj ? effActiveDur : -1);
    // Comes last, since this component goes with its object.
    if (destroyedAfterTriggered)
        GetObject().Destroy();
}

void Trigger::Fields(engine::FieldList& fields) {
    fields.Add("destroyedAfterTriggered", &Trigger::destroyedAfterTriggered);
    fields.Add("triggerEffObj", &Trigger::triggerEffObj);
    fields.Add("autoDestroyEffObj", &Trigger::autoDestroyEffObj);
    fields.Add("effActiveDur", &Trigger::effActiveDur);
    fields.Add("altTriggerEffObj", &Trigger::altTriggerEffObj);
    fields.Add("autoDestroyAltEffObj", &Trigger::autoDestroyAltEffObj);
    fields.Add("altEffActiveDur", &Trigger::altEffActiveDur);
}

// Points left in the trail would otherwise join the old place to the one where the object appears
// next.
void TrailController::Disabled() {
    if (const auto trail = GetComponent<engine::TrailRenderer>())
        trail->Clear();
}

}

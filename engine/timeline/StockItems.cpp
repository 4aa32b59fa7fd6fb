/*
 * Carries out the calls that a playing timeline makes on its items: two kinds switch an object on
 * or off, and the third poses an object from a clip. Each does nothing while what it needs is
 * missing.
 */
#include "engine/timeline/StockItems.h"

namespace engine {

void SwitchEvent::Fire() {
    if (target)
        target->SetActive(isActive);
}

void SwitchEvent::Fields(FieldList& fields) {
    TimelineEvent::Fields(fields);
    fields.Add("target", &SwitchEvent::target);
    fields.Add("isActive", &SwitchEvent::isActive);
}

void PresenceAction::Show(bool isActive) const {
    if (target)
        target->SetActive(isActive);
}

void PresenceAction::Fields(FieldList& fields) {
    TimelineAction::Fields(fields);
    fields.Add("target", &PresenceAction::target);
}

void ClipAction::At(float seconds) {
    if (!target || !clip)
        return;
    // At a speed of 2, second 1.5 of the action asks for the clip's point at 3.
    m_pose.Add(*target, *clip, clip->PointAt(seconds * speed), 1);
    m_pose.Write(*target);
}

void ClipAction::Fields(FieldList& fields) {
    TimelineAction::Fields(fields);
    fields.Add("target", &ClipAction::target);
    fields.Add("clip", &ClipAction::clip);
    fields.Add("speed", &ClipAction::speed);
}

}

/*
 * Finds the timeline that an item belongs to and lists the fields of each kind of item, those of
 * its base first.
 */
#include "engine/timeline/Timeline.h"

namespace engine {

Ref<Timeline> TimelineItem::GetTimeline() const {
    // A timeline that is switched off still owns its items.
    return GetObject().GetComponentInParents<Timeline>(Search::WithInactive);
}

void TimelineItem::Fields(FieldList& fields) {
    fields.Add("time", &TimelineItem::time);
}

void TimelineEvent::Fields(FieldList& fields) {
    TimelineItem::Fields(fields);
    fields.Add("firesWhenPassed", &TimelineEvent::firesWhenPassed);
}

void TimelineAction::Fields(FieldList& fields) {
    TimelineItem::Fields(fields);
    fields.Add("length", &TimelineAction::length);
}

}

/*
 * Makes the timeline and its three stock items known to Types.
 */
#include "engine/timeline/TimelineTypes.h"

#include "engine/timeline/StockItems.h"
#include "engine/timeline/Timeline.h"

namespace engine {

void AddTimelineTypes() {
    Types::Add<Timeline, SwitchEvent, PresenceAction, ClipAction>();
}

}

#pragma once

#include "devserver/game/Line.h"

// What those do whom the server leads. Creatures stroll around their home, hunt whoever comes too near or hurts them,
// and give up far from home. Visitors are other players: they walk about, ride far ways, fight a little and leave
// again.
class Minds {
public:
    static void Think(Line& line, Being& being, double seconds);
    // One player alone has company after a while; where others play, visitors leave.
    static void CareForCompany(Line& line);
};

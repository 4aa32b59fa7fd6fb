#pragma once

#include "devserver/game/Line.h"

// How those walk whom the server leads. Clients go on by themselves between two notices.
class Walking {
public:
    // True once it is there.
    static bool Walk(Line& line, Being& being, const PBProto::PBPosition& goal, float pace, double seconds);
    // Without a word to who stands already.
    static void Stand(Line& line, Being& being);
};

#pragma once

#include "devserver/game/Line.h"

// What grows in a scene can be gathered, as the `gather_data` of its creature says: whoever stays with it for so many
// milliseconds finds something beside it. It comes again after a while.
class Gathering {
public:
    static void Begin(Line& line, Being& player, std::int32_t thing);
    // Who walks away, or is in a fight, gets nothing.
    static void Pass(Line& line, Being& player);
};

#pragma once

#include "devserver/game/Line.h"

// What is left behind, and who picks it up.
class Drops {
public:
    enum Refusal { Accepted = 0, Gone = -5010, Others = -5011, TooFar = -5012 };

    // Around a creature, by a `drop` of the world's description. For a while only its killer or finder may take it.
    static void Leave(Line& line, const Being& creature, std::int32_t drop, std::int32_t finder);
    static Refusal PickUp(Line& line, const Being& player, std::int32_t thing);
};

#pragma once

#include "devserver/game/Line.h"

// What players ride, wear and lead. 0 takes it away.
class Outfits {
public:
    static void Ride(Line& line, Being& player, std::int32_t mount);
    static void Wear(Line& line, Being& player, std::int32_t wings);
    // What floats beside him.
    static void Hold(Line& line, Being& player, std::int32_t magicWeapon);
    static void Lead(Line& line, Being& player, std::int32_t pet);
    // To who has just arrived, what he has and can. His pet comes after him.
    static void TellAll(Line& line, Being& player);
    // An EFlyStateType.
    static void Fly(Line& line, Being& player, int state);
};

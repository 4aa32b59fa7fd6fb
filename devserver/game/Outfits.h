#pragma once

#include "devserver/game/Line.h"

// What players ride, wear and lead. 0 takes it away.
class Outfits {
public:
    static void Ride(Line& line, Being& player, std::int32_t mount);
    // He sits up behind another one, or a visitor behind him: one of the two rides.
    static void RideAlong(Line& line, Being& player, std::int32_t other);
    // Who sits behind somebody goes along until that one gets off, and a pet that finds no way to its master is brought
    // to him.
    static void Pass(Line& line, Being& player);
    static void Wear(Line& line, Being& player, std::int32_t wings);
    // These two his own client has shown already.
    static void Dress(Line& line, Being& player, std::int32_t clothes);
    static void Arm(Line& line, Being& player, std::int32_t weapon);
    // The operator keeps the picture, the server its number.
    static void Portray(Line& line, Being& player, std::int32_t portrait);
    // What floats beside him.
    static void Hold(Line& line, Being& player, std::int32_t magicWeapon);
    static void Lead(Line& line, Being& player, std::int32_t pet);
    // To who has just arrived, what he has and can. His pet comes after him.
    static void TellAll(Line& line, Being& player);
    // An EFlyStateType.
    static void Fly(Line& line, Being& player, int state);
};

#pragma once

#include "engine/object/Fields.h"

namespace Vortak {

// What a level of the player's figure needs to be left behind.
struct LevelExp {
    int Level = 0, Exp = 0;
    static void Fields(engine::FieldList& fields);
};
class AvatarLevelDB : public engine::Asset {
public:
    std::vector<LevelExp> levelExps;
    static void Fields(engine::FieldList& fields);
};

// From this power on the player's attack and hit points are multiplied by these.
struct PowerAttack {
    int Power = 0;
    float AttackMul = 1, HPMul = 1;
    static void Fields(engine::FieldList& fields);
};
class AvatarPowerDB : public engine::Asset {
public:
    std::vector<PowerAttack> powerAttack;
    static void Fields(engine::FieldList& fields);

    // The last entry that this power has reached; its factors are 1 when there is none.
    PowerAttack At(int power) const;
};

}

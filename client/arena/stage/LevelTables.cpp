/*
 * Names the fields of the level and power tables for the engine, and finds the multipliers that
 * belong to a power.
 */
#include "client/arena/stage/LevelTables.h"

namespace Vortak {

void LevelExp::Fields(engine::FieldList& fields) {
    fields.Add("Level", &LevelExp::Level);
    fields.Add("Exp", &LevelExp::Exp);
}

void AvatarLevelDB::Fields(engine::FieldList& fields) {
    fields.Add("levelExps", &AvatarLevelDB::levelExps);
}

void PowerAttack::Fields(engine::FieldList& fields) {
    fields.Add("Power", &PowerAttack::Power);
    fields.Add("AttackMul", &PowerAttack::AttackMul);
    fields.Add("HPMul", &PowerAttack::HPMul);
}

void AvatarPowerDB::Fields(engine::FieldList& fields) {
    fields.Add("powerAttack", &AvatarPowerDB::powerAttack);
}

// Searches from the back, so the entries must rise by Power. With entries at 0, 100 and 200, a
// power of 150 passes over 200 and takes 100.
PowerAttack AvatarPowerDB::At(int power) const {
    const auto found = std::find_if(powerAttack.rbegin(), powerAttack.rend(),
                                    [power](const PowerAttack& entry) { return entry.Power <= power; });
    return found == powerAttack.rend() ? PowerAttack() : *found;
}

}

#pragma once

#include "engine/base/Math.h"

namespace Ombrin {

// What a scene of the interface can show. The numbers are those of scripts and camera records.
enum class ModleEntityType {
    Invalid = -1,
    User = 0,
    NPC = 1,
    Pet = 3,
    MagicWeapon = 4,
    Wing = 5,
    Sole = 6,
    Mount = 7,
    SubMagicWeapon = 8,
    SubWing = 9,
    SubSole = 10,
    Huoyuedu = 11,
    Fashion = 12,
    UnrealPet = 13,
    UnrealMount = 14,
    GodWeapon = 15,
    Jianpo = 16,
    GodWeaponShow = 17,
    GodWeaponChange = 18,
    Multiple = 19,
    Marry = 20,
    Player = 21,
    Escort = 22,
    PlayerWithWing = 23,
    Wardrobe = 24,
    MiniGame = 25,
    Unknown = 26,
};

// What a panel has chosen to show in its scene. Ids are those of the configuration's records.
struct ModelSelection {
    ModleEntityType kind = ModleEntityType::Invalid;
    std::int32_t id = 0;
    std::int32_t creatureId = 0;
    // Effects that come with it.
    std::int32_t attachFxId = 0;
    // For the choice of the camera.
    std::int32_t occupation = 0;
    std::int32_t cameraId = 0;
    // Which place of a scene for several figures; -1 where there is one.
    int slot = -1;
    bool canRotate = false;

    // A dressed player.
    std::int32_t godWeaponId = -1, style = -1, dressId = 0, weaponLook = -1;
    // Whom the player marries: a creature, or with a type somebody who is dressed as above.
    int marryType = 0;
    std::int32_t marryNpcId = 0;

    // The weapon that stands there.
    std::int32_t shownWeaponId = -1;
    // The bearer of a god weapon appears out of an effect, after so many seconds. He has won it, or only changes to it.
    std::string effect;
    float delay = 0;
    bool isWon = true;
    // What he does when he appears, and the seconds until then.
    std::string animation;
    std::optional<float> untilShown;
};

}

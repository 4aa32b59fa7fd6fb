#pragma once

#include "client/characters/models/FashionShowExtend.h"
#include "client/characters/models/PlayerWeaponData.h"
#include "schema/config/shenbing.pb.h"

namespace Ombrin::Common {

// How a player's model is to be built.
struct PlayerInstanceOtherData {
    // For a holder that keeps its own layer.
    static constexpr int AnyLayer = -1;

    EActorPriorityType priorityType = EActorPriorityType::EActorPriority_Player;
    bool use_fake = false;
    int layer = AnyLayer;
    // Only the first of its occupation's animations is loaded.
    bool avatar = false;
    bool is_xp = false;
    bool is_show_weapon = true;
    bool user_high = true;
    // Loaded in place of its occupation's animations.
    std::string only_ani = {};
    // The weapon is what is shown: in both its forms, with the animations for that.
    bool is_ui_weapon = false;
    EFxType fx_type = EFxType::EFx_User;
    // The caller's own record of the weapon; without one the model keeps it.
    engine::Ref<PlayerWeaponData> player_weapon = {};
    // The fashions' materials of this type, in place of the meshes' own.
    bool mesh_use_mat = false;
    int mesh_mat_type = -1;
    bool in_ui = false;
};

// How a weapon is carried.
struct WeaponManner {
    bool isXp = false;
    EFxType fxType = EFxType::EFx_User;
    // It is what is shown. Otherwise another one may stand in for one that is not on the device.
    bool isExhibit = false;
};

// Builds a player's model out of an occupation, a weapon and the fashions that are worn, and dresses it anew. What is
// not on the device is added to `miniResList`.
class PlayerInstanceUtils {
    using Model = engine::Ref<CharacterInstance>;

public:
    // Absent for an unknown occupation. A weapon that is unknown is not shown.
    static Model CreateInstance(std::int32_t weaponId, std::int32_t occ, const Fashions& fashions,
                                const PlayerInstanceOtherData& other_data, std::vector<std::string>& miniResList);
    static Model CreateInstance(std::int32_t weaponId, std::int32_t occ, std::int32_t fashionID,
                                const PlayerInstanceOtherData& other_data = {});
    // Nothing without fashions.
    static void InstanceChangeRes(const Model& instance, std::int32_t weaponId, std::int32_t occ,
                                  const Fashions& fashions, const PlayerInstanceOtherData& other_data,
                                  std::vector<std::string>& miniResList);
    // The models in the hands and the effects.
    static void AttachWeapon(const Model& instance, const Config::CfgShenbing* weapon, const WeaponManner& manner,
                             PlayerWeaponData& weaponData, std::vector<std::string>& miniResList);
};

// The model for one style of the role creation; absent when there is none.
class CreatePlayerInstanceUtils {
public:
    static engine::Ref<CharacterInstance> CreateChuangjueInstance(std::int32_t occu, std::int32_t gender,
                                                                  std::int32_t style_id);
};

}

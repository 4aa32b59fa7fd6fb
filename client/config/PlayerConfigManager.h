#pragma once

#include "schema/config/create_player.pb.h"
#include "schema/config/player_template.pb.h"
#include "schema/protocol/fashion.pb.h"

namespace Ombrin::Common {

// What players look like: the role templates, the scenes where roles are made and chosen, and which animations hide
// weapon and wings. Of several matching entries the first counts; what is not configured reads as none.
class PlayerConfigManager {
public:
    static PlayerConfigManager& GetInstance();

    const Config::CfgPlayerTempleteConfig* roleTempleteConfig() const;
    const Config::CfgCreatePlayerConfig& createPlayerConfig() const;
    const Config::CfgAniDisableWing& cfgAniDisableWing() const;

    // The low 8 bits of an occupation type are the style of its template.
    const Config::CfgPlayerTemplete* GetCfgPlayerTemplate(std::int32_t occType) const;
    // The fashions of a new role, as configured and as the protocol shows them.
    const Config::CfgFashionInfos* cfgBornFashions() const;
    PBProto::PBRoleFashionShow GetPBRoleFashionView() const;

    const Config::CfgSelectPlayerInfo* GetSelectPlayerInfo(std::int32_t occu, std::int32_t gender) const;
    std::int32_t GetSelectFsmID(std::int32_t occu, std::int32_t gender, std::int32_t weapon_id) const;

    // Every role that can be made, and the effects to load for that; empty without a configuration.
    const google::protobuf::RepeatedPtrField<Config::CfgCreatePlayerInfo>& GetCreateInfos() const;
    const google::protobuf::RepeatedPtrField<std::string>& GetCreatePreloadFxs() const;
    const Config::CfgCreatePlayerInfo* GetCreatePlayerInfo(std::int32_t occu, std::int32_t gender) const;
    const Config::CfgCreatePlayerStyleInfo* GetCreatePlayerStyleInfo(const Config::CfgCreatePlayerInfo* player_info,
                                                                     std::int32_t style_id) const;
    const Config::CfgCreatePlayerStyleInfo* GetCreatePlayerStyleInfo(std::int32_t occu, std::int32_t gender,
                                                                     std::int32_t style_id) const;

    // Whether the weapon or the wings stay shown while an animation plays.
    bool GetWeaponActive(std::int32_t weapon_occu, bool is_xp, std::string_view animation) const;
    bool GetWingActive(std::int32_t disable_type, std::string_view animation) const;

    // The idle animation of a player's model in the interface's scenes.
    std::string GetPlayerUISceneDefaultAnim(std::int32_t user_style, std::int32_t godWeapon_Id) const;
};

}

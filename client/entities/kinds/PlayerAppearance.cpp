// What a player wears.

#include "client/entities/kinds/PlayerEntity.h"

namespace Ombrin {

void PlayerEntity::InitActorInstance(bool /*use_fake*/, int /*layer*/) {}
const PBProto::PBRoleFashionShow& PlayerEntity::playerFashionShow() const {
    return m_look.defaultFashion;
}
void PlayerEntity::ChangeXpMode() {}
void PlayerEntity::ChangeFashion(const PBProto::PBRoleFashionShow& /*view*/) {}
void PlayerEntity::ChangeFashion(std::int32_t /*fashionWeaponId*/, std::int32_t /*fashionDressId*/) {}
void PlayerEntity::ChangeFashionDisable() {}
void PlayerEntity::ChangeWeapon(std::int32_t /*weaponId*/, bool /*replayAni*/) {}
void PlayerEntity::ChangeXpWeapon(bool /*is_xp*/) {}
void PlayerEntity::Transform2Npc(std::int32_t /*npc_id*/, std::int32_t /*effect_id*/) {}
void PlayerEntity::RevertTransform() {}

}

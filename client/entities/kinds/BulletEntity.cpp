/*
 * Gives a bullet its body, its effects and its height, all from the client part of its
 * configuration record. BuildEntity makes the body and plays the effect of its birth, OnUpdate
 * keeps the height up to date, and OnDestroy only plays the effect of the hit. An effect id of 0
 * or less stands for none.
 */
#include "client/entities/kinds/BulletEntity.h"

#include "client/characters/actors/ActorManager.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/entities/combat/AnimationFxManager.h"
#include "client/entities/modules/MoveModule.h"
#include "schema/codec/Records.h"
#include "schema/config/bullet.pb.h"

namespace Ombrin {

using Common::Config::CfgBulletClientInfo;
using Common::Config::ConfBullet;

int BulletEntity::layerMask() const {
    return LayerUtils::NpcLayer;
}

const CfgBulletClientInfo* BulletEntity::Looks() const {
    // The sheet id of the entity's record is the key here too, but into the table of bullets.
    const auto* const bullet = Common::FindSheet<ConfBullet>(cfgCreatureSheetID());
    return OMBRIN_PRESENT(bullet, client);
}

bool BulletEntity::BuildEntity() {
    CharacterEntity::BuildEntity();
    const CfgBulletClientInfo* const looks = Looks();
    if (!looks)
        return false;
    const auto model = std::make_shared<Common::SimpleCharacterResInfo>(looks->prefab_name());
    entityDisplay().BindInstance(
        Common::ActorManager::GetInstance().GetSimpleCharacterInstance(model, engine::AnimatorCulling::Always));
    if (looks->born_afx() > 0)
        AnimationFxManager::GetInstance().PlayAnimationFxSetByID(entityID(), looks->born_afx(), {});
    AddAttachFx(looks->attach_afx());
    return entityDisplay().isReady();
}

void BulletEntity::OnDestroy() {
    const CfgBulletClientInfo* const looks = Looks();
    if (looks && looks->dead_afx() > 0)
        AnimationFxManager::GetInstance().PlayAnimationFxSetByID(entityID(), looks->dead_afx(), {});
}

void BulletEntity::OnUpdate(double time, float deltaTime) {
    constexpr float UsualHeight = 1.5f;
    const CfgBulletClientInfo* const looks = Looks();
    // Set before the base updates, because the move module works out position and height in there.
    // Nothing follows that call, as scripts may remove the bullet during it.
    moveModule().SetSpecialHeight(looks ? looks->height() : UsualHeight);
    CharacterEntity::OnUpdate(time, deltaTime);
}

}

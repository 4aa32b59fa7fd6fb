#include "client/entities/kinds/PlayerCopies.h"

#include "client/config/SettingMgr.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/entities/modules/LookModule.h"
#include "client/entities/modules/MagicWeaponModule.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/ShadowModule.h"
#include "client/entities/modules/WingModule.h"
#include "client/world/cutscenes/DialogLight.h"

namespace Ombrin {

int DialogPlayerEntity::layerMask() const {
    return LayerUtils::DialogLayer;
}

bool DialogPlayerEntity::BuildEntityEnd() {
    const bool isBuilt = PlayerEntity::BuildEntityEnd();
    if (isBuilt && !isFlying()) {
        const float state = Common::SettingMgr::GetInstance().player_dialog_state_id();
        stateManager().animator().SetState(static_cast<EAniStateType>(state));
    }
    if (const auto body = entityDisplay().ActorInstance())
        DialogLight::GetInstance().SetLightParent(&body->GetTransform());
    return isBuilt;
}

void DialogPlayerEntity::Clear() {
    if (DialogLight::Exists())
        DialogLight::GetInstance().SetLightParent(nullptr);
    PlayerEntity::Clear();
}

int ShownPlayerEntity::layerMask() const {
    return LayerUtils::UIScenetLayer;
}

void ShownPlayerEntity::OnUpdate(double time, float deltaTime) {
    BaseEntity::OnUpdate(time, deltaTime);
    m_lookModule->Update();
    m_shadowModule->OnUpdate(deltaTime);
    m_wingModule->OnUpdate(deltaTime);
    m_magicWeaponModule->OnUpdate(deltaTime);
    UpdateDelayShowWing();
}

void WardrobePlayerEntity::OnUpdate(double time, float deltaTime) {
    ShownPlayerEntity::OnUpdate(time, deltaTime);
    stateManager().OnUpdate();
}

bool WardrobePlayerEntity::BuildEntityEnd() {
    CharacterEntity::BuildEntityEnd();
    m_moveModule->OnStand();
    return true;
}

bool MiniGamePlayerEntity::BuildEntity() {
    SetAlwaysVisibility(true);
    return ShownPlayerEntity::BuildEntity();
}

bool MiniGamePlayerEntity::BuildEntityEnd() {
    m_moveModule->OnStand();
    return true;
}

}

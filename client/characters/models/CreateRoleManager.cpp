/*
 * Keeps the model of the role screens and what is shown around it. CreateChuangjueInstance makes a
 * style's model and, once that has loaded, its callback starts effect, animation, camera effect
 * and a timer whose end scripts are told of. CreateRoleInstance makes a model from weapon, style
 * and fashions and puts it in its place. Both call Clear first, which stops the timer and the
 * camera effect but leaves the model; ClearOldInstance is what removes that.
 */
#include "client/characters/models/CreateRoleManager.h"

#include "client/characters/actors/ActorManager.h"
#include "client/characters/effects/AttachedFxManager.h"
#include "client/characters/models/PlayerInstanceUtils.h"
#include "client/characters/models/RoleStage.h"
#include "client/config/CfgPlayerExtensions.h"
#include "client/config/PlayerConfigManager.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/TypeParser.h"
#include "engine/assets/Resources.h"
#include "schema/codec/Records.h"

namespace Ombrin::Common {

using namespace Config;
using ClientEvent::ClientEventManager;
using engine::Ref;
using engine::Vector3;

namespace {

void LetTurn(CharacterInstance& role) {
    RoleStage::Get().LetTurn(role.GetObject());
    role.SetControllerBound({0, 1.2f, 0}, 1.4f, 2.4f, 0);
}

// A text that does not parse counts as 0, 0, 0. For the scale this shrinks the model to nothing,
// so the sheet must give a proper one.
RolePlace PlaceOf(const CfgSelectPlayerInfo& info) {
    const auto parsed = [](const std::string& text) { return TypeParser::ParseVector3(text).value_or(Vector3(0)); };
    return {parsed(info.position()), parsed(info.angles()), parsed(info.scale())};
}

}

void CreateRoleManager::Clear() {
    // With -1 in both, CreateRoleInstance no longer takes the model for the one it is asked for.
    m_weaponId = m_style = -1;
    RemoveCameraEffect();
    // Ends a waiting EndAfter, or scripts would hear the end of a show that is already gone.
    m_end.Stop();
}

void CreateRoleManager::ClearOldInstance() {
    // Also makes a load callback that comes late return at once.
    m_cfgCreatePlayerStyleInfo = nullptr;
    ActorManager::GetInstance().RemoveActorInstance(std::exchange(m_roleInstance, nullptr));
}

Ref<CharacterInstance> CreateRoleManager::CreateChuangjueInstance(std::int32_t occu, std::int32_t gender,
                                                                  std::int32_t style_id) {
    Clear();
    ClearOldInstance();
    m_roleInstance = CreatePlayerInstanceUtils::CreateChuangjueInstance(occu, gender, style_id);
    if (!m_roleInstance)
        return {};
    LetTurn(*m_roleInstance);
    // Set before the callback is added, because the callback does nothing without it. Scripts are
    // told of the opening before it too, so they hear of that ahead of the end.
    m_cfgCreatePlayerStyleInfo = PlayerConfigManager::GetInstance().GetCreatePlayerStyleInfo(occu, gender, style_id);
    ClientEventManager::RaiseInLua(ClientEvent::GE_CreateInstance_Open, {1});
    m_roleInstance->AddLoadedCallback(engine::Bind<&CreateRoleManager::CreatePanelRoleLoadedCallback>(this));
    return m_roleInstance;
}

// The result of loading is ignored, so the show and its timer also run after a failure. What it
// needs is the style and the model, which ClearOldInstance may have taken away meanwhile.
void CreateRoleManager::CreatePanelRoleLoadedCallback(bool /*success*/) {
    if (!m_cfgCreatePlayerStyleInfo || !m_roleInstance)
        return;
    const CfgCreatePlayerStyleInfo& style = *m_cfgCreatePlayerStyleInfo;
    AttachedFxManager::GetInstance().AddFxByAnimationID4ActorByID(
        style.afx_id(), m_roleInstance, {.type = EFxType::EFx_User, .layer = LayerUtils::UserLayer, .hasSounds = true});
    ShowAnim(style.anim_id());
    // Leaves one timer at most, so that a second call does not bring a second end.
    m_end.Stop();
    m_end = StartTask(*this, EndAfter(style.duration()));
    if (!style.camera_ani().empty())
        LoadCameraEffect(style.camera_ani());
}

// Stopping m_end during the wait skips everything after it, so whoever stops it must also remove
// the camera effect, as Clear does.
engine::Task CreateRoleManager::EndAfter(float seconds) {
    co_await engine::Seconds(seconds);
    ClientEventManager::RaiseInLua(ClientEvent::GE_AnimationEnd);
    RemoveCameraEffect();
}

void CreateRoleManager::LoadCameraEffect(const std::string& camera_name) {
    RemoveCameraEffect();
    const auto effect = engine::Resources::Load<engine::ObjectTemplate>("Camera/" + camera_name);
    // The copy hangs below the model, which must therefore exist; the callback has checked that.
    if (effect)
        m_cameraEffectObj = effect->Copy(&m_roleInstance->GetTransform());
}

void CreateRoleManager::RemoveCameraEffect() {
    // The member is emptied before the effect is destroyed, so calling this again does nothing.
    if (const Ref<engine::Object> effect = std::exchange(m_cameraEffectObj, nullptr))
        effect->Destroy();
}

Ref<CharacterInstance> CreateRoleManager::CreateRoleInstance(std::int32_t weaponId, std::int32_t style,
                                                             const PBProto::PBRoleFashionShow* fashions,
                                                             RoleManner manner, std::vector<std::string>& miniResList) {
    // Fashions are not compared with those worn, so giving some builds a new model each time.
    if (m_roleInstance && weaponId == m_weaponId && style == m_style && !fashions)
        return m_roleInstance;
    Clear();
    // Otherwise the old model stays with ActorManager, and m_roleInstance merely comes to hold the
    // new one.
    if (manner.replacesOld)
        ClearOldInstance();
    const PlayerConfigManager& players = PlayerConfigManager::GetInstance();
    const auto* const weapon = FindSheet<CfgShenbing>(weaponId);
    if (!OMBRIN_PRESENT(weapon, client) ||
        !CfgPlayerExtensions::GetCfgPlayerGenderInfo(players.GetCfgPlayerTemplate(style), weapon->occu()))
        return {};
    // Noted only once the configuration is known to be complete. If the creation below still
    // fails, m_roleInstance is empty and the next call tries again.
    m_weaponId = weaponId;
    m_style = style;

    const CfgSelectPlayerInfo* const place = players.GetSelectPlayerInfo(style, 0);
    m_roleInstance = PlayerInstanceUtils::CreateInstance(
        weaponId, style, fashions ? fashions->show_data() : FashionShowExtend::GetDefaultFashions(),
        {.layer = LayerUtils::UserLayer,
         .only_ani = CfgPlayerExtensions::GetSelectAnimation(place, weapon->occu()),
         .in_ui = true},
        miniResList);
    if (!m_roleInstance)
        return {};

    engine::Object& holder = m_roleInstance->GetObject();
    if (manner.canRotate)
        LetTurn(*m_roleInstance);
    holder.SetLayerOfTree(LayerUtils::UserLayer);
    // A selected role is placed by the stage, another one directly. Without an entry in the
    // configuration it stays where it was created.
    if (place && manner.isSelected) {
        RoleStage::Get().AttachObj(m_roleInstance, PlaceOf(*place));
    } else if (place) {
        const RolePlace at = PlaceOf(*place);
        holder.GetTransform().SetPosition(at.position);
        holder.GetTransform().SetRotation(engine::Euler(at.angles));
        holder.GetTransform().SetLocalScale(at.scale);
    }
    return m_roleInstance;
}

void CreateRoleManager::RotationRole(Vector3 dir) {
    if (!m_roleInstance)
        return;
    engine::Transform& role = m_roleInstance->GetTransform();
    // Only dir.x counts: 10 units turn the model by -6 degrees about y, on top of the turn it
    // already has.
    role.SetRotation(role.Rotation() * engine::Euler({0, -dir.x * ROLE_ROTATION_SPEED, 0}));
}

void CreateRoleManager::SetRoleActive(bool active) {
    if (m_roleInstance)
        m_roleInstance->GetObject().SetActive(active);
}

void CreateRoleManager::ShowAnim(std::int32_t anim_id) {
    // An id of 0 or less stands for no animation and leaves the present one as it is.
    if (m_roleInstance && anim_id > 0)
        m_roleInstance->InitSimpleAniFsm(anim_id);
}

void CreateRoleManager::ClearSimpleAniFsm() {
    if (m_roleInstance)
        m_roleInstance->ClearSimpleAniFsm();
}

}

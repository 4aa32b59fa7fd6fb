/*
 * Stages the figure of a conversation, an NPC's model or a copy of the user, and sets the camera
 * in front of it. The Init calls first release what was there, then make and place the figure,
 * derive the view from its position and turn, and hand that to SetCamera, which also hides the
 * world and lights the scene. An entrance animation is started by a loading callback and followed
 * up in OnUpdate. Switching the camera off releases everything.
 */
#include "client/ui/game/figures/DialogManager.h"

#include "client/characters/actors/ActorManager.h"
#include "client/characters/effects/AttachedFxManager.h"
#include "client/characters/shadows/SimpleShadowMgr.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/TypeParser.h"
#include "client/entities/kinds/CreatureBody.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/resources/partial/MiniClientResManager.h"
#include "client/ui/game/figures/PanelFigure.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/cutscenes/DialogLight.h"
#include "schema/config/dialog_camera.pb.h"

namespace Ombrin {

using namespace Common::Config;
using Common::FindSheet;
using engine::Quaternion;
using engine::Transform;
using engine::Vector3;

namespace {

Vector3 Parse(const std::string& text) {
    // Text that can't be read counts as zero, so as no offset.
    return TypeParser::ParseVector3(text).value_or(Vector3(0));
}

bool IsGiven(Vector3 value) {
    // Compares the squared length, so a vector shorter than about 0.00001 counts as not given, as
    // does a plain zero.
    return glm::dot(value, value) >= 1e-10f;
}

// Something else stands in while the creature's packages are on their way.
std::optional<PanelFigure> FigureOf(const CfgCreatureSheet& creature, const std::string& animation) {
    std::optional<PanelFigure> figure = CreatureFigure(creature.id(), animation);
    if (!figure || figure->missing.empty())
        return figure;
    const CfgCreatureSheet* const other =
        MiniClientResManager::GetInstance().GetDefNPCRes(creature.creature_type(), creature.monster_type());
    // Better a figure with missing parts than none.
    if (!other)
        return figure;
    // The first figure is removed before the substitute is made, or nobody would hold it and it
    // would stay.
    Common::ActorManager::GetInstance().RemoveActorInstance(figure->body);
    return CreatureFigure(other->id(), animation);
}

}

void DialogManager::InitNpcDialogCamera(const Camera& camera, std::int32_t npcId, Vector3 pos, Vector3 rot) {
    // The same NPC goes on as it is, entrance included; the new camera and place are not looked
    // at.
    if (m_actorInstance && npcId == m_curNpcId)
        return;
    // The figure is made before SetCamera runs. That matters, because making it calls Release,
    // which empties m_camera and turns the light off.
    SetCamera(camera, CreateNpcInstance(npcId, pos, rot));
}

DialogManager::View DialogManager::CreateNpcInstance(std::int32_t npcId, Vector3 pos, Vector3 rot) {
    Release();
    const auto* const creature = FindSheet<CfgCreatureSheet>(npcId);
    const CfgCreatureArtSheet* const art = CreatureBody::ArtOf(creature);
    if (!art)
        return {};
    const std::string& entrance = art->dialog_init_ani_name();
    const std::optional<PanelFigure> figure =
        FigureOf(*creature, entrance.empty() ? art->dialog_default_ani_name() : entrance);
    if (!figure || !figure->body)
        return {};
    m_actorInstance = figure->body;
    m_curNpcId = npcId;
    engine::Object& holder = m_actorInstance->GetObject();
    holder.SetLayerOfTree(LayerUtils::DialogLayer);
    holder.SetName("dialog_npc_" + std::to_string(npcId));
    if (entrance.empty()) {
        m_actorInstance->PlayAnimation(art->dialog_default_ani_name());
    } else {
        m_defaultAnimName = art->dialog_default_ani_name();
        // Waits for the model, and holds its own copy of the name.
        m_actorInstance->AddLoadedCallback(engine::Bind(this, [this, entrance](bool) { PlayBirth(entrance); }));
    }
    const std::int32_t own = creature->client_info().attach_fx_id();
    // The creature's own effects go before those of its art.
    Common::AttachedFxManager::GetInstance().AddFxByAnimationID4ActorByID(
        own != 0 ? own : art->attach_fx_id(), m_actorInstance, {Common::EFxType::EFx_Static, LayerUtils::DialogLayer});

    const auto* const view = FindSheet<CfgDialogCameraSheet>(art->dialog_camera_id());
    if (!view)
        return {};
    // The view below is reckoned from the figure's transform, so it has to stand in its place
    // first.
    PlaceNpc(npcId, pos, rot);
    Transform& place = m_actorInstance->GetTransform();
    DialogLight::GetInstance().SetLightParent(&place);
    // The offset is scaled, turned with the figure, then added. At (10, 0, 5), scale 2 and turned
    // by 180 degrees, an offset of (0, 1.5, 2) becomes (0, 3, -4) and the camera stands at (10, 3,
    // 1).
    return {place.Position() + place.Rotation() * (Parse(view->pos_offset()) * place.LocalScale()),
            engine::EulerAngles(place.Rotation() * engine::Euler(Parse(view->rot_offset())))};
}

void DialogManager::PlaceNpc(std::int32_t npcId, Vector3 pos, Vector3 rot) const {
    const EntityManager& entities = EntityManager::GetInstance();
    Transform& place = m_actorInstance->GetTransform();
    // One of the two is enough, and then both are applied, the other as zero.
    if (IsGiven(pos) || IsGiven(rot)) {
        place.SetLocalPosition(pos);
        place.SetLocalEulerAngles(rot);
    } else if (const BaseEntity* const there = entities.GetEntityBySheetID(npcId)) {
        place.SetPosition(there->position());
        place.SetRotation(there->rotation());
    } else if (const UserEntity* const user = entities.userEntity()) {
        place.SetPosition(user->position());
        // Where the user stands, but facing the other way: a user at 30 degrees gives 210.
        place.SetEulerAngles(engine::EulerAngles(user->rotation()) + Vector3(0, 180, 0));
    }
}

void DialogManager::PlayBirth(const std::string& entrance) {
    m_actorInstance->PlayAnimation(entrance);
    m_isPlayingBorn = m_firstFrame = true;
}

void DialogManager::OnUpdate(float /*frameTime*/) {
    // The order counts: the actor is touched only while an entrance plays, and Release ends that
    // together with the actor. The first update after the start is let pass before the end is
    // asked for.
    if (!m_isPlayingBorn || std::exchange(m_firstFrame, false) || !m_actorInstance->IsAnimationPlayEnd())
        return;
    m_isPlayingBorn = false;
    m_actorInstance->PlayAnimation(m_defaultAnimName);
}

void DialogManager::InitUserDialogCamera(const Camera& camera, Vector3 pos, Vector3 rot) {
    Release();
    const UserEntity* const user = FindUser();
    BaseEntity* const copy = user ? user->CloneDialogEntity() : nullptr;
    if (!copy)
        return;
    // Kept before the record is looked up, so that Release can remove the copy even if no view is
    // found.
    m_entity = copy->entityID();
    const auto* const view = FindSheet<CfgDialogCameraSheet>(user->GetDialogCameraID());
    if (!view)
        return;
    // Both are needed here, unlike for an NPC; otherwise the copy stays where it was made.
    if (IsGiven(pos) && IsGiven(rot)) {
        copy->SetPosition(pos);
        copy->SetRotation(engine::Euler(rot));
    }
    const Quaternion turned = copy->rotation();
    SetCamera(camera, {copy->position() + turned * Parse(view->pos_offset()),
                       engine::EulerAngles(turned * engine::Euler(Parse(view->rot_offset())))});
}

void DialogManager::SetCamera(const Camera& camera, const View& view) {
    if (camera) {
        m_camera = camera;
        m_view = view;
        PlaceCamera();
        SetDialogCameraActive(camera, true);
    }
    DialogLight::GetInstance().SetLightActive(true);
}

// Sets absolute values from the kept view, so it can be repeated without drifting.
void DialogManager::PlaceCamera() const {
    if (!m_camera)
        return;
    m_camera->GetTransform().SetPosition(m_view.position);
    m_camera->GetTransform().SetEulerAngles(m_view.angles);
}

void DialogManager::SetDialogCameraActive(const Camera& camera, bool active) {
    if (camera)
        camera->SetEnabled(active);
    CameraControl::Tell<&CameraControl::HideWorld>(EWorldHider::Dialogue, active);
    // Whoever is hidden throws no shadow on the ground, which is still seen.
    SimpleShadowMgr::GetInstance().ShowShadow(!active);
    CameraControl::DrawShadows(!active);
    // Comes last, since it empties m_camera, to which `camera` may refer.
    if (!active)
        Release();
}

void DialogManager::Release() {
    // Each handle is emptied as it is handed over, so a second Release doesn't remove the same
    // thing twice.
    Common::ActorManager::GetInstance().RemoveActorInstance(std::exchange(m_actorInstance, nullptr));
    if (const auto copy = std::exchange(m_entity, std::nullopt))
        EntityManager::GetInstance().RemoveEntity(*copy);
    m_camera = nullptr;
    m_curNpcId = 0;
    m_isPlayingBorn = m_firstFrame = false;
    DialogLight::GetInstance().SetLightActive(false);
}

}

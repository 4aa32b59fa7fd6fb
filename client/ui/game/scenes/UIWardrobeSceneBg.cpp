/*
 * Shows a copy of the player, and a pet if wanted, either on the stage or in the game world.
 * InitScene makes that choice and has to come before the copy and the pet, which read
 * m_isRealScene when they are placed. The copy is an entity that EntityManager must remove again,
 * while the pet is a mere figure kept in m_pet. Whatever may change the copy's current body ends
 * in ResetPivot, so that the orbit camera keeps a target. Disabled takes everything down and gives
 * input and fog back.
 */
#include "client/ui/game/scenes/UIWardrobeSceneBg.h"

#include "client/characters/effects/AttachedFxManager.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/CompanionEffects.h"
#include "client/entities/modules/MagicWeaponModule.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/WingModule.h"
#include "client/resources/loading/ResourceConst.h"
#include "client/ui/game/figures/ModelRotate.h"
#include "client/ui/game/scenes/OmbrinUISceneManager.h"
#include "client/ui/game/scenes/SceneCamera.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/input/CustomManager.h"
#include "engine/render/Light.h"
#include "schema/config/pet.pb.h"

namespace Ombrin {

using Common::AttachedFxManager;
using Common::EFxType;
using engine::NoRotation;
using engine::Object;
using engine::Ref;
using engine::Transform;
using engine::Vector3;

namespace {

// Over the feet.
constexpr Vector3 PivotPlace{0, 1.77f, 0};

Ref<Object> ObjectAt(const Ref<Transform>& place) {
    return place ? Ref<Object>(place->GetObject()) : Ref<Object>();
}

// The component is added once at most, but the bound is set with every call.
void LetTurn(Common::ActorInstance& figure, const PanelFigure::Bound& bound) {
    figure.GetObject().GetOrAddComponent<ModelRotate>();
    constexpr float SkinWidth = 0;
    figure.SetControllerBound(bound.centre, bound.radius, bound.height, SkinWidth);
}

}

void UIWardrobeSceneBg::Created() {
    const Transform& scene = GetTransform();
    m_stage = ObjectAt(scene.Find("ui_root"));
    m_world = ObjectAt(scene.Find("scene_root"));
    m_ownLight = ObjectAt(scene.Find("scene_root/playerlight"));
    m_playerStand = scene.Find("ui_root/player");
    m_petStand = scene.Find("ui_root/pet");
    if (const Ref<Object> camera = ObjectAt(scene.Find("ui_root/Camera")))
        m_camera = camera->GetComponent<engine::Camera>();
    if (m_camera)
        FitToScreen(*m_camera);
    if (const Ref<Object> camera = ObjectAt(scene.Find("scene_root/SceneCamera")))
        m_orbit = camera->GetComponent<SimpleCamera>();
}

void UIWardrobeSceneBg::InitScene(bool isRealScene) {
    m_isRealScene = isRealScene;
    if (isRealScene)
        TakeOverView();
    ObjectCommonUtils::SetActive(m_stage, !isRealScene);
    ObjectCommonUtils::SetActive(m_world, isRealScene);
    OmbrinUISceneManager::GetInstance().ShowFog(isRealScene);
    CustomManager::GetInstance().EnterState(isRealScene ? CustomManager::EInputState::Disable
                                                        : CustomManager::EInputState::Enable);
}

void UIWardrobeSceneBg::TakeOverView() {
    // The reset comes first, so that it can't undo the place and lens copied below. If the game
    // has no main camera, the orbit camera stays as the reset left it.
    if (m_orbit)
        m_orbit->ResetCamera();
    const CameraControl* const control = CameraControl::Instance();
    const Ref<engine::Camera> camera = m_orbit ? m_orbit->GetComponent<engine::Camera>() : Ref<engine::Camera>();
    if (!camera || !control || !control->mainCamera())
        return;
    const engine::Camera& game = *control->mainCamera();
    camera->GetTransform().SetPosition(game.GetTransform().Position());
    camera->GetTransform().SetRotation(game.GetTransform().Rotation());
    camera->fieldOfView = game.fieldOfView;
    camera->nearPlane = game.nearPlane;
    camera->farPlane = game.farPlane;
}

void UIWardrobeSceneBg::InitLight(const std::string& path) {
    // The copy from an earlier call goes first, also when the new path finds nothing.
    if (const Ref<Object> former = std::exchange(m_light, nullptr))
        former->Destroy();
    const Ref<Object> level = Object::Find(ResourceConst::SceneInfo_Root);
    const Ref<Object> light = level ? ObjectAt(level->GetTransform().Find(path)) : Ref<Object>();
    if (light && m_world) {
        // Only the copy is changed and hung below m_world; the level's light keeps its parent and
        // layers. The layer of the figures is added to the mask, so the copy goes on lighting what
        // it lit before.
        m_light = light->Copy();
        m_light->GetTransform().SetParent(&m_world->GetTransform());
        if (const Ref<engine::Light> shining = m_light->GetComponent<engine::Light>())
            shining->layers = shining->layers | engine::LayerMask::Of(LayerUtils::UIScenetLayer);
    }
    // Exactly one of the two shines: without a level, a match for the path or m_world there is no
    // copy, and the scene's own light comes on again.
    ObjectCommonUtils::SetActive(m_ownLight, !m_light);
}

void UIWardrobeSceneBg::CreatePlayerEntity(const Look& look) {
    // The former copy goes even if no user is found; then there is none at all.
    ReleasePlayerEntity();
    if (const UserEntity* const user = FindUser())
        Dress(user->CloneFakeEntity(EEntityType::Wardrobe_Player, look.godWeapon, look.fashion), look);
}

void UIWardrobeSceneBg::CreatePlayerEntityByOcc(const Look& look, std::int32_t occ) {
    ReleasePlayerEntity();
    if (const UserEntity* const user = FindUser())
        Dress(user->CloneFakeEntityByOcc(EEntityType::Wardrobe_Player, look.godWeapon, look.fashion, occ), look);
}

void UIWardrobeSceneBg::Dress(BaseEntity* entity, const Look& look) {
    // A null entity, or one of another type, leaves m_copy empty, and nothing is dressed or
    // placed.
    m_copy = dynamic_cast<WardrobePlayerEntity*>(entity);
    if (!m_copy)
        return;
    // Each look gets a fresh copy, so nothing from an earlier look has to be taken off; a value of
    // 0 just makes no call.
    if (look.wing > 0)
        m_copy->wingModule()->ChangeWing(look.wing);
    if (look.fabao > 0)
        m_copy->magicWeaponModule()->ChangeMagicWeapon(look.fabao);
    if (look.qihai > 0)
        m_copy->huoyueduModule()->ChangeHuoyueduFxID(look.qihai);
    if (look.jianpo > 0)
        m_copy->jianpoModule()->ChangeJianpoFxID(look.jianpo);
    if (look.lianpu > 0)
        m_copy->AddAttachFx(look.lianpu);
    // The modules have had their turn by now, and the pivot is hung on the body that the copy then
    // has.
    PlaceCopy();
    ResetPivot();
}

void UIWardrobeSceneBg::PlaceCopy() {
    if (!m_isRealScene) {
        PutOnStand();
        return;
    }
    // Not tested here, because both creators reach Dress only after they have found the user.
    const UserEntity& user = *FindUser();
    m_copy->ForceSetPostion(user.position());
    m_copy->SetRotation(user.rotation());
    if (const auto& body = m_copy->entityDisplay().ActorInstance()) {
        body->SetRotation(user.rotation());
        body->DisableControllerBound();
    }
}

// The copy is no child of the stand but only takes over its place and rotation, so this has to run
// again whenever the stand has moved.
void UIWardrobeSceneBg::PutOnStand() {
    if (!m_copy || !m_playerStand)
        return;
    m_copy->ForceSetPostion(m_playerStand->Position());
    m_copy->SetRotation(m_playerStand->Rotation());
    if (const auto body = m_copy->curInstance())
        body->SetRotation(m_playerStand->Rotation());
}

void UIWardrobeSceneBg::ReleasePlayerEntity() {
    // m_copy is emptied before the removal, so whatever runs meanwhile already finds no copy; the
    // local Ref keeps the entity until the end.
    if (const Ref<WardrobePlayerEntity> copy = std::exchange(m_copy, nullptr))
        EntityManager::GetInstance().RemoveEntity(copy->entityID());
}

// One pivot serves all bodies: it is made when first needed and then hung below the current body,
// at height 1.77 in that body's own coordinates. Without a body the orbit camera keeps its former
// target.
void UIWardrobeSceneBg::ResetPivot() {
    const auto body = m_copy ? m_copy->curInstance() : Ref<Common::ActorInstance>();
    if (!body)
        return;
    if (!m_pivot)
        m_pivot = Object::Create("pivot");
    m_pivot->GetTransform().SetParent(&body->GetTransform());
    m_pivot->GetTransform().SetLocalPlace(PivotPlace, NoRotation);
    if (m_orbit)
        m_orbit->SetTargetPivot(m_pivot->GetTransform());
}

void UIWardrobeSceneBg::CreatePetInstance(std::int32_t petID, std::int32_t afxID) {
    ReleasePetInstance();
    // The copy counts before the user, so make it first if both are wanted. With neither there is
    // no pet, not even on the stage, where the owner's place isn't used.
    const BaseEntity* const owner = m_copy ? static_cast<BaseEntity*>(m_copy.Get()) : FindUser();
    const int layer = LayerUtils::UIScenetLayer;
    CompanionModels::Wish wish = PanelWish(layer, EFxType::EFx_UI, "stand");
    wish.priority = Common::EActorPriorityType::EActorPriority_Player;
    const auto pet = owner ? CompanionFigure<Common::Config::CfgPetSheet>(petID, wish) : std::optional<PanelFigure>();
    if (!pet || !pet->body)
        return;
    Common::CharacterInstance& body = *pet->body;
    m_pet.Take(pet->body, pet->missing);
    body.GetObject().SetLayer(layer);
    // In the world the pet gets the owner's place once and doesn't follow him; on the stage it
    // becomes a child of its stand and moves along with it.
    if (m_isRealScene) {
        Common::ActorManager::GetInstance().AddToRoot(pet->body);
        body.GetTransform().SetPosition(owner->position());
        body.SetRotation(owner->rotation());
    } else if (m_petStand) {
        body.GetTransform().SetParent(m_petStand.Get());
        body.GetTransform().SetLocalPlace(Vector3(0), NoRotation);
    }
    if (afxID > 0)
        AttachedFxManager::GetInstance().AddFxByAnimationID4ActorByID(afxID, pet->body, {EFxType::EFx_UI, layer});
    body.InitSimpleAniFsm(pet->animations);
}

void UIWardrobeSceneBg::OnWardrobeMountChange(std::int32_t mountID, bool silence) {
    if (!m_copy)
        return;
    m_copy->mountModule().SetRiding(mountID, {.isSilent = silence});
    // Riding can change which body is the current one, so the pivot has to move over to it.
    ResetPivot();
}

void UIWardrobeSceneBg::SetPlayerActive(bool isActive) {
    if (!m_copy)
        return;
    // The entity takes the opposite sense: SetPlayerActive(false) passes true here and false to
    // the body below.
    m_copy->OnChangeShowState(!isActive);
    if (const auto& body = m_copy->entityDisplay().ActorInstance())
        body->GetObject().SetActive(isActive);
    ResetPivot();
}

void UIWardrobeSceneBg::SetPlayerOffset(Vector3 offset) {
    const auto body = m_copy ? m_copy->curInstance() : Ref<Common::ActorInstance>();
    // Counted from the position of the entity, which stays as it is, and not from where the body
    // is now. Calls don't add up: an offset of (0, 1, 0) given twice still lifts the body by 1.
    if (body && m_playerStand)
        body->GetTransform().SetLocalPosition(m_copy->position() + offset);
}

void UIWardrobeSceneBg::SetPlayerForward(Vector3 angles) {
    if (!m_copy)
        return;
    m_copy->SetRotation(engine::Euler(angles));
    if (const auto body = m_copy->curInstance())
        body->GetTransform().SetLocalEulerAngles(angles);
}

void UIWardrobeSceneBg::SetPlayerRotate(const PanelFigure::Bound& bound) {
    const auto body = m_copy ? m_copy->entityDisplay().ActorInstance() : Ref<Common::ActorInstance>();
    if (!body)
        return;
    // The player's bound is set only along with the first ModelRotate; a later call with another
    // bound doesn't change it.
    if (!body->GetComponent<ModelRotate>())
        LetTurn(*body, bound);
    // While the copy rides, its own turning is off and the mount gets a ModelRotate instead, so a
    // finger turns the mount and not the rider upon it. This is settled at the time of the call,
    // so call it again after mounting or dismounting.
    body->GetComponent<ModelRotate>()->SetEnabled(!m_copy->isRiding());
    const Ref<Common::CharacterInstance> mount = m_copy->mountModule().mountInstance();
    if (m_copy->isRiding() && mount && !mount->GetComponent<ModelRotate>())
        LetTurn(*mount, bound);
}

void UIWardrobeSceneBg::SetPetRotate(const PanelFigure::Bound& bound) {
    if (m_pet.Get())
        LetTurn(*m_pet.Get(), bound);
}

void UIWardrobeSceneBg::SetCameraParam(std::int32_t cameraID, std::int32_t occu) {
    const auto* const record =
        OmbrinUISceneManager::GetInstance().GetCameraParams(ModleEntityType::Wardrobe, cameraID, occu);
    // Without a record, camera or stand for the player nothing moves, so stands and view always
    // change together.
    if (!m_camera || !m_playerStand || !record)
        return;
    PlaceNode(*m_playerStand, record->instancepos(), record->instancerot());
    // The copy must be set onto the moved stand by hand; a pet on the stage hangs below its stand
    // and needs no such step.
    PutOnStand();
    if (m_petStand)
        PlaceNode(*m_petStand, record->instancepos(), record->instancerot());
    PlaceCamera(*m_camera, *record);
}

void UIWardrobeSceneBg::Disabled() {
    // The pivot hangs below the copy's body, so it goes before the copy. With m_pivot empty,
    // ResetPivot makes a new one next time.
    if (const Ref<Object> pivot = std::exchange(m_pivot, nullptr))
        pivot->Destroy();
    CustomManager::GetInstance().EnterState(CustomManager::EInputState::Enable);
    OmbrinUISceneManager::GetInstance().ShowFog(false);
    ReleasePlayerEntity();
    ReleasePetInstance();
}

void UIWardrobeSceneBg::Destroyed() {
    // After Disabled both calls find nothing left to release; they matter if a copy or pet was
    // made since.
    ReleasePlayerEntity();
    ReleasePetInstance();
}

}

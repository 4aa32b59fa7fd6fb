/*
 * Puts figures on the stages behind panels and moves them as camera records say. UISceneBg looks
 * up its children in OnStart and keeps one figure and one mount; while there is a mount, the
 * figure is attached to it instead of standing on the node. UIMultipleSceneBg gathers a list of
 * places and remembers the one filled last, because a record moves that one alone. Figures must
 * come after OnStart, since without a node UISceneBg takes none.
 */
#include "client/ui/game/scenes/UISceneBg.h"

#include "client/characters/actors/CharacterInstance.h"
#include "client/characters/effects/AttachedFxManager.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/Utils.h"
#include "client/ui/game/figures/PanelFigure.h"
#include "client/ui/game/scenes/SceneCamera.h"
#include "engine/frame/Clock.h"
#include "schema/config/mount.pb.h"

namespace Ombrin {

using Common::AttachedFxManager;
using Common::EFxType;
using Common::Config::CfgMountSheet;
using Common::Config::CfgUISceneCameraInfo;
using engine::Ref;
using engine::Transform;
using engine::Vector3;

namespace {

template <class T>
Ref<T> Child(const engine::Component& scene, std::string_view path) {
    // A path that leads nowhere gives an empty Ref, and the callers test for it; so a stage may
    // lack the child.
    const Ref<Transform> child = scene.GetTransform().Find(path);
    return child ? child->GetComponent<T>() : Ref<T>();
}

}

void UISceneBg::Fields(engine::FieldList& fields) {
    fields.Add("m_AnimatorUpdate", &UISceneBg::m_AnimatorUpdate);
}

void UISceneBg::OnStart() {
    m_node = GetTransform().Find("instance");
    m_mirror = GetTransform().Find("instance/mirror_1");
    m_camera = Child<engine::Camera>(*this, "Camera");
    m_effect = Child<UIFxController>(*this, "effect");
    if (m_AnimatorUpdate)
        m_AnimatorUpdate->Evaluate(engine::Clock::FrameTime());
}

void UISceneBg::AttachParentNode(const Actor& figure, const Packages& miniResList) {
    if (!figure || !m_node)
        return;
    figure->GetTransform().SetParent(m_node.Get());
    m_model.Take(figure, miniResList);
}

void UISceneBg::SetInstancePos(const CfgUISceneCameraInfo& cameraParams) {
    // Node and camera move together or not at all; the effect is optional.
    if (!m_node || !m_camera)
        return;
    PlaceNode(*m_node, cameraParams.instancepos(), cameraParams.instancerot());
    PlaceCamera(*m_camera, cameraParams);
    if (m_effect)
        m_effect->GetTransform().SetLocalPosition(Utils::Str2Vec3(cameraParams.effectpos()));
}

void UISceneBg::DestroyEntityObj() {
    // The mount goes first: ClearMount has to take the rider off it, and finds him through
    // m_model, which must still be filled.
    ClearMount();
    if (!m_model.Get())
        return;
    m_model.Clear();
    if (m_effect)
        m_effect->Stop();
}

void UISceneBg::InstanceAnim(bool effectStatue, const std::string& anim) {
    if (!m_model.Get())
        return;
    // The figure is shown in either case; effectStatue decides only whether the animation plays.
    m_model.Get()->GetObject().SetActive(true);
    if (effectStatue)
        PlayInstanceAnim(anim);
}

void UISceneBg::PlayInstanceAnim(const std::string& anim) {
    if (m_model.Get())
        m_model.Get()->PlayAnimation(anim);
}

void UISceneBg::SetWeaponGray(float gray) {
    // A figure that is no CharacterInstance gives none here, and the call is ignored.
    if (const auto character = m_model.Get().As<Common::CharacterInstance>())
        character->SetWeaponGray(gray);
}

void UISceneBg::SetMirrorStatus(bool showactive) {
    if (m_mirror)
        m_mirror->GetObject().SetActive(showactive);
}

void UISceneBg::PlayAddFxByAnimationID4ActorByID(int fxID, bool play_audio) {
    if (m_model.Get())
        AttachedFxManager::GetInstance().AddFxByAnimationID4ActorByID(
            fxID, m_model.Get(),
            {.type = EFxType::EFx_User, .layer = LayerUtils::UIScenetLayer, .hasSounds = play_audio});
}

void UISceneBg::ShowActiveEffect(const std::string& effect) {
    if (!m_effect)
        return;
    m_effect->Stop();
    m_effect->Play(effect);
}

void UISceneBg::ClearMount() {
    const Actor& mount = m_mount.Get();
    if (!mount)
        return;
    if (const Actor& rider = m_model.Get()) {
        // The rider is taken off and set back to the origin of the node before m_mount lets go of
        // the mount, so he stands on the stage again as he did without it.
        mount->UnattachInstance(rider);
        rider->GetTransform().SetParent(m_node.Get());
        rider->GetTransform().SetLocalPlace(Vector3(0), engine::NoRotation);
    }
    m_mount.Clear();
}

void UISceneBg::SetPlayerMountId(std::int32_t mount_id, Vector3 localPos, Vector3 localEuler) {
    // The former mount goes whatever comes next, so an id that yields no mount simply leaves the
    // figure on foot.
    ClearMount();
    const auto* const sheet = Common::FindSheet<CfgMountSheet>(mount_id);
    const auto mount =
        m_node ? CompanionFigure<CfgMountSheet>(mount_id, PanelWish(LayerUtils::UIScenetLayer, EFxType::EFx_UI))
               : std::nullopt;
    if (!mount || !mount->body)
        return;
    const int layer = LayerUtils::UIScenetLayer;
    mount->body->GetObject().SetLayer(layer);
    mount->body->GetTransform().SetParent(m_node.Get());
    mount->body->GetTransform().SetLocalPlace(localPos, engine::Euler(localEuler));
    m_mount.Take(mount->body, mount->missing);
    const auto& client = sheet->client_info();
    AttachedFxManager::GetInstance().AddFxByAnimationID4ActorByID(client.attach_fx_id(), mount->body,
                                                                  {EFxType::EFx_UI, layer});
    // Comes last, when the mount already has its layer, its parent and its place; the rider then
    // joins a mount that stands where it should.
    mount->body->AttachActorInstance(m_model.Get(), client.mount_stickbone(),
                                     {.bone = client.creature_stickbone(), .isImmediate = true});
}

void UISceneBg::SetPlayerMountAni(const std::string& ani) {
    if (m_mount.Get() && !ani.empty())
        m_mount.Get()->PlayAnimation(ani);
}

void UIMultipleSceneBg::OnStart() {
    FindPlaces(GetTransform());
    if (const Ref<engine::Camera> camera = Child<engine::Camera>(*this, "Camera"))
        FitToScreen(*camera);
}

// A parent comes before its children and the search goes on below a place too: "instance_a" with a
// child "instance_b", followed by a sibling "instance_c", gives the places 0, 1 and 2. Renaming or
// moving objects in the scene therefore shifts the indices that callers use.
void UIMultipleSceneBg::FindPlaces(Transform& below) {
    if (below.GetObject().Name().find("instance") != std::string::npos)
        m_places.Add(below);
    for (const Ref<Transform>& child : below.Children())
        FindPlaces(*child);
}

void UIMultipleSceneBg::AttachParentNodeByIndex(const Actor& figure, int index, const Packages& miniResList) {
    m_places.Take(index, figure, miniResList);
    // No figure, or an index without a place, leaves the former index, so SetInstancePos still
    // moves the place that was really filled.
    if (figure && m_places.NodeAt(index))
        m_curIndex = index;
}

void UIMultipleSceneBg::SetInstancePos(const CfgUISceneCameraInfo& cameraParams) {
    const Ref<Transform> node = m_places.NodeAt(m_curIndex);
    for (const auto& place : cameraParams.multiple()) {
        // If place 1 was filled last and the record has entries for 0 and 1, only the entry for 1
        // is used. The camera stays as OnStart fitted it.
        if (node && place.index() == m_curIndex)
            PlaceNode(*node, place.instancepos(), place.instancerot());
    }
}

}

/*
 * Switches what the game camera draws and carries: layers, shadows, caustics, gyro, and the
 * special camera that stands in for it. The reasons for hiding the world are kept in a set, and
 * ApplyLayers turns them into the camera's mask. BeginXpTran puts a camera on a body and turns the
 * rig off, and EndXpTran undoes both, whether it is called directly or by SpecialCamera when that
 * is destroyed. Caustics come from a loaded bundle or, failing that, from a built-in template, and
 * both ways end in PlaceCaustics.
 */
#include "client/characters/shadows/ShadowRender.h"
#include "client/resources/loading/ResourceConst.h"
#include "client/resources/typed/SharedLoad.h"
#include "client/world/base/EntitiesForWorld.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/camera/SpecialCamera.h"
#include "engine/assets/Resources.h"

// What the game camera shows, and what takes its place.
namespace Ombrin {

using engine::ObjectTemplate;
using engine::Ref;
using engine::Transform;

// Empty while there is no camera, so callers have to check before they use the direction.
std::optional<engine::Vector3> CameraControl::ViewDirection() {
    if (!s_Instance || !s_Instance->m_mainCamera)
        return {};
    return s_Instance->m_mainCamera->GetTransform().Forward();
}

Ref<ShadowRender> CameraControl::ShadowOfPlayer() {
    if (!s_Instance || !s_Instance->m_mainCamera)
        return {};
    return s_Instance->m_mainCamera->GetObject().GetComponent<ShadowRender>();
}

void CameraControl::SetCameraActive(bool active) {
    if (m_mainCamera)
        m_mainCamera->SetEnabled(active);
}

void CameraControl::HideWorld(EWorldHider reason, bool hide) {
    // A reason counts once however often it is given, and the world stays hidden until the last
    // one is taken back.
    if (hide)
        m_hiders.insert(reason);
    else
        m_hiders.erase(reason);
    ApplyLayers();
}

void CameraControl::ShowWorld() {
    m_hiders.clear();
    // This also drops any narrower choice of layers, not just the reasons for hiding.
    m_layers = engine::LayerMask::All();
    ApplyLayers();
}

void CameraControl::ApplyLayers() {
    if (m_mainCamera)
        m_mainCamera->layers = m_hiders.empty() ? m_layers : engine::LayerMask();
}

void CameraControl::SetCameraFarClipPlane(float value) {
    if (m_mainCamera)
        m_mainCamera->farPlane = value;
}

void CameraControl::InitDummyCameraSetting() {
    m_dummyCameraObj = engine::Object::Find("DummyCamera");
    if (m_dummyCameraObj)
        SetCameraActive(false);
}

void CameraControl::SetDunmmyCameraActive(bool active) {
    if (!m_dummyCameraObj)
        m_dummyCameraObj = engine::Object::Find("DummyCamera");
    if (m_dummyCameraObj)
        m_dummyCameraObj->SetActive(active);
}

void CameraControl::BeginXpTran(const std::string& camer_name, int attach_type) {
    using Body = EntitiesForWorld::Body;
    // Ends an earlier special camera first, so that there is one at most. It also leaves the rig
    // active if the body or the template turns out to be missing below.
    EndXpTran();
    const Body wanted = attach_type == 1 ? Body::Pet : attach_type == 2 ? Body::Mount : Body::Player;
    Transform* const body = EntitiesForWorld::Get().BodyOf(wanted);
    const auto camera = engine::Resources::Load<ObjectTemplate>("Camera/" + camer_name);
    if (!body || !camera)
        return;
    xpCamera = camera->Copy(body);
    // It goes with the body, whatever happens to that.
    xpCamera->AddComponent<SpecialCamera>();
    GetObject().SetActive(false);
}

void CameraControl::EndXpTran() {
    // The member is emptied before the object is destroyed. Destroying it leads to
    // SpecialCamera::Destroyed, which calls this method again, and that inner call must find
    // nothing left to destroy.
    if (const Ref<engine::Object> special = std::exchange(xpCamera, {}))
        special->DestroyNow();
    GetObject().SetActive(true);
}

void SpecialCamera::Destroyed() {
    if (CameraControl* const camera = CameraControl::Instance())
        camera->EndXpTran();
}

void CameraControl::LoadCaustics() {
    using namespace Common::Resource;
    const auto loaded = [this](AssetResource& resource) {
        if (resource.isInvalid())
            PlaceBuiltInCaustics();
        else if (const Ref<engine::Object> caustics = resource.Instantiate<engine::Object>())
            PlaceCaustics(caustics);
    };
    // The kept task also tells EnableCaustics that a load was begun, so that it does not place the
    // built-in ones as well.
    m_causticsTask = StartLoading(std::string(ResourceConst::CausticsFile), EBundleType::EBundle_Caustics,
                                  EAssetType::EAsset_Default, engine::Bind(this, loaded));
}

void CameraControl::PlaceCaustics(const Ref<engine::Object>& caustics) {
    m_caustics = caustics;
    Transform& rig = GetTransform();
    caustics->GetTransform().SetParent(rig.ChildCount() > 0 ? &rig.Child(0) : &rig, engine::Keep::LocalPlace);
    // The wish may have changed while the file was loading; EnableCaustics stores it even when
    // there is nothing to switch yet.
    caustics->SetActive(m_enableCaustics);
}

void CameraControl::PlaceBuiltInCaustics() {
    if (const auto caustics = engine::Resources::Load<ObjectTemplate>("common/caustics"))
        PlaceCaustics(caustics->Copy());
}

void CameraControl::EnableCaustics(bool active) {
    m_enableCaustics = active;
    if (!m_caustics && !m_causticsTask)
        PlaceBuiltInCaustics();
    if (m_caustics)
        m_caustics->SetActive(active);
}

void CameraControl::DrawShadows(bool active) {
    if (const Ref<ShadowRender> shadows = ShadowOfPlayer())
        shadows->SetRenderingActive(active);
}

void CameraControl::EnableShadows(bool enabled) {
    if (const Ref<ShadowRender> shadows = ShadowOfPlayer())
        shadows->SetEnabled(enabled);
}

void CameraControl::EnableGyro(bool active) {
    if (!m_gyro)
        return;
    m_gyro->SetEnabled(active);
    // A gyro that is switched off no longer moves its object, so the last tilt would stay without
    // this.
    if (!active)
        m_gyro->GetTransform().SetLocalRotation(engine::NoRotation);
}

}

/*
 * Films a figure with a camera of its own that draws into a texture. InitAvatar starts the
 * particles of the figure and makes the camera, then turns the figure and sets camera, shadow and
 * light by the record; without a record it stops after the camera. The camera has to come first,
 * since the later steps use it without a test. Camera, texture, light and shadow panel are kept
 * for the next figure until Clear lets them go.
 */
#include "client/ui/game/avatars/Avatar.h"

#include "client/config/RecordViews.h"
#include "engine/assets/ObjectTemplate.h"
#include "engine/assets/Resources.h"
#include "engine/particles/ParticleSystem.h"

namespace Ombrin::Common {

using namespace Config;
using engine::LayerMask;
using engine::Object;
using engine::Ref;
using engine::Vector3;

namespace {

// Null when the record has no entry for this target and kind of camera, even if it has one for the
// other kind. PlaceCamera then takes a view of its own.
const CfgCameraRenderInfo* CameraRecord(const CfgAvatarInfo& record, ERenderTargetType target, ECameraType camera) {
    const bool isFlat = camera == ECameraType::Orthographic;
    // Protobuf returns a default message for a field that is not set, so only the has flags tell a
    // missing entry from a real one.
    const auto choose = [isFlat](bool hasFlat, const CfgCameraRenderInfo& flat, bool hasDeep,
                                 const CfgCameraRenderInfo& deep) -> const CfgCameraRenderInfo* {
        if (isFlat)
            return hasFlat ? &flat : nullptr;
        return hasDeep ? &deep : nullptr;
    };
    switch (target) {
    case ERenderTargetType::EHeadRenderTarget:
        return choose(record.has_headorthographiccamera(), record.headorthographiccamera(),
                      record.has_headperspectivecamera(), record.headperspectivecamera());
    case ERenderTargetType::EHalfRenderTarget:
        return choose(record.has_halforthographiccamera(), record.halforthographiccamera(),
                      record.has_halfperspectivecamera(), record.halfperspectivecamera());
    // Any other target counts as the full figure.
    default:
        return choose(record.has_fullorthographiccamera(), record.fullorthographiccamera(),
                      record.has_fullperspectivecamera(), record.fullperspectivecamera());
    }
}

}

void Avatar::InitAvatar(Object& figure, const CfgAvatarInfo* record, const View& view) {
    for (const auto& particles : figure.GetComponentsInChildren<engine::ParticleSystem>())
        particles->Play();
    MakeCamera(view);
    if (!record)
        return;
    const bool isFlat = view.camera == ECameraType::Orthographic;
    // The figure turns before the camera is placed, because the view without a camera entry
    // depends on where it faces.
    if (isFlat ? record->has_modelorthographiccamera() : record->has_modelperspectivecamera())
        figure.GetTransform().SetLocalEulerAngles(
            rot(isFlat ? record->modelorthographiccamera() : record->modelperspectivecamera()));
    PlaceCamera(figure, CameraRecord(*record, view.target, view.camera), view.camera);
    if (record->isopenshadow())
        OpenShadow(figure, *record);
    if (record->isopenlight())
        SetLight(*record, view);
}

void Avatar::MakeCamera(const View& view) {
    if (!m_camera) {
        const auto content = engine::Resources::Load<engine::ObjectTemplate>("Camera/avatar_camera");
        const Ref<Object> object = content ? content->Copy(view.parent) : Object::Create("", view.parent);
        object->SetName("FullAvatarCam" + std::to_string(view.index));
        m_camera = object->GetOrAddComponent<engine::Camera>();
        m_camera->clearMode = engine::ClearMode::Colour;
        // No opacity, so that the texture stays transparent around the figure.
        m_camera->clearColour = {0, 0, 0, 0};
        m_camera->order = 1;
        // Projection and size stand only when InitAvatar has no record; otherwise PlaceCamera
        // chooses them anew.
        m_camera->isOrthographic = true;
        m_camera->aspect = 1;
        m_camera->orthographicSize = 0.85f;
        m_camera->nearPlane = 0.3f;
        m_camera->farPlane = 100;
        m_camera->allowsHdr = m_camera->allowsSamples = false;
    }
    // Set anew in each call, which also takes away the shadow layer that OpenShadow added for a
    // former figure.
    m_camera->layers = LayerMask::Of(view.layer);
    // The texture keeps the size of the first view. Another width or height takes effect only
    // after Clear.
    if (!m_texture) {
        // With fewer bits the eyes sink into the face, which is hardly a millimetre behind them.
        constexpr int DepthBits = 24;
        m_texture = engine::MakeAsset<engine::RenderTexture>(
            engine::TargetShape{.width = view.width, .height = view.height, .depthBits = DepthBits});
        m_texture->SetName("XjRenderTexture" + std::to_string(view.index));
    }
    m_camera->target = m_texture;
}

void Avatar::PlaceCamera(Object& figure, const CfgCameraRenderInfo* record, ECameraType type) {
    engine::Transform& place = m_camera->GetTransform();
    if (!record) {
        // Close before its face.
        const engine::Transform& at = figure.GetTransform();
        // A figure at the origin that faces {0, 0, 1} gets its camera at {0, 0, 2}, looking back
        // at it.
        place.SetPosition(at.Position() + at.Forward() * 2.0f);
        place.LookAt(at.Position());
        m_camera->isOrthographic = true;
        m_camera->orthographicSize = 0.5f;
        return;
    }
    // The offset runs along the axes of the world and does not turn with the figure, while the
    // angles are relative to the parent of the camera.
    place.SetPosition(figure.GetTransform().Position() + pos(*record));
    place.SetLocalEulerAngles(rot(*record));
    // The one param has two meanings: the size of an orthographic view, or the field of view of a
    // perspective one. The other value keeps what it had.
    m_camera->isOrthographic = type == ECameraType::Orthographic;
    (m_camera->isOrthographic ? m_camera->orthographicSize : m_camera->fieldOfView) = record->param();
}

void Avatar::SetLight(const CfgAvatarInfo& record, const View& view) {
    if (!m_light)
        m_light = Object::Create("MainAvatarLight", view.parent)->AddComponent<engine::Light>();
    const engine::Colour8 colour = lightColor(record);
    m_light->colour = {static_cast<float>(colour.r), static_cast<float>(colour.g), static_cast<float>(colour.b),
                       static_cast<float>(colour.a)};
    m_light->layers = LayerMask::Of(view.layer);
    m_light->intensity = record.intensity();
    m_light->bounceIntensity = record.bounceintensity();
    m_light->GetTransform().SetLocalEulerAngles(lightDir(record));
}

void Avatar::OpenShadow(Object& figure, const CfgAvatarInfo& record) {
    // If the panel cannot be loaded the shadow is still set up without it, and the next call tries
    // again.
    if (!m_shadowPanel) {
        if (const auto panel = engine::Resources::Load<engine::ObjectTemplate>("ShadowPanel"))
            m_shadowPanel = panel->Copy();
    }
    if (m_shadowPanel) {
        // Beside the figure and not below it, so that the panel shares its position but not its
        // rotation.
        m_shadowPanel->GetTransform().SetParent(figure.GetTransform().Parent());
        m_shadowPanel->GetTransform().SetLocalPlace(figure.GetTransform().LocalPosition(), engine::NoRotation);
    }
    // Until now the camera sees only the layer of the view, and would leave out what lies on the
    // shadow layer.
    m_camera->layers = m_camera->layers | LayerMask::Of(engine::Layers::Number("UI_Shadow"));
    Ref<ShadowRender> shadow = m_camera->GetComponent<ShadowRender>();
    // The quality is set once, when the component is made; direction and figure are given anew
    // each time.
    if (!shadow) {
        shadow = m_camera->AddComponent<ShadowRender>();
        shadow->setUIShadowQuality();
    }
    shadow->lightDirection = shadow_lightDir(record);
    shadow->OpenShadow(figure.GetTransform());
}

// The figure itself is not touched and stays with the caller. The shadow panel needs its own call,
// as it hangs beside the figure and not below the camera.
void Avatar::Clear() {
    if (m_camera)
        m_camera->GetObject().Destroy();
    if (m_light)
        m_light->GetObject().Destroy();
    if (m_shadowPanel)
        m_shadowPanel->Destroy();
    if (m_texture)
        m_texture->Release();
    // The empty references are what makes the next InitAvatar build each part again.
    m_camera = nullptr;
    m_light = nullptr;
    m_shadowPanel = nullptr;
    m_texture = nullptr;
}

}

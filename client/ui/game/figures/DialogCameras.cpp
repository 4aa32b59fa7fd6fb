/*
 * Switches the finishing of a conversation's picture on for one camera of two, or for neither, and
 * takes it off both when disabled. A separate component widens a camera's view by the scale of the
 * interface.
 */
#include "client/ui/game/figures/DialogCameras.h"

#include "client/characters/graphics/GraphicToggleSetting.h"
#include "client/ui/framework/widgets/layout/AutoUIScale.h"

namespace Ombrin {

void DialogCameraPost::Pair::Set(bool isFinished) const {
    const engine::Ref<GraphicToggleSetting> settings = GraphicToggleSetting::instance();
    // Null both for the camera that isn't chosen and without settings; HDR and the effects then go
    // off together.
    const engine::Ref<engine::PostProfile> profile = isFinished && settings ? settings->GetCurProfile() : nullptr;
    if (camera)
        camera->allowsHdr = profile && settings->s_enable_bloom;
    if (!post)
        return;
    post->profile = profile;
    post->SetEnabled(static_cast<bool>(profile));
}

void DialogCameraPost::Pair::Fields(engine::FieldList& fields) {
    fields.Add("camera", &Pair::camera);
    fields.Add("post", &Pair::post);
}

void DialogCameraPost::Enabled() {
    const engine::Ref<GraphicToggleSetting> settings = GraphicToggleSetting::instance();
    // Read when enabled, so a later change counts from the next time.
    const bool isSmoothed = settings && settings->s_anti > 0;
    m_creature.Set(mUseCameraPost && !isSmoothed);
    m_background.Set(mUseCameraPost && isSmoothed);
}

void DialogCameraPost::Disabled() {
    m_creature.Set(false);
    m_background.Set(false);
}

void DialogCameraPost::Fields(engine::FieldList& fields) {
    fields.Add("creature", &DialogCameraPost::m_creature);
    fields.Add("background", &DialogCameraPost::m_background);
}

void NonstaCamSca::Started() {
    if (!m_camera)
        m_camera = GetComponent<engine::Camera>();
    if (!m_camera)
        return;
    // Multiplies the camera's own values: 60 degrees at a scale of 1.2 become 72.
    m_camera->fieldOfView *= AutoUIScale::s_HeightScale;
    m_camera->orthographicSize *= AutoUIScale::s_HeightScale;
}

}

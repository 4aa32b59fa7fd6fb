/*
 * Runs a timed screen effect between two scenes. ShowCameraFilterPackDrawingPaper3 stores the
 * transition and switches both effects on. UpdateTransition then raises the drawing, after it the
 * blur, and lowers them in the opposite order. At the end HideCameraFilterPackDrawingPaper3
 * switches the effects off, brings the interface back and calls the stored action. The stage is
 * kept in m_transition and in the effects' own values.
 */
#include "client/world/base/GameForWorld.h"
#include "client/world/camera/CameraControl.h"
#include "engine/effects/Blur.h"
#include "engine/effects/PencilDrawing.h"

// Between two scenes that look the same the picture turns into a pencil drawing, blurs, and comes back.
namespace Ombrin {

void CameraControl::ShowCameraFilterPackDrawingPaper3(float peak, float duration, engine::Delegate<void()> action) {
    if (!drawingPaper3 || !blurRadial)
        return;
    m_transition = {true, false, peak, duration / 2, duration / 2, std::move(action)};
    GameForWorld::Get().ShowInterface(false);
    drawingPaper3->pencilSize = 0.0005f;
    drawingPaper3->pencilCorrection = 1;
    drawingPaper3->fadeWithPicture = 0;
    blurRadial->intensity = 0;
    blurRadial->centreX = blurRadial->centreY = 0.5f;
    drawingPaper3->SetEnabled(true);
    blurRadial->SetEnabled(true);
}

void CameraControl::UpdateTransition(float time) {
    if (!m_transition.isRunning || !drawingPaper3 || !blurRadial)
        return;
    // With a peak of 0.8, 0.5 seconds and a step of 0.1, the drawing gains 0.16 and reaches its
    // peak after five steps.
    const float drawn = m_transition.peak * time / m_transition.seconds;
    const float blurred = 0.5f * time / m_transition.blur;
    float& drawing = drawingPaper3->fadeWithPicture;
    float& blur = blurRadial->intensity;
    if (!m_transition.isComingBack) {
        if (drawing < m_transition.peak) {
            drawing = std::min(drawing + drawn, m_transition.peak);
            return;
        }
        blur = std::min(blur + blurred, m_transition.blur);
        m_transition.isComingBack = blur >= m_transition.blur;
    } else if (blur > 0) {
        blur = std::max(blur - blurred, 0.0f);
    } else {
        drawing = std::max(drawing - drawn, 0.0f);
        if (drawing <= 0)
            HideCameraFilterPackDrawingPaper3();
    }
}

void CameraControl::HideCameraFilterPackDrawingPaper3() {
    if (!m_transition.isRunning)
        return;
    // The state is emptied before the action runs, so a transition that the action starts is not
    // wiped afterwards.
    const engine::Delegate<void()> ended = std::exchange(m_transition, {}).ended;
    GameForWorld::Get().ShowInterface(true);
    if (drawingPaper3)
        drawingPaper3->SetEnabled(false);
    if (blurRadial)
        blurRadial->SetEnabled(false);
    ended();
}

}

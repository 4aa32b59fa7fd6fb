#include "client/ui/game/scenes/SceneCamera.h"

#include "client/characters/graphics/GraphicToggleSetting.h"
#include "client/core/utilities/Utils.h"
#include "client/ui/framework/widgets/layout/AutoUIScale.h"

namespace Ombrin {

void FitToScreen(engine::Camera& camera) {
    camera.fieldOfView *= AutoUIScale::s_HeightScale;
    camera.orthographicSize *= AutoUIScale::s_HeightScale;
}

void PlaceCamera(engine::Camera& camera, const Common::Config::CfgUISceneCameraInfo& record) {
    camera.isOrthographic = record.projection();
    if (record.projection())
        camera.orthographicSize = record.size() * AutoUIScale::s_HeightScale;
    else
        camera.fieldOfView = static_cast<float>(record.cameraview()) * AutoUIScale::s_HeightScale;
    PlaceNode(camera.GetTransform(), record.camerapos(), record.camerarot());
    if (const auto finish = camera.GetComponent<engine::PostProcessing>()) {
        const auto settings = GraphicToggleSetting::instance();
        finish->SetEnabled(!record.is_hide_post_processing() && (!settings || settings->s_enablePost));
    }
}

void PlaceNode(engine::Transform& node, const std::string& position, const std::string& angles) {
    node.SetLocalPosition(Utils::Str2Vec3(position));
    node.SetRotation(engine::Euler(Utils::Str2Vec3(angles)));
}

}

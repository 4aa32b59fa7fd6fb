#pragma once

#include "engine/render/Camera.h"
#include "schema/config/ui_scene.pb.h"

// The cameras of interface scenes see as much on every screen: what stands in records, or in the scene itself, is for the
// height that the interface was drawn for.
namespace Ombrin {

void FitToScreen(engine::Camera& camera);
// As the record says, with its finish where the player wants that.
void PlaceCamera(engine::Camera& camera, const Common::Config::CfgUISceneCameraInfo& record);
// Texts are "[x,y,z]", angles degrees.
void PlaceNode(engine::Transform& node, const std::string& position, const std::string& angles);

}

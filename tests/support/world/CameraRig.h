/*
 * Builds the game camera from a package held in memory, and tells whether that camera shows the
 * world. MakeCameraRig copies the template and then fetches the control through its static
 * instance, which IsWorldSeen uses too.
 */
#pragma once

#include "client/world/camera/CameraControl.h"
#include "engine/assets/PackageFile.h"
#include "engine/assets/PackageStore.h"
#include "engine/assets/ObjectTemplate.h"

namespace Ombrin {

// The game camera, with some states.
inline CameraControl& MakeCameraRig() {
    const char* const states = R"({"type":"Ombrin.CameraStateInfoList","fields":{"states":[
        {"name":"Normal","right":0,"yaw":0,"pitch":30},
        {"name":"Normal_L","right":0,"yaw":0,"pitch":30,"distance":14},
        {"name":"High","right":0,"yaw":0,"pitch":30,"height":4}]}})";
    // ":states" refers to states.data in the same package, so the two entries have to keep
    // matching names. Both picture effects start disabled.
    const char* const rig = R"({"components":[{"type":"Ombrin.CameraControl","fields":{"states":":states"}}],
        "children":[{"name":"Shake","components":[{"type":"Ombrin.CameraShake"}],"children":[{"name":"Eye",
        "components":[{"type":"engine.Camera"},{"type":"Ombrin.CameraCollider"},
        {"type":"engine.PencilDrawing","enabled":false},{"type":"engine.RadialBlur","enabled":false}]}]}]})";
    const auto package = engine::PackageStore::OpenBytes(
        engine::MakePackage("rig.bundle", {{"rig.object", rig}, {"states.data", states}}));
    package->Load<engine::ObjectTemplate>("rig")->Copy();
    return *CameraControl::Instance();
}

// Looks at layer 0 of the main camera. A rig must exist, as the instance is not checked.
inline bool IsWorldSeen() {
    return CameraControl::Instance()->mainCamera()->layers.Has(0);
}

}

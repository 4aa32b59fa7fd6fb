/*
 * Passes a camera object's Camera component to the dialogue manager, which sets it up for an NPC
 * or for the user, or switches it on and off.
 */
#include "client/api/panels/PanelFunctions.h"
#include "client/ui/game/figures/DialogManager.h"

// Who speaks in a panel, before a camera of its own.
namespace Ombrin {

namespace {

using engine::Camera;
using engine::Object;

constexpr auto ShowNpc = [](Object& camera, int npc, float x, float y, float z, float pitch, float yaw, float roll) {
    DialogManager::GetInstance().InitNpcDialogCamera(camera.GetComponent<Camera>(), npc, {x, y, z}, {pitch, yaw, roll});
};
constexpr auto ShowUser = [](Object& camera, float x, float y, float z, float pitch, float yaw, float roll) {
    DialogManager::GetInstance().InitUserDialogCamera(camera.GetComponent<Camera>(), {x, y, z}, {pitch, yaw, roll});
};

}

PanelRows DialogueFunctions() {
    // Six zeros for the six trailing numbers of both set-up rows: position x, y, z, then pitch,
    // yaw and roll. Their count and order must match those arguments.
    const engine::ValueList itsOwnPlace{0.0, 0.0, 0.0, 0.0, 0.0, 0.0};
    return {
        {"SetNpcDialogCamera", OfPanel(ShowNpc), itsOwnPlace},
        {"SetUserDialogCamera", OfPanel(ShowUser), itsOwnPlace},
        {"SetDialogCameraActive", OfPanel([](Object& camera, bool active) {
             DialogManager::GetInstance().SetDialogCameraActive(camera.GetComponent<Camera>(), active);
         })},
    };
}

}

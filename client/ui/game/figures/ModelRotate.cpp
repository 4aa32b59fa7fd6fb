/*
 * Turns an object by the drag distance gathered during a frame, tells scripts of clicks, and seats
 * a chosen role on a turning stand. A role that is handed over before the stand exists waits in a
 * static slot until Created picks it up.
 */
#include "client/ui/game/figures/ModelRotate.h"

#include "client/core/base/ClientEventManager.h"

namespace Ombrin {

void TurnedByFingers::LateInFrame() {
    // The sum is reset as it is read, so a drag counts once. At speed 6, 20 pixels to the right
    // turn it by -12 degrees.
    if (const float moved = std::exchange(m_moved, 0.0f); moved != 0)
        GetTransform().Turn(engine::Up, -moved / 10 * speed);
}

void ModelRotate::OnPointerClick(engine::PointerEvent&) {
    Common::ClientEvent::ClientEventManager::RaiseInLua(Common::ClientEvent::CE_Show_Model);
}

void SelectRotateModel::AttachObj(const engine::Ref<engine::Transform>& role, const Common::RolePlace& place) {
    if (instance)
        instance->Take({role, place});
    else
        s_waiting = {role, place};
}

void SelectRotateModel::Created() {
    instance = *this;
    if (s_waiting.role)
        Take(std::exchange(s_waiting, {}));
}

void SelectRotateModel::Take(const Guest& guest) {
    // The stand's own turn is undone, or the new role would inherit it.
    GetTransform().SetLocalRotation(engine::NoRotation);
    // Created has already moved its guest out of this slot, so the guest being read here stays
    // whole.
    s_waiting = {};
    if (!guest.role)
        return;
    guest.role->SetParent(&GetTransform());
    guest.role->SetLocalPlace(guest.place.position, engine::Euler(guest.place.angles), guest.place.scale);
}

}

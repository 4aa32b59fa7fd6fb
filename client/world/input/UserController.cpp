/*
 * Translates the player's input into calls of its handlers. Moves from stick or keys are turned to
 * the camera's view and go to moveHandler. A new press looks for characters under it in Update,
 * while a tap on open ground goes to touchMoveHandler when there are no keys. It also keeps the
 * pivot that the camera follows, and its destructor undoes every subscription.
 */
#include "client/world/input/UserController.h"

#include "client/core/utilities/LayerUtils.h"
#include "client/world/base/EntitiesForWorld.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/input/CustomManager.h"
#include "client/world/input/PointerRay.h"

namespace Ombrin {

using engine::Ref;
using engine::Vector3;

namespace {

bool IsTouchMoveLayer(int layer) {
    return layer == LayerUtils::TerrainLayer || layer == LayerUtils::PointToObjectLayer ||
           layer == LayerUtils::Ref_PointToObjectLayer;
}

}

UserController::UserController() {
    CustomManager& input = CustomManager::GetInstance();
    input.BindMoveStart(engine::Bind<&UserController::On_JoystickMoveStart>(this));
    input.BindMove(engine::Bind<&UserController::On_JoystickMove>(this));
    input.BindMoveEnd(engine::Bind<&UserController::On_JoystickMoveEnd>(this));
    input.BindMountClick(engine::Bind<&UserController::On_JoystickClick>(this));
    engine::Gestures::Tapped().Add(engine::Bind<&UserController::OnTapped>(this));
}

UserController::~UserController() {
    CustomManager& input = CustomManager::GetInstance();
    // Mirrors the constructor; a binding left out here would still point to this object after its
    // end.
    input.UnBindMoveStart(engine::Bind<&UserController::On_JoystickMoveStart>(this));
    input.UnBindMove(engine::Bind<&UserController::On_JoystickMove>(this));
    input.UnBindMoveEnd(engine::Bind<&UserController::On_JoystickMoveEnd>(this));
    input.UnBindMountClick(engine::Bind<&UserController::On_JoystickClick>(this));
    engine::Gestures::Tapped().Remove(engine::Bind<&UserController::OnTapped>(this));
    // The camera lets go before the pivot is destroyed.
    CameraControl::Tell<&CameraControl::SetTarget>(Ref<engine::Transform>());
    if (m_pivot)
        m_pivot->Destroy();
}

void UserController::SetPivotTran(const Ref<engine::Transform>& body, float height) {
    if (!body)
        return;
    // The pivot is made once and moves along when the body changes; a null body leaves it where it
    // is.
    if (!m_pivot)
        m_pivot = engine::Object::Create("pivot");
    m_pivot->GetTransform().SetParent(body.Get(), engine::Keep::LocalPlace);
    // Set after the parent, as the height counts from the body's origin.
    m_pivot->GetTransform().SetLocalPlace({0, height, 0}, engine::NoRotation);
    CameraControl::Tell<&CameraControl::SetTarget>(Ref<engine::Transform>(&m_pivot->GetTransform()));
}

void UserController::Update() {
    const engine::Touch* const press = engine::Input::PointerPress();
    if (m_active && press && press->isNew && !PointerRay::BeganOnInterface(press->finger))
        Raycast(press->startPosition);
}

Vector3 UserController::DisposeResolution(Vector3 dir) {
    // Cuts each part to tenths, towards zero: (1, 0, 1) becomes 0.707 on both axes, then 7.07,
    // then 7, and ends as (0.7, 0, 0.7).
    const Vector3 direction = engine::Normalized(dir) * 10.0f;
    return Vector3(std::trunc(direction.x), std::trunc(direction.y), std::trunc(direction.z)) * 0.1f;
}

void UserController::On_JoystickMove(Vector3 dir) {
    const CameraControl* const camera = CameraControl::Instance();
    const engine::Quaternion view =
        camera && camera->mainCamera() ? camera->mainCamera()->GetTransform().Rotation() : engine::NoRotation;
    const Vector3 direction = view * DisposeResolution(dir);
    // Height is dropped after the turn, so a camera that looks down gives a shorter vector.
    moveHandler({direction.x, 0, direction.z});
}

void UserController::Raycast(engine::Vector2 place) const {
    const Common::KeyInput* const keys = CustomManager::GetInstance().mCustomKeyInput();
    if ((keys && !keys->active()) || CustomManager::GetInstance().IsResting())
        return;
    const std::vector<std::int32_t> characters = PointerRay::FindCharacters(place);
    if (!characters.empty())
        EntitiesForWorld::Get().ResolveTouch(characters);
}

void UserController::OnTapped(const engine::Gesture& tap) {
    // With a mouse a click does this.
    if (!m_active || CustomManager::GetInstance().mCustomKeyInput() || CustomManager::GetInstance().IsResting() ||
        PointerRay::BeganOnInterface(tap.finger))
        return;
    // All layers are asked, so that a wall in front of the terrain is the first hit and stops the
    // walk. Triggers are missing from these hits, hence the separate search for characters.
    const std::vector<engine::RayHit> hits = PointerRay::Cast(tap.position, engine::LayerMask::All());
    if (!hits.empty() && PointerRay::FindCharacters(tap.position).empty() &&
        IsTouchMoveLayer(hits.front().object->Layer()))
        touchMoveHandler(hits.front().point);
}

}

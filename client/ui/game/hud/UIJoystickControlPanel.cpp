/*
 * Turns the drag of a finger into walking or, in a flying dungeon, into steering left and right,
 * and handles the buttons for mount and flight. Each Stick scales the pixels of its HeldStick and
 * passes them through FloatingStick, which gives the offset from the base. For walking, the offset
 * waits in m_direction until EachFrame raises it through JoystickEvents; for flying, a direction
 * goes to FlyManager at once. OnStart records the resting places, which GoHome needs after a drag.
 */
#include "client/ui/game/hud/UIJoystickControlPanel.h"

#include "client/config/CurrentScene.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/MoveModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/ui/framework/widgets/layout/AutoUIScale.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/input/CustomManager.h"
#include "client/world/ways/FlyManager.h"
#include "engine/ui/Image.h"

namespace Ombrin {

using namespace Common::ClientEvent;
using engine::Object;
using engine::Ref;
using engine::Vector2;
using engine::Vector3;

namespace {

// Both sticks pass true when a drag begins and false when it ends; the two calls have to stay
// paired. There may be no camera.
void SetJoystickDrag(bool isDragged) {
    if (CameraControl* const camera = CameraControl::Instance())
        camera->SetJoystickDrag(isDragged);
}

bool IsFlyDungeon() {
    return CurrentScene().client().map_type() == Common::Config::EMap_FlyDungeon;
}

Vector2 PlaceOf(const engine::Transform& transform) {
    return Vector2(transform.LocalPosition());
}

}

// The base stands in a rectangle that begins in the lower left corner of the screen.
void UIJoystickControlPanel::Stick::Take(Vector2 pixels) {
    place.Take(pixels * AutoUIScale::s_UIScreenScale.Get());
    root->GetTransform().SetLocalPosition({place.base, 0});
}

// The base is read again after the move, so the root follows if place.Move has shifted it. The
// result is in scaled units, not in pixels.
Vector2 UIJoystickControlPanel::Stick::Move(Vector2 pixels) {
    const Vector2 offset = place.Move(pixels * AutoUIScale::s_UIScreenScale.Get(), reach);
    root->GetTransform().SetLocalPosition({place.base, 0});
    return offset;
}

void UIJoystickControlPanel::Stick::PlaceKnob(Vector2 offset) const {
    if (knob)
        knob->SetLocalPosition({knobRest + offset, 0});
}

void UIJoystickControlPanel::Stick::GoHome() {
    PlaceKnob(Vector2(0));
    root->GetTransform().SetLocalPosition({rootRest, 0});
}

void UIJoystickControlPanel::OnStart() {
    InitMoveStick();
    InitFlyStick();
    InitFlyEffect();
    m_skillFlySprite = Child<RivexSprite>("skill_fly");
    using Panel = UIJoystickControlPanel;
    BindTouches<Panel>({{"move/touch", &EventTriggerListener::onClick, &Panel::OnClick},
                        {"skill_fly", &EventTriggerListener::onClick, &Panel::OnSkillFly}});
}

void UIJoystickControlPanel::InitMoveStick() {
    m_move.root = Child("move");
    const Ref<Object> knob = ObjectCommonUtils::GetChild(m_move.root, "touch");
    // Take, Move and GoHome use root without a test. Leaving before the handlers are bound keeps a
    // drag from reaching them without one.
    if (!m_move.root || !knob)
        return;
    m_move.rootRest = PlaceOf(m_move.root->GetTransform());
    m_move.knob = knob->GetTransform();
    m_move.knobRest = PlaceOf(*m_move.knob);
    m_BgImage = knob->GetComponent<RivexSprite>();
    constexpr float ShareOfKnob = 0.8f;
    // An image with a preferred width of 100 gives a reach of 80; without an image the reach stays
    // 0.
    if (const auto image = knob->GetComponent<engine::Image>())
        m_move.reach = ShareOfKnob * image->PreferredSize(engine::Axis::Horizontal);
    m_move.finger.taken = engine::Bind<&UIJoystickControlPanel::OnBeginDrag>(this);
    m_move.finger.moved = engine::Bind<&UIJoystickControlPanel::OnDrag>(this);
    m_move.finger.released = engine::Bind<&UIJoystickControlPanel::OnEndDrag>(this);
    // Both objects are added, so that a drag can begin on the knob as well as beside it.
    m_move.finger.Add(m_move.root);
    m_move.finger.Add(knob);
}

void UIJoystickControlPanel::InitFlyStick() {
    m_fly.root = Child("fly_joycon");
    const Ref<Object> area = ObjectCommonUtils::GetChild(m_fly.root, "bg");
    if (!m_fly.root || !area)
        return;
    m_fly.rootRest = PlaceOf(m_fly.root->GetTransform());
    // Half the height of the area: 200 gives a reach of 100.
    if (const auto* const rect = engine::RectTransform::Of(&area->GetTransform()))
        m_fly.reach = rect->Size().y / 2;
    m_fly.knob = area->GetTransform().Find("touch");
    if (m_fly.knob)
        m_fly.knobRest = PlaceOf(*m_fly.knob);
    m_fly.finger.taken = engine::Bind<&UIJoystickControlPanel::OnFlyBeginDrag>(this);
    m_fly.finger.moved = engine::Bind<&UIJoystickControlPanel::OnFlyDrag>(this);
    m_fly.finger.released = engine::Bind<&UIJoystickControlPanel::OnFlyEndDrag>(this);
    m_fly.finger.Add(m_fly.root);
    m_fly.finger.Add(area);
    // Stays hidden until OnLoadSceneFinish finds a flying dungeon.
    m_fly.root->SetActive(false);
}

void UIJoystickControlPanel::InitFlyEffect() {
    const Ref<Object> effect = Child("skill_fly/fly_effect");
    if (!effect)
        return;
    m_flyEffect = effect->GetComponent<UIFxController>();
    m_flyEffectPath = effect->GetComponent<engine::TweenPath>();
    const engine::Transform* const window = GetTransform().Parent();
    const auto target = window ? window->Find("skillbar_panel/fly_target") : Ref<engine::Transform>();
    if (!m_flyEffectPath || !target)
        return;
    m_initFlyEffectPos = effect->GetTransform().Position();
    std::vector<Vector3>& way = m_flyEffectPath->waypoints;
    // The path gets its two ends here: waypoints a, b become start, a, b, target, in world
    // positions. A second run would add both ends again, so this must happen once.
    way.insert(way.begin(), m_initFlyEffectPos);
    way.push_back(target->Position());
}

void UIJoystickControlPanel::OnRegisterUIEvent() {
    using Panel = UIJoystickControlPanel;
    RegisterEvents<Panel>({{CE_SceneLoadFinished, &Panel::OnLoadSceneFinish},
                           {CE_FlyOpenStatus_Change, &Panel::OnFlyOpenStateRefresh},
                           {CE_MountOpenStatus_Change, &Panel::OnMountOpenStateRefresh},
                           {CE_FlyStatus_Change, &Panel::OnFlyStateChange},
                           {CE_Fly_Start, &Panel::PlayFlyUIEffect},
                           {CE_Swim_Change, &Panel::OnFlyStateChange}});
}

// Flight, mount and player may have changed before the panel is shown, so what depends on them is
// asked for anew.
void UIJoystickControlPanel::OnShow() {
    OnFlyOpenStateRefresh();
    OnMountOpenStateRefresh();
    OnFlyStateChange();
}

void UIJoystickControlPanel::OnClose() {
    // EachFrame goes on raising movement while the finger counts as held, so a closing panel has
    // to let go.
    m_move.finger.Release();
    m_fly.finger.Release();
}

void UIJoystickControlPanel::EachFrame() {
    // Raised in each frame of the hold, so a finger that rests away from the base keeps the player
    // moving. Up on the screen becomes depth: an offset of (3, 4) is sent as (3, 0, 4).
    if (m_move.finger.IsHeld())
        JoystickEvents::Get().moved.Raise({m_direction.x, 0, m_direction.y});
}

void UIJoystickControlPanel::OnBeginDrag(Vector2 place) {
    // OnEndDrag leaves the last direction in place. Without this reset EachFrame could send it
    // again before the first OnDrag of the new drag.
    m_direction = Vector2(0);
    SetJoystickDrag(true);
    JoystickEvents::Get().moveStarted.Raise();
    m_move.Take(place);
}

void UIJoystickControlPanel::OnDrag(Vector2 movement) {
    m_direction = m_move.Move(movement);
    // Only the knob's place is worked out with the reach here; m_direction keeps the offset as
    // Move returned it.
    m_move.PlaceKnob(FloatingStick::Knob(m_direction, m_move.reach));
}

void UIJoystickControlPanel::OnEndDrag(bool) {
    SetJoystickDrag(false);
    m_move.GoHome();
    JoystickEvents::Get().moveEnded.Raise();
}

void UIJoystickControlPanel::OnClick() {
    JoystickEvents::Get().mountClicked.Raise();
}

void UIJoystickControlPanel::OnFlyBeginDrag(Vector2 place) {
    SetJoystickDrag(true);
    m_fly.Take(place);
}

void UIJoystickControlPanel::OnFlyDrag(Vector2 movement) {
    const float aside = FloatingStick::Knob(m_fly.Move(movement), m_fly.reach).x;
    if (m_fly.knob)
        m_fly.knob->SetLocalPosition({m_fly.knobRest.x + aside, 0, 0});
    // Just the side counts, not the distance: -5 and -30 both give the negative of engine::Right.
    // At exactly 0 nothing is sent and the last direction stands.
    if (const float x = m_fly.knobRest.x + aside; x != 0)
        FlyManager::GetInstance().OnFlyDungeonDirChange(x > 0 ? engine::Right : -engine::Right);
}

void UIJoystickControlPanel::OnFlyEndDrag(bool) {
    SetJoystickDrag(false);
    m_fly.GoHome();
    // OnFlyDrag never sends a zero direction, so the end of the steering has to be told here.
    FlyManager::GetInstance().OnFlyDungeonDirChange(Vector3(0));
}

void UIJoystickControlPanel::OnSkillFly() {
    UserEntity* const user = FindUser();
    if (!user || !user->m_EnableManualOperation)
        return;
    user->SetManualFight();
    // Landing goes through the player's own move module, while taking off is sent as a request.
    // The icon is not changed here; it follows with CE_FlyStatus_Change.
    if (user->isFlying())
        user->moveModule().fly().OnFlyingDrop();
    else
        FlyMsgHandler::SendChangeFlyStateRequest(PBProto::EFlyState_Fly);
}

void UIJoystickControlPanel::OnFlyOpenStateRefresh() {
    // In a flying dungeon the button is hidden even when flight is open to the player.
    ObjectCommonUtils::SetActive(m_skillFlySprite, !IsFlyDungeon() && FlyManager::GetInstance().IsOpen());
}

void UIJoystickControlPanel::OnMountOpenStateRefresh() {
    if (m_BgImage)
        m_BgImage->SetSprite(CallLuaMethodManager::IsMountOpen() ? "hud_mountup" : "unmount");
}

void UIJoystickControlPanel::OnFlyStateChange() {
    const UserEntity* const user = FindUser();
    const auto& icons = FlyManager::GetInstance().GetFlyIconConf();
    // The picture tells what a press will do: a flying player sees the down icon, one on the
    // ground the up icon.
    if (user && m_skillFlySprite)
        m_skillFlySprite->SetSprite(user->isFlying() ? icons.down_icon() : icons.up_icon());
}

void UIJoystickControlPanel::PlayFlyUIEffect() {
    if (m_flyEffectPath && !m_flyEffectPath->waypoints.empty()) {
        // An earlier run leaves the object further along the path, so it is put back at the start
        // before the tween is renewed.
        m_flyEffectPath->GetTransform().SetPosition(m_initFlyEffectPos);
        m_flyEffectPath->Renew();
        m_flyEffectPath->Play();
    }
    const std::string& effect = FlyManager::GetInstance().GetFlyIconConf().fly_effect();
    if (m_flyEffect && !effect.empty())
        m_flyEffect->Play(effect);
}

void UIJoystickControlPanel::OnLoadSceneFinish() {
    // Both fingers are let go before the roots are swapped; otherwise a stick could vanish while
    // held and go on steering in the new scene.
    m_move.finger.Release();
    m_fly.finger.Release();
    const bool isFlyDungeon = IsFlyDungeon();
    ObjectCommonUtils::SetActive(m_fly.root, isFlyDungeon);
    ObjectCommonUtils::SetActive(m_move.root, !isFlyDungeon);
    // The button depends on the kind of map as well, so a new scene can change it without an event
    // about flight.
    OnFlyOpenStateRefresh();
}

}

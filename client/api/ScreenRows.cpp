#include "client/api/ApiTables.h"
#include "client/api/EntityLookup.h"
#include "client/characters/graphics/AdapterConfigManager.h"
#include "client/characters/graphics/DevicesLevel.h"
#include "client/ui/framework/binding/LuaPanels.h"
#include "client/ui/framework/panels/ScreenAdapterManager.h"
#include "client/ui/framework/widgets/RivexCamera.h"
#include "engine/input/Input.h"
#include "engine/ui/RectTransform.h"

namespace Ombrin {

using engine::Input;
using engine::RectTransform;
using engine::Ref;
using engine::Screen;
using engine::Vector2;
using engine::Vector3;

namespace {

using Numbers = std::optional<std::vector<float>>;

std::optional<Vector3> ToLocal(const RectTransform* rect, Vector3 screenPoint) {
    if (!rect || !RivexCamera::uiCamera)
        return {};
    return rect->ToLocal(RivexCamera::uiCamera->ScreenToWorld(screenPoint));
}

Numbers PointIn(int panelId, int rectId, int x, int y, int z) {
    const auto panel = LuaPanels::GetLuaBehaviourByID(panelId);
    const auto rect = panel ? panel->widgets.Get<RectTransform>(rectId) : Ref<RectTransform>();
    const auto point = ToLocal(rect.Get(), {x, y, z});
    return point ? std::vector{point->x, point->y, point->z} : Numbers();
}

Numbers PointerIn(int panelId, int rectId) {
    const Vector2 pointer = Input::PointerPosition();
    return PointIn(panelId, rectId, static_cast<int>(pointer.x), static_cast<int>(pointer.y), 0);
}

// Below and to the right of the pointer, and inside the canvas: for what pops up there.
Numbers PlaceAtPointer() {
    const Ref<engine::Object> canvas = engine::Object::Find("Canvas1");
    const auto* const rect = canvas ? RectTransform::Of(&canvas->GetTransform()) : nullptr;
    const auto point = ToLocal(rect, Vector3(Input::PointerPosition(), 0));
    if (!point)
        return {};
    constexpr float share = 1 / 11.0f, margin = 50;
    const Vector2 size = rect->Size();
    const float x = point->x + size.x * share, y = point->y - size.y * share;
    return std::vector{x > size.x / 2 ? size.x / 2 - margin : x, y < -size.y / 2 ? margin - size.y / 2 : y};
}

// Where the interface would have to stand to be over somebody's head.
constexpr auto PlaceOverHead = [](BaseEntity& entity) -> Numbers {
    const Ref<engine::Camera> world = engine::Camera::Main();
    if (!world || !RivexCamera::uiCamera)
        return {};
    const Vector3 place = RivexCamera::uiCamera->ScreenToWorld(world->WorldToScreen(entity.GetHeadPosition()));
    return std::vector{place.x, place.y, place.z};
};

std::tuple<int, int> GetScreenSize() {
    return {static_cast<int>(Screen::FullSize().x), static_cast<int>(Screen::FullSize().y)};
}

// As phones count: upright, or held on its left side.
int GetScreenOrientation() {
    constexpr int Portrait = 1, LandscapeLeft = 3;
    return Screen::Width() < Screen::Height() ? Portrait : LandscapeLeft;
}

// For pictures that need not be larger than those of a screen of 720 rows.
float Get720PResolutionScale() {
    return 720 / std::max(Screen::FullSize().y, 720.0f);
}

// How a level of the device draws unless the player wants it otherwise: the level of effects, the samples, motion blur,
// glow, depth of field, the share of the screen's pixels and the choice of colours.
std::tuple<int, int, bool, bool, bool, float, int> GetGraphicDefaultParams(EDeviceLevel level) {
    const auto* const setting = AdapterConfigManager::GetAdapterGrapic(level, DevicesLevel::s_speial_id);
    if (!setting)
        return {1, 0, false, false, false, 1.0f, 0};
    const auto& basic = setting->basic();
    const auto height = static_cast<float>(basic.default_height());
    const float scale = height > 0 ? height / std::max(Screen::FullSize().y, height) : 1;
    return {setting->has_fx() ? setting->fx().fx_level() : 1,
            basic.anti_aliasing(),
            basic.motion_blur(),
            basic.enable_bloom(),
            basic.enable_depth(),
            scale,
            basic.default_color_g()};
}

void SetUICameraEnabled(bool isOn) {
    if (RivexCamera::uiCamera)
        RivexCamera::uiCamera->SetEnabled(isOn);
}

}

void AddScreenToScripts(LuaModule& globals) {
    globals.Module("Voltis")
        .Module("CallCorvaneFromLua")
        .Add({
            {"GetMousePosition", &PlaceAtPointer},
            {"GetMousePosition", &PointerIn},
            {"GetMousePosition", &PointIn},
            {"EntityWorldPosToScreemPos", OnEntity(PlaceOverHead)},
            {"GetScreenSize", WithOuts(&GetScreenSize)},
            {"GetScreenOrientation", [](int& orientation) { orientation = GetScreenOrientation(); }},
            {"GetGraphicDefaultParams", WithOuts(&GetGraphicDefaultParams)},
            {"Get720PResolutionScale", WithOuts(&Get720PResolutionScale)},
            {"SetUICameraEnabled", &SetUICameraEnabled},
            {"SetLiuHaiPingOffset", [](int offset) { ScreenAdapterManager::GetInstance().SetLiuHaiPingInfo(offset); }},
        });
}

}

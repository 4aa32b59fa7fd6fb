/*
 * Lets scripts read and change where things are: position, scale, size, anchors, order among
 * siblings, parents, layouts and scrolling. Setters act on the RectTransform that the row's lookup
 * found; getters answer with a list of numbers, built by ToNumbers. Conversions to and from the
 * screen go through the shared RivexCamera::uiCamera, and without it the setter does nothing and
 * the getters give nil. Changes of parent come in three kinds, which differ in how the new parent
 * is found and in what becomes of the child's local place.
 */
#include "client/api/panels/PanelFunctions.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "client/ui/framework/widgets/RivexCamera.h"
#include "client/ui/framework/widgets/icons/UIRenderTextureAtlasIcon.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/ScrollView.h"

namespace Ombrin {

using engine::Axis;
using engine::Object;
using engine::RectTransform;
using engine::Ref;
using engine::Transform;
using engine::Vector2;
using engine::Vector3;
using Voltis::ControlLuaBehaviour;
using Voltis::PanelWidgets;

namespace {

// Numbers for a script in their order; nil where there is nothing to tell.
using Numbers = std::optional<std::vector<float>>;

// The order x, y, z is what scripts rely on, since the numbers reach them without names.
Numbers ToNumbers(Vector2 value) {
    return {{value.x, value.y}};
}
Numbers ToNumbers(Vector3 value) {
    return {{value.x, value.y, value.z}};
}

constexpr auto SetScreenPosition = [](RectTransform& rect, float x, float y, float z) {
    // The camera is checked on each call, as a script may ask while there is none; the rect then
    // stays where it is.
    if (RivexCamera::uiCamera)
        rect.SetPosition(RivexCamera::uiCamera->ScreenToWorld({x, y, z}));
};

constexpr auto GetScreenPosition = [](RectTransform& rect) -> Numbers {
    if (!RivexCamera::uiCamera)
        return {};
    // Three numbers, the third being the z that the camera gives for the point.
    return ToNumbers(RivexCamera::uiCamera->WorldToScreen(rect.Position()));
};

constexpr auto FromWorld = [](RectTransform& rect, float x, float y) -> Numbers {
    // The point is taken at world z 0, and the z of the local result is dropped, so scripts get
    // two numbers.
    return ToNumbers(Vector2(rect.ToLocal({x, y, 0})));
};

constexpr auto FromScreen = [](RectTransform& rect, float x, float y) -> Numbers {
    if (!RivexCamera::uiCamera)
        return {};
    // Two steps: from the screen to the world by the UI camera, then into the rect's own space.
    // Screen z is fixed at 0 and the local z is dropped, as in FromWorld.
    return ToNumbers(Vector2(rect.ToLocal(RivexCamera::uiCamera->ScreenToWorld({x, y, 0}))));
};

constexpr auto SetVerticalLayout = [](Object& object, LuaSwitch active) {
    const auto layout = object.GetComponent<engine::VerticalLayout>();
    if (!layout)
        return;
    // Switched off and on, it lays its children out anew.
    layout->SetEnabled(false);
    // With a false switch the layout simply ends up off. With a true one it is the step through
    // off that makes this a change, even if the layout was on before.
    layout->SetEnabled(active);
};

// Scale and position are relative to the parent, so they are reset after the child has moved; set
// earlier, they would refer to the old parent. The rotation is not reset here.
void MoveInto(Transform& child, Transform& parent) {
    child.SetParent(&parent);
    child.SetLocalScale(Vector3(1));
    child.SetLocalPosition(Vector3(0));
}

// The new parent is looked up among the widgets of the same panel. If the id is unknown, the
// object stays where it is, with its scale and position untouched.
constexpr auto SetParentObject = [](PanelWidgets& panel, Object& object, int parentId) {
    if (const Ref<Object> parent = panel.widgets.Get<Object>(parentId))
        MoveInto(object.GetTransform(), parent->GetTransform());
};

constexpr auto SetParentByPath = [](RectTransform& rect, std::string_view path) {
    // The path is looked up through Object::Find and not in the panel, so the parent may lie
    // outside it. It must have a RectTransform, or nothing moves. The child keeps its local
    // numbers, so its place on the screen may change with the new parent.
    const Ref<Object> parent = Object::Find(path);
    if (parent && RectTransform::Of(&parent->GetTransform()))
        rect.SetParent(&parent->GetTransform(), engine::Keep::LocalPlace);
};

// Moves a whole part under a widget of its panel. Unlike MoveInto, it does not reset the scale or
// the position.
constexpr auto SetPartParent = [](PanelWidgets& panel, ControlLuaBehaviour& part, int parentId) {
    if (const Ref<RectTransform> parent = panel.widgets.Get<RectTransform>(parentId))
        part.GetTransform().SetParent(parent.Get());
};

// At the upper left corner of its parent, moved by the offset.
constexpr auto PlaceIcon = [](PanelWidgets& panel, RectTransform& rect, int iconId, const std::string& name,
                              float pivotX, float pivotY, float width, float height, float x, float y) {
    // The icon is checked before anything is changed, so a wrong id leaves the rect as it was too.
    const auto icon = panel.widgets.Get<UIRenderTextureAtlasIcon>(iconId);
    if (!icon)
        return;
    icon->SetIcon(name);
    // The icon no longer catches touches, which can then reach what lies beneath it.
    icon->SetRaycastTarget(false);
    rect.Attach(engine::Edge::OnLeft, 0, width);
    rect.Attach(engine::Edge::OnTop, 0, height);
    rect.SetPivot({pivotX, pivotY});
    // Set last, so that the offset replaces whatever position came from attaching the rect to the
    // two edges.
    rect.SetAnchoredPosition({x, y});
};

template <Axis axis>
constexpr auto Scroll = [](Object& object, float position) {
    // Objects without a ScrollView are ignored, and the position is passed on without clamping.
    if (const auto view = object.GetComponent<engine::ScrollView>())
        view->SetPosition(axis, position);
};

Numbers GetPosByObjPath(std::string_view path) {
    // The path is resolved by the panel manager, so this question needs no panel id. An unknown
    // path gives nil, not zeros.
    const Ref<Object> object = PanelCoreManager::GetInstance().GetUIObjByPath(path);
    return object ? ToNumbers(object->GetTransform().Position()) : Numbers();
}

}

PanelRows PlaceFunctions() {
    using Rect = RectTransform;
    // Both SetParent rules can be called with three arguments: the last is a number for a widget's
    // id and a string for a path.
    return {
        {"SetLocalScale",
         [](Rect& rect, float x, float y, float z) {
             rect.SetLocalScale({x, y, z});
         }},
        {"SetLocalRotation",
         [](Rect& rect, float x, float y, float z) {
             rect.SetLocalEulerAngles({x, y, z});
         }},
        // What scripts set is counted from the anchors; what they get from the parent's pivot.
        {"SetLocalPosition",
         [](Rect& rect, float x, float y, float z) {
             rect.SetAnchoredPosition3D({x, y, z});
         }},
        {"SetPosition",
         [](Rect& rect, float x, float y, float z) {
             rect.SetPosition({x, y, z});
         }},
        {"SetScreenPosition", SetScreenPosition},
        {"SetLocalPosX",
         [](Rect& rect, float x) {
             // The other coordinate is read back and written again, so only x changes;
             // SetLocalPosY, SetWidth and SetHeight work the same way.
             rect.SetAnchoredPosition({x, rect.AnchoredPosition().y});
         }},
        {"SetLocalPosY",
         [](Rect& rect, float y) {
             rect.SetAnchoredPosition({rect.AnchoredPosition().x, y});
         }},
        {"SetDeltaSize", OfPanel([](Rect& rect, float x, float y) {
             rect.SetSizeDelta({x, y});
         })},
        {"SetDeltaSize", OfPart([](Rect& rect, int x, int y) {
             // The part form takes whole numbers, while the panel form above takes fractions.
             rect.SetSizeDelta({x, y});
         })},
        {"SetWidth",
         [](Rect& rect, float width) {
             rect.SetSizeDelta({width, rect.SizeDelta().y});
         }},
        {"SetHeight",
         [](Rect& rect, float height) {
             rect.SetSizeDelta({rect.SizeDelta().x, height});
         }},
        {"SetAnchor",
         [](Rect& rect, float minX, float minY, float maxX, float maxY) {
             rect.SetAnchors({minX, minY}, {maxX, maxY});
         }},
        {"SetAsFirstSibling", [](Rect& rect) { rect.SetSiblingIndex(0); }},
        {"SetAsLastSibling",
         [](Rect& rect) {
             // The last index is one less than the count: among 4 children it is 3. A rect without
             // a parent has no siblings and is left alone.
             if (const Transform* const parent = rect.Parent())
                 rect.SetSiblingIndex(parent->ChildCount() - 1);
         }},

        {"GetPosition", [](Rect& rect) { return ToNumbers(rect.Position()); }},
        {"GetLocalPosition", [](Rect& rect) { return ToNumbers(rect.LocalPosition()); }},
        {"GetArchoredPosition", [](Rect& rect) { return ToNumbers(rect.AnchoredPosition3D()); }},
        {"GetLocalScale", [](Rect& rect) { return ToNumbers(rect.LocalScale()); }},
        {"GetDeltaSize", [](Rect& rect) { return ToNumbers(rect.SizeDelta()); }},
        {"GetScreenPosition", GetScreenPosition},
        {"GetComponentParent", [](Rect& rect) { return Ref<Transform>(rect.Parent()); }},
        {"InverseScreenTransformPoint", FromScreen},
        {"InverseWorldTransformPoint", FromWorld},
        {"GetPosByObjPath", &GetPosByObjPath},

        {"SetPivotAndAlignmentIcon2", PlaceIcon},
        {"SetVerticalLayout", SetVerticalLayout},
        {"SetScrollRectHorizontalNormalizedPosition", Scroll<Axis::Horizontal>},
        {"SetScrollRectVerticalNormalizedPosition", Scroll<Axis::Vertical>},

        {"SetParent", OfPanel(SetParentObject)},
        {"SetParent", SetParentByPath},
        {"SetControlLuaSiblingIndex",
         OfPanel([](ControlLuaBehaviour& part, int index) { part.GetTransform().SetSiblingIndex(index); })},
        {"SetControlLuaParent", OfPanel(SetPartParent)},
        // Old scripts still call it, and expect nothing of it.
        {"SetSubPidPos2EntityHead", [](int, int, int) {}},
    };
}

}

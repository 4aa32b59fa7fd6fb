#include "client/api/panels/PanelFunctions.h"
#include "client/core/utilities/ObjectCommonUtils.h"

using engine::Object;
using engine::Ref;
using Voltis::PanelWidgets;

namespace Ombrin {

namespace {

// Upright, in its own size and in the middle, whatever the original's place is.
Object& Clone(const Object& original, Object& parent, std::string name) {
    const Ref<Object> copy = original.CopyInactive(&parent.GetTransform());
    if (!name.empty())
        copy->SetName(std::move(name));
    engine::Transform& place = copy->GetTransform();
    place.SetLocalScale(engine::Vector3(1));
    place.SetLocalPosition(engine::Vector3(0));
    copy->SetActive(true);
    return *copy;
}

constexpr auto ClonePart = [](PanelWidgets& panel, Object& original, int parentId, std::string name) -> LuaId {
    const Ref<Object> parent = panel.widgets.Get<Object>(parentId);
    return parent ? AddPart(panel, Clone(original, *parent, std::move(name))) : LuaId();
};

constexpr auto CloneInPart = [](PanelWidgets& part, Object& original, int parentId, std::string name) {
    if (const Ref<Object> parent = part.widgets.Get<Object>(parentId))
        Clone(original, *parent, std::move(name));
};

constexpr auto DestroyChildrenAt = [](PanelWidgets& panel, std::string_view place) {
    ObjectCommonUtils::DestoryChildren(ObjectCommonUtils::GetChild(panel.GetObject(), place));
};

constexpr auto ReName = [](Object& object, std::string name) {
    if (!name.empty())
        object.SetName(std::move(name));
};

}

PanelRows CloneFunctions() {
    return {
        {"GetPanelCloneGameObject", OfPanel([](PanelWidgets& panel, Object& original, int parentId) {
             return ClonePart(panel, original, parentId, {});
         })},
        {"GetPanelCloneGameObjectSetName", OfPanel(ClonePart)},
        {"CloneSubGameObject", OfPart(CloneInPart)},
        {"GetChildCount", OfPanel([](Object& parent) { return parent.GetTransform().ChildCount(); })},
        {"DestroyChildren", OfPanel([](Object& parent) { ObjectCommonUtils::DestoryChildren(parent); })},
        {"DestroyChildren", OfPanel(DestroyChildrenAt)},
        {"ReNameGameObject", OfPanel(ReName)},
        {"ReNameSubGameObject", OfPart([](Object& object, std::string name) { object.SetName(std::move(name)); })},
    };
}

}

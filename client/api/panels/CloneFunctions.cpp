/*
 * Copies objects for scripts and puts the copies below a parent in a panel. Clone does the copying
 * for all of them; what differs is what becomes of the copy: a part with an id, a tab of a group,
 * a plain object, or a numbered item from the panel's templates. The parent is looked up by its id
 * first, and where it is missing no copy is made. The remaining rows count, destroy or rename
 * objects.
 */
#include "client/api/panels/PanelFunctions.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/ui/framework/widgets/PanelTemplates.h"
#include "client/ui/framework/widgets/buttons/RivexTab.h"
#include "engine/ui/Button.h"

namespace Ombrin {

using engine::Object;
using engine::Ref;
using Voltis::PanelWidgets;

namespace {

constexpr auto ClonePart = [](PanelWidgets& panel, Object& original, int parentId, std::string name) -> LuaId {
    const Ref<Object> parent = panel.widgets.Get<Object>(parentId);
    // The parent is checked before cloning, so a failed call leaves no stray copy behind and gives
    // an empty id.
    return parent ? AddPart(panel, Clone(original, *parent, std::move(name))) : LuaId();
};

constexpr auto AddTab = [](PanelWidgets& panel, Object& original, int tabsId) -> LuaId {
    const Ref<RivexTabGroup> tabs = panel.widgets.Get<RivexTabGroup>(tabsId);
    if (!tabs)
        return {};
    Object& tab = Clone(original, tabs->GetObject(), {});
    // The copy already sits below the group's object when the group is told of its tab.
    tabs->AddTab(tab.GetComponent<RivexTab>());
    return AddPart(panel, tab);
};

constexpr auto CloneInPart = [](PanelWidgets& part, Object& original, int parentId, std::string name) {
    // The parent's id is looked up among the part's own widgets, not the panel's, and the copy
    // gets no id.
    if (const Ref<Object> parent = part.widgets.Get<Object>(parentId))
        Clone(original, *parent, std::move(name));
};

// Copies of one template with the names that are given, all at the same place and in the same size.
std::vector<int> CreateItems(int panelId, int count, int viewId, int templateId, const std::vector<std::string>& names,
                             const std::vector<float>& scale, const std::vector<float>& position,
                             const LuaFunction& clicked) {
    const Ref<PanelWidgets> panel = detail::FindPanel(panelId);
    const auto source = panel ? panel->GetComponent<PanelTemplates>() : Ref<PanelTemplates>();
    std::vector<int> items;
    if (!source)
        return items;
    // Needs at least three numbers, since at() throws on fewer; any beyond the third are ignored.
    const auto toVector = [](const std::vector<float>& numbers) {
        return engine::Vector3(numbers.at(0), numbers.at(1), numbers.at(2));
    };
    const Ref<engine::Transform> view = panel->widgets.Get<engine::Transform>(viewId);
    // A negative number turns into a huge index, so the one comparison below rejects both -1 and
    // numbers past the end.
    const auto index = static_cast<std::size_t>(templateId);
    const Ref<Object> original = index < source->templates.size() ? source->templates[index] : Ref<Object>();
    // A missing view or template gives an empty list, but the templates are still cleared
    // afterwards.
    for (int i = 0; view && original && i < count; ++i) {
        // There must be a name for each copy, as at() throws when names is shorter than count.
        Object& item = Clone(*original, view->GetObject(), names.at(static_cast<std::size_t>(i)));
        // Clone has set scale 1 and position 0, so the given values must come after it.
        item.GetTransform().SetLocalScale(toVector(scale));
        item.GetTransform().SetLocalPosition(toVector(position));
        // The numbers run on from one call to the next: with copyCount at 5, three copies get 5, 6
        // and 7.
        items.push_back(source->copyCount++);
        if (const auto button = item.GetComponent<engine::Button>())
            panel->Listen(*button, button->clicked, clicked, Ref(item));
    }
    // They serve one call.
    source->templates.clear();
    return items;
}

constexpr auto DestroyChildrenAt = [](PanelWidgets& panel, std::string_view place) {
    ObjectCommonUtils::DestoryChildren(ObjectCommonUtils::GetChild(panel.GetObject(), place));
};

constexpr auto ReName = [](Object& object, std::string name) {
    // An empty name is ignored here, whereas ReNameSubGameObject sets whatever it is given.
    if (!name.empty())
        object.SetName(std::move(name));
};

}

Object& Clone(const Object& original, Object& parent, std::string name) {
    // The copy stays inactive until its name, scale and position are set, so it never becomes
    // active with the original's placement.
    const Ref<Object> copy = original.CopyInactive(&parent.GetTransform());
    if (!name.empty())
        copy->SetName(std::move(name));
    engine::Transform& place = copy->GetTransform();
    place.SetLocalScale(engine::Vector3(1));
    place.SetLocalPosition(engine::Vector3(0));
    copy->SetActive(true);
    return *copy;
}

PanelRows CloneFunctions() {
    // Two rows share the name DestroyChildren: one takes an object, the other a place below the
    // panel.
    return {
        {"GetPanelCloneGameObject", OfPanel([](PanelWidgets& panel, Object& original, int parentId) {
             return ClonePart(panel, original, parentId, {});
         })},
        {"GetPanelCloneGameObjectSetName", OfPanel(ClonePart)},
        {"InstantiateTab", OfPanel(AddTab)},
        {"CloneSubGameObject", OfPart(CloneInPart)},
        {"CreateItems", &CreateItems},
        {"GetChildCount", OfPanel([](Object& parent) { return parent.GetTransform().ChildCount(); })},
        {"DestroyChildren", OfPanel([](Object& parent) { ObjectCommonUtils::DestoryChildren(parent); })},
        {"DestroyChildren", OfPanel(DestroyChildrenAt)},
        {"ReNameGameObject", OfPanel(ReName)},
        {"ReNameSubGameObject", OfPart([](Object& object, std::string name) { object.SetName(std::move(name)); })},
    };
}

}

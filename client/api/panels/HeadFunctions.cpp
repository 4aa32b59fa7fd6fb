/*
 * Makes and rebinds the bars above heads. A new bar is cloned below the shared head root,
 * registered as a part of the calling panel and then bound to its entity; an existing one is only
 * bound anew. Which kind of entity is meant is settled at compile time by the Owner type, which
 * supplies the name prefix and the binding method.
 */
#include "client/api/panels/PanelFunctions.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/ui/game/heads/HeadInfoUpdater.h"
#include "client/ui/game/heads/HeadRoot.h"
#include "client/ui/game/heads/UIEntityFollow.h"

namespace Ombrin {

using engine::Object;
using Voltis::ControlLuaBehaviour;
using Voltis::PanelWidgets;

namespace {

// Who has a bar: somebody whom the server knows, by his id, or somebody who lives on the client only, by his sheet.
struct ServerEntity {
    static constexpr const char* Prefix = "head_";
    static constexpr auto Bind = &HeadInfoUpdater::Init;
};
struct SheetEntity {
    static constexpr const char* Prefix = "head_client_";
    static constexpr auto Bind = &HeadInfoUpdater::InitClient;
};

template <class Owner>
void Follow(Object& bar, std::int32_t id) {
    // For id 42 the bar is called head_42 or head_client_42, so equal ids of the two kinds don't
    // share a name. A bar that already has an updater keeps it and is bound again.
    bar.SetName(Owner::Prefix + std::to_string(id));
    ((*bar.GetOrAddComponent<HeadInfoUpdater>()).*Owner::Bind)(id);
}

template <class Owner>
constexpr auto AddBar = [](PanelWidgets& panel, Object& original, std::int32_t id) {
    // No name is given because Follow sets it below.
    Object& bar = Clone(original, HeadRoot::Get().GetObject(), {});
    const LuaId part = AddPart(panel, bar);
    Follow<Owner>(bar, id);
    return part;
};

template <class Owner>
constexpr auto MoveBar = [](ControlLuaBehaviour& part, std::int32_t id) { Follow<Owner>(part.GetObject(), id); };

constexpr auto FollowEntity = [](PanelWidgets& panel, std::int32_t entityId, float x, float y, float z) {
    // Calling this again for the same panel reuses its follow component with the new entity and
    // offsets.
    panel.GetObject().GetOrAddComponent<UIEntityFollow>()->Init(entityId, x, y, z);
};

}

PanelRows HeadFunctions() {
    return {
        {"AddHeadInfo", OfPanel(AddBar<ServerEntity>)},
        {"AddClientHeadInfo", OfPanel(AddBar<SheetEntity>)},
        {"FreshHeadInfo", OfPanel(MoveBar<ServerEntity>)},
        {"FreshClientHeadInfo", OfPanel(MoveBar<SheetEntity>)},
        {"SetAllHeadActive", &HeadRoot::SetAllHeadActive},
        {"RemoveAllHeadInfo", [] { ObjectCommonUtils::DestoryChildren(HeadRoot::Get().GetObject()); }},
        {"InitUIEntityFollowItem", FollowEntity},
    };
}

}

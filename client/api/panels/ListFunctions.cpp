/*
 * Gives scripts two kinds of scrolling lists, one of cells and one of rows, with nearly the same
 * calls under different names. The script supplies a fill function; for an object that the list
 * wants filled, the object is first made a part of the panel and then reported to the script with
 * its data index. Templates over the list type hold what both kinds share. Handlers are set on the
 * list itself, so setting one again replaces the one before.
 */
#include "client/api/panels/PanelFunctions.h"
#include "client/ui/framework/widgets/lists/UIDynamicWarpContent.h"
#include "client/ui/framework/widgets/lists/UIWarpContent.h"

namespace Ombrin {

using engine::Bind;
using engine::Object;
using engine::Ref;
using Voltis::ControlLuaBehaviour;
using Voltis::PanelWidgets;

namespace {

using Notice = engine::Delegate<void()>;

// A list that is missing has nowhere left to go.
struct MoveEnd {
    // A MoveEnd made without a list is therefore true, where a plain bool would start out false.
    bool isThere = true;
};

// Makes each object that the list fills a part of the panel, and lets the script see to it.
auto Filler(PanelWidgets& panel, int list, const LuaFunction& fill) {
    // The handler outlives this call, so it holds a reference to the panel and copies of the
    // list's id and the function.
    return Bind(&panel, [owner = Ref(panel), list, fill](Object& item, int dataIndex) {
        const LuaId part = AddPart(*owner, item);
        // For list 7, an object registered as part 12 and the first entry, the script gets the
        // panel's id, 7, 12 and 0. It needs the part's id to reach the widgets inside.
        fill.Notify(owner->PanelId(), list, part.value, dataIndex);
    });
}

// The shorter name for rules about a list and its id.
template <class List>
Ref<List> Find(PanelWidgets& panel, int id) {
    // A panel whose id is below 0 finds no list, so the callers do nothing.
    return panel.PanelId() < 0 ? Ref<List>() : panel.widgets.Get<List>(id);
}

template <class List>
constexpr auto Init = [](PanelWidgets& panel, int id, int count, const LuaFunction& fill) {
    if (const Ref<List> list = Find<List>(panel, id)) {
        // Set before Init, so that objects filled during Init already reach the script.
        list->onInitializeItem = Filler(panel, id, fill);
        list->Init(count);
    }
};

constexpr auto ChangeRows = [](PanelWidgets& panel, int id, int count, const LuaFunction& fill) {
    if (const auto list = Find<UIDynamicWarpContent>(panel, id)) {
        // The fill function is replaced before the rows change, so that they are filled by the new
        // one.
        list->onInitializeItem = Filler(panel, id, fill);
        list->ChangeAllItem(count);
    }
};

constexpr auto HearCleared = [](PanelWidgets& panel, int id, const LuaFunction& cleared) {
    const auto list = Find<UIWarpContent>(panel, id);
    if (!list)
        return;
    // The old handler goes first, so calling this with an empty function simply stops the reports.
    list->onClearItem = nullptr;
    if (cleared)
        list->onClearItem = Bind(list.Get(), [cleared, panelId = panel.PanelId(), id](Object& item, int dataIndex) {
            // Objects without a behaviour are passed over, as there is no part to name to the
            // script.
            if (const auto part = item.GetComponent<ControlLuaBehaviour>())
                cleared.Notify(panelId, id, part->PanelId(), dataIndex);
        });
};

constexpr auto HearRest = [](UIWarpContent& list, engine::Delegate<void(float, float)> stopped) {
    // An empty callback is ignored and the current one stays, unlike in HearCleared, where it
    // removes the handler.
    if (stopped)
        list.onMoveStop = std::move(stopped);
};

constexpr auto SetCells = [](UIWarpContent& list, int width, int height, int widthSpace, int heightSpace) {
    // Scripts give whole numbers, while the list keeps its sizes and gaps as floats.
    list.cellWidth = static_cast<float>(width);
    list.cellHeight = static_cast<float>(height);
    list.cellWidthSpace = static_cast<float>(widthSpace);
    list.cellHeightSpace = static_cast<float>(heightSpace);
};

// What both kinds of lists do alike, under names of their own.
template <class List>
constexpr auto Clear = [](List& list) { list.Clear(); };
template <class List>
constexpr auto ToStart = [](List& list, bool immediately) { list.MoveToStart(immediately); };
template <class List>
constexpr auto To = [](List& list, int index, bool immediately) { list.MoveTo(index, immediately); };
template <class List>
constexpr auto ToEnd = [](List& list, bool immediately) { list.MoveToEnd(immediately); };
template <class List>
constexpr auto IsAtEnd = [](List& list) -> MoveEnd { return {list.IsMoveEnd()}; };
template <class List>
constexpr auto HearEdges =
    [](List& list, Notice top, Notice end) { list.SetWarpDragToEndEvent(std::move(top), std::move(end)); };

}

template <>
struct LuaType<MoveEnd> {
    // Scripts see an ordinary boolean; the struct exists only for its default.
    static void Push(lua_State* lua, MoveEnd value) { LuaPush(lua, value.isThere); }
};

PanelRows ListFunctions() {
    using Cells = UIWarpContent;
    using Rows = UIDynamicWarpContent;
    // The values in braces after a row belong to its last argument: no fill function, or moving
    // immediately. SetWarpContentCreateCountFrame takes no list because it writes a static member,
    // which all cell lists share.
    return {
        {"InitWarpContent", OfPanel(Init<Cells>), {nullptr}},
        {"ClearWarpContent", OfPanel(Clear<Cells>)},
        {"ChangeAllWarpContent", OfPanel([](Cells& list) { list.ChangeAllItem(); })},
        {"WarpContentDelItem", OfPanel([](Cells& list, int dataIndex) { list.DelItem(dataIndex); })},
        {"AddWarpItem", OfPanel([](Cells& list, int count) { list.AddItem(count); })},
        {"SetSelectByIndex", OfPanel([](Cells& list, int index) { list.SetSelectByIndex(index); })},
        {"MoveToStart", OfPanel(ToStart<Cells>), {true}},
        {"MoveTo", OfPanel(To<Cells>), {true}},
        {"MoveToEnd", OfPanel(ToEnd<Cells>), {true}},
        {"IsMoveEnd", OfPanel(IsAtEnd<Cells>)},
        {"SetWarpDragToEndEvent", OfPanel(HearEdges<Cells>)},
        {"SetWarpClearEvent", OfPanel(HearCleared)},
        {"AddMoveStopListener", OfPanel(HearRest)},
        {"SetWarpContentCellInfo", OfPanel(SetCells)},
        {"SetWarpContentMaxPerLine", OfPanel([](Cells& list, int count) { list.maxPerLine = count; })},
        {"SetWarpContentViewCount", OfPanel([](Cells& list, int count) { list.viewCount = count; })},
        {"SetWarpContentCreateCountFrame", [](float count) { Cells::s_create_count_frame = count; }},

        {"InitDynamicWarpContent", OfPanel(Init<Rows>), {nullptr}},
        {"ChangeDynamicWarpContent", OfPanel(ChangeRows), {nullptr}},
        {"ClearDynamicWarpContent", OfPanel(Clear<Rows>)},
        {"SetWarpContentItemSize", OfPanel([](Rows& list, int index, int size) { list.SetItemSizeData(index, size); })},
        {"DynamicMoveToStart", OfPanel(ToStart<Rows>), {true}},
        {"DynamicMoveTo", OfPanel(To<Rows>), {true}},
        {"DynamicMoveToEnd", OfPanel(ToEnd<Rows>), {true}},
        {"IsDynamicMoveEnd", OfPanel(IsAtEnd<Rows>)},
        {"SetDynamicWarpDragToEndEvent", OfPanel(HearEdges<Rows>)},
        {"SetDynamicWarpGetItemSize",
         OfPanel([](Rows& list, engine::Delegate<float(int)> size) { list.onGetItemSize = std::move(size); })},
        {"SetDynamicWarpClearEvent",
         OfPanel([](Rows& list, engine::Delegate<void(int)> cleared) { list.onClearItem = std::move(cleared); })},
    };
}

}

/*
 * Shows a long list with objects for just the entries near the view. Init or a scroll movement
 * leads to UpdateWindow, which recycles items outside the window and asks NeedItem for the missing
 * ones; ShowItem and FillItem then place, name and fill them. listItem holds the objects in use
 * and unUseItem the spare ones. Changes of the count go through SetDataCount, which lets derived
 * lists adjust in CountChanged before the content is resized. Hooks and fills can run code that
 * changes the list again, so the methods copy items and check again after such calls.
 */
#include "client/ui/framework/widgets/lists/WarpList.h"

#include "engine/base/Format.h"

namespace Ombrin {

using engine::Object;
using engine::RectTransform;
using engine::Ref;
using engine::Vector2;

void WarpList::Fields(engine::FieldList& fields) {
    fields.Add("arrangement", &WarpList::arrangement, {"horizontal", "vertical"});
    fields.Add("maxPerLine", &WarpList::maxPerLine);
    fields.Add("cellWidth", &WarpList::cellWidth);
    fields.Add("cellHeight", &WarpList::cellHeight);
    fields.Add("cellWidthSpace", &WarpList::cellWidthSpace);
    fields.Add("cellHeightSpace", &WarpList::cellHeightSpace);
    fields.Add("viewCount", &WarpList::viewCount);
    fields.Add("scrollRect", &WarpList::scrollRect);
    fields.Add("content", &WarpList::content);
    fields.Add("goItemPrefab", &WarpList::goItemPrefab);
    fields.Add("m_MoveSpeed", &WarpList::m_MoveSpeed);
}

void WarpList::Created() {
    InterfaceComponent::Created();
    // The template is itself an object in the scene, so it is hidden; its copies start inactive
    // and are switched on in ShowItem.
    if (goItemPrefab)
        goItemPrefab->SetActive(false);
}

bool WarpList::IsReady() const {
    if (scrollRect && content && goItemPrefab)
        return true;
    const auto describe = [](const engine::Mortal* thing) { return thing ? thing->Describe() : std::string(); };
    engine::LogError(
        "异常:请检测<{0}>对象上UIWarpContent对应ScrollRect、Content、GoItemPrefab 是否存在值....{1} _{2}_{3}",
        GetObject().Name(), describe(scrollRect.Get()), describe(content.Get()), describe(goItemPrefab.Get()));
    return false;
}

WarpGrid WarpList::Grid() const {
    return {arrangement, maxPerLine, {cellWidth, cellHeight}, {cellWidthSpace, cellHeightSpace}};
}

engine::Axis WarpList::ScrollAxis() const {
    return IsVertical() ? engine::Axis::Vertical : engine::Axis::Horizontal;
}

// Content moves up or to the left as the view goes on.
float WarpList::Offset() const {
    return IsVertical() ? content->AnchoredPosition().y : -content->AnchoredPosition().x;
}

void WarpList::SetOffset(float offset) {
    Vector2 position = content->AnchoredPosition();
    position[Grid().Axis()] = IsVertical() ? offset : -offset;
    content->SetAnchoredPosition(position);
}

Vector2 WarpList::GetLocalPositionByIndex(int index) {
    return Grid().PositionOf(index);
}

float WarpList::ContentLength() {
    return Grid().Length(m_dataCount);
}

int WarpList::CurLine() {
    return Grid().LineAt(Offset());
}

void WarpList::ResizeContent() {
    if (content)
        content->SetSize(ScrollAxis(), ContentLength());
}

void WarpList::SetDataCount(int count, int from) {
    // The new count is stored before CountChanged and ContentLength run, so both see it. from is
    // the first entry added or removed.
    const int change = count - std::exchange(m_dataCount, count);
    if (change == 0)
        return;
    CountChanged(from, change);
    ResizeContent();
}

void WarpList::Init(int dataCount) {
    if (!IsReady())
        return;
    Clear();
    SetDataCount(std::max(dataCount, 0), 0);
    scrollRect->Stop();
    scrollRect->SetPosition(ScrollAxis(), IsVertical() ? 1 : 0);
    ListenToView();
    // Asked for outright, so the list fills even when the view already stood at its start.
    UpdateWindow(0);
}

void WarpList::ListenToView() {
    m_moves = scrollRect->moved.Subscribe(engine::Bind<&WarpList::OnMoved>(this));
}

void WarpList::Clear() {
    // Handlers called during the recycling find the count at 0 already. The objects are kept as
    // spares for the next Init.
    SetDataCount(0, 0);
    RecycleAll();
    ItemsCleared();
}

void WarpList::AddItem(int count) {
    if (count > 0)
        SetDataCount(m_dataCount + count, m_dataCount);
}

// Whoever fills an item may change the list: the walks below are over copies.
void WarpList::InsertItem(int dataIndex) {
    // An index equal to the count is allowed and appends.
    if (dataIndex < 0 || dataIndex > m_dataCount)
        return;
    // Or would be, but for an object that is still to come.
    const bool isLastShown = curScrollPerLineIndex >= 0 && m_dataCount <= WindowEnd(curScrollPerLineIndex);
    SetDataCount(m_dataCount + 1, dataIndex);
    // If the window reaches the end of the list, objects move along with their entries, and
    // UpdateWindow fills the gap. Otherwise they keep their indices and are filled anew: after
    // inserting at 5, the object at 5 shows the new entry and the one at 6 the former 5.
    for (const Item& item : std::vector(listItem)) {
        if (item.index >= dataIndex)
            FillItem(item.object, item.index + (isLastShown ? 1 : 0));
    }
    if (!isLastShown)
        return;
    ItemInserted(dataIndex);
    UpdateWindow();
}

void WarpList::DelItem(int dataIndex) {
    if (dataIndex < 0 || dataIndex >= m_dataCount)
        return;
    // Has to be read before the count drops. When every entry had an object, one is now too many
    // and is destroyed; otherwise it becomes a spare that an entry coming into the window can use.
    const bool areAllShown = static_cast<int>(listItem.size()) >= m_dataCount;
    SetDataCount(m_dataCount - 1, dataIndex);
    const auto gone = std::ranges::find(listItem, dataIndex, &Item::index);
    if (gone != listItem.end() && areAllShown) {
        const Item item = *gone;
        listItem.erase(gone);
        ItemDying(item);
        item.object->Destroy();
    } else if (gone != listItem.end()) {
        Recycle(static_cast<std::size_t>(gone - listItem.begin()));
    }
    for (const Item& item : std::vector(listItem)) {
        if (item.index > dataIndex)
            FillItem(item.object, item.index - 1);
    }
    ItemErased(dataIndex);
    int line = CurLine();
    if (line >= 1 && line + viewCount > Grid().LineCount(m_dataCount))
        --line;
    UpdateWindow(line);
}

void WarpList::UpdateWindow(int line) {
    // Rows of differing heights give -1 when there are none.
    if (line < 0)
        return;
    curScrollPerLineIndex = line;
    const int first = line * std::max(maxPerLine, 1), end = std::min(WindowEnd(line), m_dataCount);
    // Recycling comes first, so that the freed objects can serve the entries below. The walk goes
    // backwards because Recycle erases from the list, and the size is checked again because its
    // hook may erase more.
    for (std::size_t place = listItem.size(); place-- > 0;) {
        if (place < listItem.size() && (listItem[place].index < first || listItem[place].index >= end))
            Recycle(place);
    }
    WindowMoved(first, end);
    // Filling an item may shrink the list or move the window; the loop then stops, and a nested
    // update for another line has the last word.
    for (int index = first; index < end && index < m_dataCount && curScrollPerLineIndex == line; ++index) {
        if (!GetItem(index))
            NeedItem(index);
    }
}

void WarpList::UpdateWindowIfMoved() {
    if (const int line = CurLine(); line != curScrollPerLineIndex)
        UpdateWindow(line);
}

Ref<Object> WarpList::GetItem(int dataIndex) const {
    const auto found = std::ranges::find(listItem, dataIndex, &Item::index);
    return found == listItem.end() ? Ref<Object>() : found->object;
}

Ref<Object> WarpList::TakeObject() {
    while (!unUseItem.empty()) {
        const Ref<Object> spare = unUseItem.front();
        unUseItem.pop_front();
        // Spares can be destroyed while they wait; such ones are dropped here and the next is
        // tried.
        if (spare)
            return spare;
    }
    return CopyTemplate();
}

Ref<Object> WarpList::CopyTemplate() {
    if (!goItemPrefab || !content) {
        engine::LogError("异常。UIWarpContent addChild(goPrefab = null  || parent = null)");
        return {};
    }
    const Ref<Object> copy = goItemPrefab->CopyInactive(content.Get());
    copy->SetLayerOfTree(content->GetObject().Layer());
    // It hangs on the corner that the entries are counted from, however long the content is.
    RectTransform* const rect = RectTransform::Of(&copy->GetTransform());
    const int axis = Grid().Axis();
    // Applies if both anchors coincide along the scroll axis; a template stretched along it keeps
    // its anchors. A content pivot of 1 sets both to 1.
    if (rect && rect->AnchorMin()[axis] == rect->AnchorMax()[axis]) {
        Vector2 low = rect->AnchorMin(), high = rect->AnchorMax();
        low[axis] = high[axis] = content->Pivot()[axis];
        rect->SetAnchors(low, high);
    }
    return copy;
}

void WarpList::ShowItem(int dataIndex, const Ref<Object>& object) {
    if (!object)
        return;
    // Must be listed before FillItem, which ignores objects that are not in listItem.
    listItem.push_back({object, dataIndex});
    object->SetActive(true);
    FillItem(object, dataIndex);
}

void WarpList::FillItem(const Ref<Object>& object, int dataIndex) {
    const auto found = std::ranges::find(listItem, object, &Item::object);
    if (!object || found == listItem.end())
        return;
    found->index = dataIndex;
    // A copy, because code run by Fill may change listItem and leave found dangling.
    const Item item = *found;
    Place(item);
    // They sort by name.
    object->SetName(engine::Format("{0:D2}", dataIndex));
    Fill(item);
}

void WarpList::Place(const Item& item) {
    if (item.object)
        item.object->GetTransform().SetLocalPosition({GetLocalPositionByIndex(item.index), 0});
}

void WarpList::Recycle(std::size_t place) {
    const Item item = listItem[place];
    // Leaves the list before the hook runs, so a handler no longer finds it there. It joins the
    // spares after the hook, if it still exists.
    listItem.erase(listItem.begin() + static_cast<std::ptrdiff_t>(place));
    if (!item.object)
        return;
    ItemCleared(item);
    if (!item.object)
        return;
    item.object->SetName("-1");
    item.object->SetActive(false);
    unUseItem.push_back(item.object);
}

void WarpList::RecycleAll() {
    // Asks for the size anew each time, since a hook may change the list in between.
    while (!listItem.empty())
        Recycle(listItem.size() - 1);
}

void WarpList::SetWarpDragToEndEvent(engine::Delegate<void()> top, engine::Delegate<void()> end) {
    onDragToScrollViewTop = std::move(top);
    onDragToScrollViewEnd = std::move(end);
}

// Reports an arrival once while the view stays at or beyond an end; OnMoved clears the flag
// between the ends. The flag is set before the call, so a handler that scrolls there does not set
// off the notice again.
void WarpList::Notice(const engine::Delegate<void()>& notice) {
    if (!std::exchange(m_moveTopOrEnd, true))
        notice();
}

void WarpList::OnMoved(Vector2 position) {
    // Runs from 0 at the start to 1 at the end: a vertical position of 0.75 gives 0.25.
    const float way = IsVertical() ? 1 - position.y : position.x;
    int line = CurLine();
    if (way <= 0) {
        Notice(onDragToScrollViewTop);
        line = 0;
    } else if (way >= 1) {
        Notice(onDragToScrollViewEnd);
    } else {
        m_moveTopOrEnd = false;
    }
    if (line != curScrollPerLineIndex)
        UpdateWindow(line);
}

}

#pragma once

#include <deque>

#include "client/ui/framework/widgets/lists/WarpGeometry.h"
#include "engine/ui/ScrollView.h"

namespace Ombrin {

// A list of any length in a scroll view that has objects only for the entries in sight. They are copies of a template,
// and whatever leaves the window on one side comes back on the other.
class WarpList : public engine::InterfaceComponent {
public:
    using Arrangement = WarpArrangement;

    Arrangement arrangement = Arrangement::Horizontal;
    int maxPerLine = 1;
    float cellWidth = 200, cellHeight = 200;
    float cellWidthSpace = 0, cellHeightSpace = 0;
    // Lines that have objects.
    int viewCount = 5;
    engine::Ref<engine::ScrollView> scrollRect;
    engine::Ref<engine::RectTransform> content;
    engine::Ref<engine::Object> goItemPrefab;
    // Of a programmed way: the share that is left grows smaller by so much a second.
    float m_MoveSpeed = 8;

    // Fills an object for an entry.
    engine::Delegate<void(engine::Object& go, int dataIndex)> onInitializeItem;
    // The view has come to the start, or to the end.
    engine::Delegate<void()> onDragToScrollViewTop, onDragToScrollViewEnd;

    // Starts over with so many entries.
    void Init(int dataCount);
    void Clear();
    int DataCount() const { return m_dataCount; }
    // More entries at the end. Those that are in sight by then get their objects with the next move.
    void AddItem(int count);
    void InsertItem(int dataIndex);
    void DelItem(int dataIndex);

    // At once, or gliding there.
    virtual void MoveToStart(bool immediately) = 0;
    virtual void MoveTo(int index, bool immediately) = 0;
    virtual void MoveToEnd(bool immediately) = 0;
    virtual bool IsMoveEnd() const = 0;

    void SetWarpDragToEndEvent(engine::Delegate<void()> top, engine::Delegate<void()> end);
    // In the content.
    virtual engine::Vector2 GetLocalPositionByIndex(int index);
    // Shown and spare ones.
    int GetChildInstanceCount() const { return static_cast<int>(listItem.size() + unUseItem.size()); }
    // That shows an entry; none when it is out of sight.
    engine::Ref<engine::Object> GetItem(int dataIndex) const;

    void Created() override;
    static void Fields(engine::FieldList& fields);

protected:
    struct Item {
        engine::Ref<engine::Object> object;
        int index = -1;
    };

    // What the kinds of lists do in their own way.
    virtual void CountChanged(int /*from*/, int /*change*/) {}
    virtual float ContentLength();
    virtual int CurLine();
    // An entry of the window has no object yet; a list may put it off.
    virtual void NeedItem(int dataIndex) { ShowItem(dataIndex, TakeObject()); }
    virtual void Fill(const Item& item) { onInitializeItem(*item.object, item.index); }
    virtual void ItemCleared(const Item& item) = 0;
    virtual void ItemsCleared() {}
    virtual void WindowMoved(int /*first*/, int /*end*/) {}
    virtual void ItemErased(int /*dataIndex*/) {}
    virtual void ItemInserted(int /*dataIndex*/) {}
    virtual void ItemDying(const Item& /*item*/) {}

    bool IsReady() const;
    WarpGrid Grid() const;
    engine::Axis ScrollAxis() const;
    bool IsVertical() const { return arrangement == Arrangement::Vertical; }
    // Of the content, from the start of the list.
    float Offset() const;
    void SetOffset(float offset);
    float OwnLength() const { return GetRectTransform().Size()[Grid().Axis()]; }
    void SetDataCount(int count, int from);
    void ResizeContent();

    void UpdateWindow(int line);
    void UpdateWindow() { UpdateWindow(CurLine()); }
    void UpdateWindowIfMoved();
    // A spare one, or a copy of the template; none when there is no template.
    engine::Ref<engine::Object> TakeObject();
    engine::Ref<engine::Object> CopyTemplate();
    void ShowItem(int dataIndex, const engine::Ref<engine::Object>& object);
    void FillItem(const engine::Ref<engine::Object>& object, int dataIndex);
    void Place(const Item& item);
    void Recycle(std::size_t place);
    void RecycleAll();
    void ListenToView();

    const std::vector<Item>& Items() const { return listItem; }
    bool HasSpare() const { return !unUseItem.empty(); }

private:
    void OnMoved(engine::Vector2 position);
    void Notice(const engine::Delegate<void()>& notice);
    int WindowEnd(int line) const { return (line + viewCount) * std::max(maxPerLine, 1); }

    int m_dataCount = 0;
    int curScrollPerLineIndex = -1;
    // Each arrival at an edge is told once.
    bool m_moveTopOrEnd = false;
    std::vector<Item> listItem;
    std::deque<engine::Ref<engine::Object>> unUseItem;
    engine::Subscription m_moves;
};

}

#pragma once

#include "client/ui/framework/widgets/lists/WarpList.h"
#include "engine/base/Setting.h"

namespace Ombrin {

// A list whose entries are all of one size, and of which one can be selected.
class UIWarpContent : public WarpList {
public:
    // Objects that a list makes in a frame, so that opening one stops nobody. Below 1 all come at once.
    static inline engine::Setting<float> s_create_count_frame{1.0f};
    // All come at once here.
    bool createImmediately = false;
    // Moves onto the selected item.
    engine::Ref<engine::Object> selFrame;
    // A horizontal list stands in the middle while there is room.
    bool m_Center = false;

    // The object no longer shows this entry.
    engine::Delegate<void(engine::Object& go, int dataIndex)> onClearItem;
    // A throw has come to rest, at this position of the scroll view.
    engine::Delegate<void(float x, float y)> onMoveStop;

    // Fills all that is shown anew.
    void ChangeAllItem();
    // -1 for none.
    void SetSelectByIndex(int index);
    int SelectIndex() const { return m_curSelIndex; }

    void MoveToStart(bool immediately) override;
    void MoveTo(int index, bool immediately) override;
    void MoveToEnd(bool immediately) override;
    bool IsMoveEnd() const override;
    engine::Vector2 GetLocalPositionByIndex(int index) override;

    void Created() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields);

protected:
    void NeedItem(int dataIndex) override;
    void Fill(const Item& item) override;
    void ItemCleared(const Item& item) override;
    void ItemsCleared() override;
    void WindowMoved(int first, int end) override;
    void ItemErased(int dataIndex) override;
    void ItemInserted(int dataIndex) override;
    void ItemDying(const Item& item) override;

private:
    void ShowSelected(const Item& item);
    void PutFrame(engine::Transform& parent, bool isShown) const;
    void CreateWaiting();
    void MoveBy(float target, bool immediately);
    void Glide();
    void WatchThrow();

    int m_curSelIndex = -1;
    // Entries in sight that have no object yet.
    std::vector<int> waitCreateList;
    std::optional<float> m_moveTargetPos;
    bool m_scrollRectMoving = false;
};

}

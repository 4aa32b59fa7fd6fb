#pragma once

#include "client/ui/framework/widgets/lists/WarpList.h"

namespace Ombrin {

// A list whose rows have heights of their own, as those of a chat. In other arrangements all entries are of one size.
class UIDynamicWarpContent : public WarpList {
public:
    // The entry is no longer shown.
    engine::Delegate<void(int dataIndex)> onClearItem;
    // How high a row is. Asked once, when that has to be known; 0 stands for the height of a cell.
    engine::Delegate<float(int dataIndex)> onGetItemSize;

    // Starts over with other entries, but stays at the end when it is there.
    void ChangeAllItem(int count);
    void SetItemSizeData(int index, int size);
    float GetItemSizeData(int index);
    // Asks for all heights anew.
    void SetWarpDataCount();

    // They take all rows as equally high.
    void MoveToStart(bool immediately) override;
    void MoveTo(int index, bool immediately) override;
    void MoveToEnd(bool immediately) override;
    bool IsMoveEnd() const override;
    engine::Vector2 GetLocalPositionByIndex(int index) override;

    void EachFrame() override;

protected:
    void CountChanged(int from, int change) override;
    float ContentLength() override;
    int CurLine() override;
    void ItemCleared(const Item& item) override;
    void ItemsCleared() override { m_moveTargetPos.reset(); }

private:
    bool HasRows() const { return IsVertical() && maxPerLine == 1; }
    const WarpRows& Rows();
    void LayOut();
    // To a share of the way, from the start of the list.
    void MoveBy(float share, bool immediately);
    float Share() const;
    void SetShare(float share);

    // 0 for those that nobody knows yet.
    std::vector<float> m_itemSizeList;
    WarpRows m_rows;
    bool m_needUpdateContentSize = false;
    std::optional<float> m_moveTargetPos;
};

}

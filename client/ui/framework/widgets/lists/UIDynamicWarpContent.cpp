/*
 * Gives a list rows of differing heights, asked for when needed and remembered. m_itemSizeList
 * holds a height per entry, 0 while unknown, and m_rows the running sums made from it; a vertical
 * list with one entry per line takes its length, current line and positions from those sums, other
 * arrangements from the uniform grid. A height set from outside raises a flag that LayOut takes up
 * in the next frame or at an immediate move. Moves aim at a share of the scroll way, 0 at the
 * start and 1 at the end.
 */
#include "client/ui/framework/widgets/lists/UIDynamicWarpContent.h"

#include "engine/frame/Clock.h"

namespace Ombrin {

using engine::Vector2;

namespace {

// Units, and a share of the way.
constexpr float AtTheEnd = 0.1f;
// A glide covers part of the remaining way in a frame and would close in without arriving; this
// near, it jumps to the target.
constexpr float AtTheTarget = 0.01f;

}

// Keeps the height list as long as the data count. On removal change is negative, so place -
// change lies past the last erased height: -2 from 3 erases 3 and 4.
void UIDynamicWarpContent::CountChanged(int from, int change) {
    const auto place = m_itemSizeList.begin() + from;
    if (change > 0)
        m_itemSizeList.insert(place, static_cast<std::size_t>(change), 0.0f);
    else
        m_itemSizeList.erase(place, place - change);
    m_rows.MarkDirty();
}

const WarpRows& UIDynamicWarpContent::Rows() {
    m_rows.Refresh(DataCount(), cellHeightSpace, [this](int index) {
        const float height = GetItemSizeData(index);
        return height == 0 ? cellHeight : height;
    });
    return m_rows;
}

float UIDynamicWarpContent::ContentLength() {
    return HasRows() ? Rows().Length() : WarpList::ContentLength();
}

int UIDynamicWarpContent::CurLine() {
    return HasRows() ? Rows().RowAt(Offset()) : WarpList::CurLine();
}

Vector2 UIDynamicWarpContent::GetLocalPositionByIndex(int index) {
    return HasRows() ? Vector2(0, -Rows().StartOf(index)) : WarpList::GetLocalPositionByIndex(index);
}

// An answer of 0 is stored like an unknown height, so that entry is asked for again at the next
// rebuild.
float UIDynamicWarpContent::GetItemSizeData(int index) {
    if (index < 0 || index >= static_cast<int>(m_itemSizeList.size()))
        return 0;
    const auto place = static_cast<std::size_t>(index);
    if (m_itemSizeList[place] != 0)
        return m_itemSizeList[place];
    const float height = onGetItemSize(index);
    // Who was asked may have changed the list.
    return place < m_itemSizeList.size() ? m_itemSizeList[place] = height : 0;
}

void UIDynamicWarpContent::SetItemSizeData(int index, int size) {
    if (index < 0 || index >= static_cast<int>(m_itemSizeList.size()))
        return;
    const auto height = static_cast<float>(size);
    if (std::exchange(m_itemSizeList[static_cast<std::size_t>(index)], height) != height)
        m_needUpdateContentSize = true;
}

void UIDynamicWarpContent::SetWarpDataCount() {
    std::ranges::fill(m_itemSizeList, 0.0f);
    m_rows.MarkDirty();
}

void UIDynamicWarpContent::LayOut() {
    if (!std::exchange(m_needUpdateContentSize, false))
        return;
    m_rows.MarkDirty();
    ResizeContent();
    for (const Item& item : Items())
        Place(item);
}

void UIDynamicWarpContent::ItemCleared(const Item& item) {
    if (item.index >= 0)
        onClearItem(item.index);
}

void UIDynamicWarpContent::ChangeAllItem(int count) {
    if (!IsReady())
        return;
    // Read before the count changes, because the content length it depends on is about to be
    // replaced.
    const bool isAtEnd = IsMoveEnd();
    RecycleAll();
    // Going through 0 forgets the old heights even when the new count equals the old one, which
    // SetDataCount would otherwise pass over.
    SetDataCount(0, 0);
    SetDataCount(std::max(count, 0), 0);
    ListenToView();
    if (isAtEnd)
        SetShare(1);
    UpdateWindow();
}

float UIDynamicWarpContent::Share() const {
    const Vector2 position = scrollRect->Position();
    return IsVertical() ? 1 - position.y : position.x;
}

void UIDynamicWarpContent::SetShare(float share) {
    scrollRect->SetPosition(ScrollAxis(), IsVertical() ? 1 - share : share);
}

void UIDynamicWarpContent::MoveToStart(bool immediately) {
    MoveBy(0, immediately);
}

// With 11 entries, index 5 becomes 5 / 10 = 0.5. The divisor is at least 1, so a single entry does
// not divide by zero.
void UIDynamicWarpContent::MoveTo(int index, bool immediately) {
    if (DataCount() > 0)
        MoveBy(engine::Clamp01(static_cast<float>(index) / static_cast<float>(std::max(DataCount() - 1, 1))),
               immediately);
}

void UIDynamicWarpContent::MoveToEnd(bool immediately) {
    MoveBy(1, immediately);
}

void UIDynamicWarpContent::MoveBy(float share, bool immediately) {
    if (!scrollRect || !content)
        return;
    scrollRect->Stop();
    m_moveTargetPos = share;
    if (!immediately)
        return;
    m_moveTargetPos.reset();
    // A share is taken of the content length, so pending heights have to be applied first.
    LayOut();
    SetShare(share);
    UpdateWindowIfMoved();
}

bool UIDynamicWarpContent::IsMoveEnd() const {
    return !content || content->Size()[Grid().Axis()] - std::abs(Offset()) - OwnLength() < AtTheEnd;
}

void UIDynamicWarpContent::EachFrame() {
    LayOut();
    if (!m_moveTargetPos || !scrollRect)
        return;
    float share = engine::Lerp(Share(), *m_moveTargetPos, engine::Clock::FrameTime() * m_MoveSpeed);
    if (std::abs(share - *m_moveTargetPos) <= AtTheTarget) {
        share = *m_moveTargetPos;
        m_moveTargetPos.reset();
    }
    SetShare(share);
    UpdateWindowIfMoved();
}

}

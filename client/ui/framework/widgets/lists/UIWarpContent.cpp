/*
 * Shows entries of one size, spreads the making of their objects over frames and keeps track of a
 * selected entry. When WarpList needs an object and has no spare, the index may go into
 * waitCreateList, which EachFrame works off before it advances a glide and looks for the end of a
 * throw. The selection is an index, not an object: it outlives scrolling, follows insertions and
 * deletions through the hooks, and is drawn again whenever an item is filled. Init clears it, so a
 * selection has to be made afterwards.
 */
#include "client/ui/framework/widgets/lists/UIWarpContent.h"

#include "client/ui/framework/widgets/lists/UIWarpContentItem.h"
#include "engine/frame/Clock.h"
#include "schema/codec/Records.h"

namespace Ombrin {

using engine::Clock;
using engine::Ref;
using engine::Vector2;

namespace {

// Units a second from which on the view is thrown.
constexpr float ThrowSpeed = 10;
// Compared with a scroll position that runs from 0 to 1, so the last tenth of the way counts as
// the end.
constexpr float AtTheEnd = 0.1f;
constexpr float AtTheTarget = 0.01f;

}

void UIWarpContent::Fields(engine::FieldList& fields) {
    WarpList::Fields(fields);
    fields.Add("createImmediately", &UIWarpContent::createImmediately);
    fields.Add("selFrame", &UIWarpContent::selFrame);
    fields.Add("m_Center", &UIWarpContent::m_Center);
}

void UIWarpContent::Created() {
    WarpList::Created();
    // A script may have selected something before the list is seen.
    if (selFrame && m_curSelIndex < 0)
        selFrame->SetActive(false);
}

// Centring adds half of the free room: 3 columns with a step of 100 in a view of 500 move right by
// (500 - 300) / 2 = 100. Columns wider than the view give 0.
Vector2 UIWarpContent::GetLocalPositionByIndex(int index) {
    Vector2 position = WarpList::GetLocalPositionByIndex(index);
    if (m_Center && !IsVertical()) {
        const int columns = DataCount() / std::max(maxPerLine, 1);
        const auto width = static_cast<float>(columns * static_cast<int>(Grid().Step()));
        position.x += std::max(OwnLength() - width, 0.0f) / 2;
    }
    return position;
}

// A waiting entry has no item yet, so later window updates ask for it again; the check keeps it in
// the queue once.
void UIWarpContent::NeedItem(int dataIndex) {
    if (HasSpare() || createImmediately || s_create_count_frame < 1)
        WarpList::NeedItem(dataIndex);
    else if (!Contains(waitCreateList, dataIndex))
        waitCreateList.push_back(dataIndex);
}

void UIWarpContent::WindowMoved(int first, int end) {
    std::erase_if(waitCreateList, [=](int index) { return index < first || index >= end; });
}

void UIWarpContent::CreateWaiting() {
    // An item that became free, or moved, may show an entry that waits.
    std::erase_if(waitCreateList, [this](int index) { return GetItem(index) != nullptr; });
    const float most = s_create_count_frame < 1 ? static_cast<float>(waitCreateList.size()) : s_create_count_frame;
    // A fractional setting rounds up: 2.5 lets made run through 0, 1 and 2, which makes three
    // objects.
    for (float made = 0; made < most && !waitCreateList.empty(); ++made) {
        const int index = waitCreateList.front();
        // Taken out before the item is shown, since filling it may change the queue.
        waitCreateList.erase(waitCreateList.begin());
        ShowItem(index, CopyTemplate());
    }
}

void UIWarpContent::Fill(const Item& item) {
    // The look gets its index before the fill, so code run by the fill can read it. Selection
    // follows only if the object is still there.
    const Ref<UIWarpContentItem> look = item.object->GetComponent<UIWarpContentItem>();
    if (look)
        look->SetIndex(item.index);
    WarpList::Fill(item);
    if (item.object)
        ShowSelected(item);
}

void UIWarpContent::ShowSelected(const Item& item) {
    const bool isSelected = item.index == m_curSelIndex;
    if (const Ref<UIWarpContentItem> look = item.object->GetComponent<UIWarpContentItem>())
        look->SetSelect(isSelected);
    if (isSelected)
        PutFrame(item.object->GetTransform(), true);
}

void UIWarpContent::PutFrame(engine::Transform& parent, bool isShown) const {
    if (!selFrame)
        return;
    selFrame->GetTransform().SetParent(&parent, engine::Keep::LocalPlace);
    selFrame->GetTransform().SetLocalPosition(engine::Vector3(0));
    selFrame->SetActive(isShown);
}

void UIWarpContent::SetSelectByIndex(int index) {
    m_curSelIndex = index;
    // Hidden first, because the selected entry may be out of sight and then no item would move the
    // frame. Fill brings it back when the entry returns.
    if (selFrame)
        selFrame->SetActive(false);
    for (const Item& item : std::vector(Items())) {
        if (item.object)
            ShowSelected(item);
    }
}

void UIWarpContent::ItemCleared(const Item& item) {
    // The handler may destroy the object, hence the second check. m_curSelIndex stays as it is,
    // although the frame is hidden.
    if (item.index >= 0)
        onClearItem(*item.object, item.index);
    if (!item.object)
        return;
    if (const Ref<UIWarpContentItem> look = item.object->GetComponent<UIWarpContentItem>()) {
        look->SetIndex(-1);
        look->SetSelect(false);
    }
    if (item.index == m_curSelIndex && selFrame)
        selFrame->SetActive(false);
}

void UIWarpContent::ItemsCleared() {
    waitCreateList.clear();
    m_moveTargetPos.reset();
    SetSelectByIndex(-1);
}

// The frame must not go with an item.
void UIWarpContent::ItemDying(const Item& item) {
    if (selFrame && selFrame->GetTransform().IsBelow(item.object->GetTransform()))
        PutFrame(*content, false);
}

// With 5 selected, erasing 2 makes it 4, while erasing 5 keeps 5, now the entry that followed.
// DelItem has already refilled the moved items against the old index, so their marks are set anew
// here.
void UIWarpContent::ItemErased(int dataIndex) {
    if (dataIndex <= m_curSelIndex)
        SetSelectByIndex(dataIndex < m_curSelIndex ? m_curSelIndex - 1 : m_curSelIndex);
}

void UIWarpContent::ItemInserted(int dataIndex) {
    if (dataIndex <= m_curSelIndex)
        SetSelectByIndex(m_curSelIndex + 1);
}

void UIWarpContent::ChangeAllItem() {
    for (const Item& item : std::vector(Items())) {
        if (item.object)
            WarpList::Fill(item);
    }
}

void UIWarpContent::MoveToStart(bool immediately) {
    MoveBy(0, immediately);
}

void UIWarpContent::MoveTo(int index, bool immediately) {
    if (DataCount() == 0)
        return;
    const WarpGrid grid = Grid();
    const int line = grid.LineOf(std::clamp(index, 0, DataCount() - 1));
    MoveBy(line > 0 ? grid.Step() * static_cast<float>(line) - grid.gap[grid.Axis()] : 0, immediately);
}

void UIWarpContent::MoveToEnd(bool immediately) {
    MoveBy(ContentLength(), immediately);
}

void UIWarpContent::MoveBy(float target, bool immediately) {
    if (!content)
        return;
    if (scrollRect)
        scrollRect->Stop();
    // Content of 1000 in a view of 300 limits the target to 700; content shorter than the view
    // gives 0.
    m_moveTargetPos = std::clamp(target, 0.0f, std::max(ContentLength() - OwnLength(), 0.0f));
    if (!immediately)
        return;
    SetOffset(*m_moveTargetPos);
    // Dropped before the window is updated, because filling an item may start another move, whose
    // target must remain.
    m_moveTargetPos.reset();
    UpdateWindow();
}

bool UIWarpContent::IsMoveEnd() const {
    if (!scrollRect)
        return true;
    const Vector2 position = scrollRect->Position();
    return IsVertical() ? std::abs(position.y) <= AtTheEnd : std::abs(position.x - 1) <= AtTheEnd;
}

void UIWarpContent::Glide() {
    if (!m_moveTargetPos || !content)
        return;
    float offset = engine::Lerp(Offset(), *m_moveTargetPos, Clock::FrameTime() * m_MoveSpeed);
    if (std::abs(offset - *m_moveTargetPos) <= AtTheTarget) {
        offset = *m_moveTargetPos;
        m_moveTargetPos.reset();
    }
    SetOffset(offset);
    UpdateWindow();
}

void UIWarpContent::WatchThrow() {
    if (!scrollRect)
        return;
    const Vector2 speed = glm::abs(scrollRect->Velocity());
    const bool isMoving = speed.x > ThrowSpeed || speed.y > ThrowSpeed;
    // Fires once, in the frame where the speed falls back to the threshold; a drag that stayed
    // below it reports nothing.
    if (std::exchange(m_scrollRectMoving, isMoving) && !isMoving)
        onMoveStop(scrollRect->Position().x, scrollRect->Position().y);
}

void UIWarpContent::EachFrame() {
    CreateWaiting();
    Glide();
    WatchThrow();
}

}

/*
 * Switches the looks of a list item with its index and selection, and bends a vertical list by
 * shifting items sideways. The list calls SetIndex and SetSelect as an object is filled or
 * recycled, while the offset component works by itself each frame from the item's current height
 * in the view.
 */
#include "client/ui/framework/widgets/lists/UIWarpContentItem.h"

namespace Ombrin {

using engine::Vector3;

void UIWarpContentItem::Fields(engine::FieldList& fields) {
    fields.Add("m_SelectObj", &UIWarpContentItem::m_SelectObj);
    fields.Add("m_RejectObj", &UIWarpContentItem::m_RejectObj);
    fields.Add("m_ChangeObj", &UIWarpContentItem::m_ChangeObj);
    fields.Add("m_SelScale", &UIWarpContentItem::m_SelScale);
    fields.Add("m_TargetGraphic", &UIWarpContentItem::m_TargetGraphic);
    fields.Add("m_BgSprites", &UIWarpContentItem::m_BgSprites);
}

// Sprites repeat by remainder: with three of them, index 4 takes sprite 1. An index of -1 leaves
// the sprite alone.
void UIWarpContentItem::SetIndex(int dataIndex) {
    index = dataIndex;
    if (index >= 0 && m_TargetGraphic && !m_BgSprites.empty())
        m_TargetGraphic->SetSprite(m_BgSprites[static_cast<std::size_t>(index) % m_BgSprites.size()]);
}

void UIWarpContentItem::SetSelect(bool active) const {
    if (m_SelectObj)
        m_SelectObj->SetActive(active);
    if (m_RejectObj)
        m_RejectObj->SetActive(!active);
    // Deselecting sets a scale of 1, whatever scale the object had before.
    if (m_ChangeObj)
        m_ChangeObj->GetTransform().SetLocalScale(active ? m_SelScale : Vector3(1));
}

void UIWarpContentItemOffset::Fields(engine::FieldList& fields) {
    fields.Add("mStandardTran", &UIWarpContentItemOffset::mStandardTran);
    fields.Add("mCenterOffsetY", &UIWarpContentItemOffset::mCenterOffsetY);
    fields.Add("mRange", &UIWarpContentItemOffset::mRange);
    fields.Add("mRootTran", &UIWarpContentItemOffset::mRootTran);
    fields.Add("mTran", &UIWarpContentItemOffset::mTran);
}

void UIWarpContentItemOffset::Created() {
    if (!mTran)
        mTran = GetComponent<engine::RectTransform>();
}

// Measures the gap between a circle and its tangent: range 500 and distance 300 give 500 - 400 =
// 100. Limiting the distance to the range keeps the root from going negative.
float UIWarpContentItemOffset::OffsetAt(float distance, float range) {
    const float inside = std::min(std::abs(distance), range);
    return range - std::sqrt(range * range - inside * inside);
}

void UIWarpContentItemOffset::EachFrame() {
    if (!mStandardTran || !mTran || !mRootTran)
        return;
    const float distance = mStandardTran->LocalPosition().y + mTran->LocalPosition().y - mCenterOffsetY;
    const Vector3 place = mRootTran->LocalPosition();
    const float x = -OffsetAt(distance, mRange);
    if (place.x != x)
        mRootTran->SetLocalPosition({x, place.y, place.z});
}

}

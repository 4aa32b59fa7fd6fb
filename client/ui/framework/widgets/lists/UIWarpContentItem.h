#pragma once

#include "engine/ui/Image.h"

namespace Ombrin {

// How an item of a list shows that it is selected, and its place in the row.
class UIWarpContentItem : public engine::Component {
public:
    // Of the entry that it shows; -1 when it is spare.
    int Index() const { return index; }
    void SetIndex(int dataIndex);
    void SetSelect(bool active) const;

    static void Fields(engine::FieldList& fields);

private:
    int index = -1;
    // Seen while it is selected, and while it is not.
    engine::Ref<engine::Object> m_SelectObj, m_RejectObj;
    // Has this scale while it is selected.
    engine::Ref<engine::Object> m_ChangeObj;
    engine::Vector3 m_SelScale{1};
    // Entries take these sprites in turn.
    engine::Ref<engine::Image> m_TargetGraphic;
    std::vector<engine::Ref<engine::Sprite>> m_BgSprites;
};

// Bends a vertical list: items stand on a circle around the middle of the view.
class UIWarpContentItemOffset : public engine::Component {
public:
    void Created() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields);

    // How far an item stands to the left when it is so far from the middle.
    static float OffsetAt(float distance, float range);

private:
    engine::Ref<engine::RectTransform> mStandardTran, mRootTran, mTran;
    float mCenterOffsetY = 0;
    float mRange = 500;
};

}

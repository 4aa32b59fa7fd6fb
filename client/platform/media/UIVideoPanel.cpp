#include "client/platform/media/UIVideoPanel.h"

#include "client/platform/media/VideoMgr.h"

namespace Ombrin {

void UIVideoPanel::Arm(bool isArmed) {
    m_canContinue = isArmed;
    if (mTipObj)
        mTipObj->SetActive(isArmed);
}

void UIVideoPanel::OnPointerClick(engine::PointerEvent&) {
    if (!m_canContinue)
        Arm(true);
    else if (VideoMgr* const films = VideoMgr::instance())
        films->UIClickStop();
}

void UIVideoPanel::Fields(engine::FieldList& fields) {
    fields.Add("mTipObj", &UIVideoPanel::mTipObj);
}

}

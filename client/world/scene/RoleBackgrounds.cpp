/*
 * Shows one background out of several and hides the rest. Each class keeps its live instance and a
 * wanted number in statics, so a choice made before the scene exists is applied when the component
 * starts or is created.
 */
#include "client/world/scene/RoleBackgrounds.h"

namespace Ombrin {

using engine::Object;
using engine::Ref;

namespace {

// The shown object may be in the list too, as it is skipped there. A null one hides them all.
void ShowOnly(const Ref<Object>& shown, const std::vector<Ref<Object>>& all) {
    for (const Ref<Object>& one : all) {
        if (one && one != shown)
            one->SetActive(false);
    }
    if (shown)
        shown->SetActive(true);
}

}

void CreateBgObj::SwitchBgType(int occ) {
    s_Occ = occ;
    if (s_Inst)
        s_Inst->BgChange(occ);
}

void CreateBgObj::Started() {
    s_Inst = *this;
    BgChange(s_Occ);
}

void CreateBgObj::BgChange(int occ) const {
    std::vector<Ref<Object>> all = m_occBgObjs;
    all.push_back(m_defaultBg);
    ShowOnly(GetOccBg(occ), all);
}

Ref<Object> CreateBgObj::GetOccBg(int occ) const {
    // With types {3, 5}, class 5 gives place 1, while class 4 gives place 2, past the end, and so
    // the default. The second check covers a shorter list of backgrounds.
    const auto place = static_cast<std::size_t>(std::ranges::find(m_occTypes, occ) - m_occTypes.begin());
    return place < m_occTypes.size() && place < m_occBgObjs.size() ? m_occBgObjs[place] : m_defaultBg;
}

void CreateBgObj::Fields(engine::FieldList& fields) {
    fields.Add("default", &CreateBgObj::m_defaultBg);
    fields.Add("occupations", &CreateBgObj::m_occTypes);
    fields.Add("backgrounds", &CreateBgObj::m_occBgObjs);
}

void SelectBgObj::SelectBg(int index) {
    if (s_Inst)
        s_Inst->SelectBgByIndex(index);
    else
        s_Index = index;
}

void SelectBgObj::Created() {
    s_Inst = *this;
    SelectBgByIndex(s_Index);
}

void SelectBgObj::SelectBgByIndex(int index) const {
    if (index >= 0 && index < static_cast<int>(m_objs.size()))
        ShowOnly(m_objs[static_cast<std::size_t>(index)], m_objs);
}

}

/*
 * Keeps one tab of a group selected and tells listeners of it. A click or SetSelected changes the
 * tab's own flag, and Refresh then shows it; for a selected tab Refresh goes on to the group's
 * OnTabClick, which unselects the others and raises the group's onClick with the position, and
 * after that the tab's own onClick is raised. The group holds no index of its own: SelectIndex
 * reads the flags of the tabs. Tabs enter the group by themselves when they start, making one on
 * their parent if they have none.
 */
#include "client/ui/framework/widgets/buttons/RivexTab.h"

#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/ui/framework/events/EventTriggerListener.h"
#include "schema/codec/Records.h"

namespace Ombrin {

using engine::Ref;
using engine::Text;

void RivexTabGroup::Fields(engine::FieldList& fields) {
    fields.Add("tabs", &RivexTabGroup::tabs);
    fields.Add("m_changeColor", &RivexTabGroup::m_changeColor);
    fields.Add("m_activeColor", &RivexTabGroup::m_activeColor);
    fields.Add("m_inactiveColor", &RivexTabGroup::m_inactiveColor);
    fields.Add("m_AwakeDelegate", &RivexTabGroup::m_AwakeDelegate);
}

void RivexTabGroup::AddTab(const Ref<RivexTab>& tab) {
    // Scripts that take all tabs away count from 0 again.
    const auto isGone = [](const Ref<RivexTab>& each) { return !each || each->GetObject().IsPassedOver(); };
    if (std::ranges::all_of(tabs, isGone))
        tabs.clear();
    // A tab comes here from SetTabGroup and again from Started, but may stand in the list once, as
    // its place is its index.
    if (tab && !Contains(tabs, tab))
        tabs.push_back(tab);
}

Ref<RivexTab> RivexTabGroup::TabAt(int index) const {
    return index >= 0 && index < Count() ? tabs[static_cast<std::size_t>(index)] : Ref<RivexTab>();
}

int RivexTabGroup::SelectIndex() const {
    // The first one counts if several are marked; -1 means none.
    const auto selected = std::ranges::find_if(tabs, [](const auto& tab) { return tab && tab->m_Selected; });
    return selected == tabs.end() ? -1 : static_cast<int>(selected - tabs.begin());
}

// Those who hear of a selection may change the list: all walks are over a copy.
void RivexTabGroup::SetActiveTab(int tabIndex) {
    if (tabIndex < 0)
        return;
    // Past the end this is empty: then all tabs are unselected and none takes their place.
    const Ref<RivexTab> target = TabAt(tabIndex);
    for (const auto& tab : std::vector(tabs)) {
        if (tab && tab != target)
            tab->SetSelected(false);
    }
    // Last, as whoever hears of it may select another one.
    if (target)
        target->SetSelected(true);
}

void RivexTabGroup::SetActiveTab(const Ref<RivexTab>& tab) {
    if (!tab)
        return;
    for (const auto& each : std::vector(tabs)) {
        // Here the tab itself is unselected too, so that SetSelected finds a change and listeners
        // hear of it even if it was selected already. By index that takes m_Repeatable.
        if (each)
            each->SetSelected(false);
    }
    tab->SetSelected(true);
}

void RivexTabGroup::OnTabClick(const Ref<RivexTab>& tab) {
    const auto found = std::ranges::find(tabs, tab);
    const int position = found == tabs.end() ? 0 : static_cast<int>(found - tabs.begin());
    for (const auto& each : std::vector(tabs)) {
        // The flag is changed directly, not through SetSelected, so that just those that were
        // selected are drawn anew.
        if (each && each != tab && std::exchange(each->m_Selected, false))
            each->Refresh(false);
    }
    onClick.Raise(position);
}

void RivexTabGroup::SetTabRedPointActive(int tabIndex, bool value) {
    if (const Ref<RivexTab> tab = TabAt(tabIndex))
        tab->SetRedObjActive(value);
}

void RivexTabGroup::SetTabTagActive(int tabIndex, int index) {
    if (const Ref<RivexTab> tab = TabAt(tabIndex))
        tab->SetTagActive(index);
}

void RivexTabGroup::Started() {
    // A tab that is marked from the beginning draws itself silently in its own Started; this is
    // how listeners can hear of it.
    if (const int index = SelectIndex(); m_AwakeDelegate && index >= 0)
        onClick.Raise(index);
}

void RivexTab::Fields(engine::FieldList& fields) {
    fields.Add("m_Selected", &RivexTab::m_Selected);
    fields.Add("m_Repeatable", &RivexTab::m_Repeatable);
    fields.Add("m_SelectObj", &RivexTab::m_SelectObj);
    fields.Add("m_RejectObj", &RivexTab::m_RejectObj);
    fields.Add("m_ActiveObj", &RivexTab::m_ActiveObj);
    fields.Add("m_RedPointObj", &RivexTab::m_RedPointObj);
    fields.Add("m_TabGroup", &RivexTab::m_TabGroup);
    fields.Add("m_autoFindLabel", &RivexTab::m_autoFindLabel);
    fields.Add("m_TextList", &RivexTab::m_TextList);
    fields.Add("m_TagObjList", &RivexTab::m_TagObjList);
}

void RivexTab::Created() {
    // SetRedObjActive may have been called before this, and what it set must stay.
    if (!m_redPointInited)
        ObjectCommonUtils::SetActive(m_RedPointObj, false);
}

void RivexTab::Started() {
    EventTriggerListener::Get(GetObject()).onClick.Add(engine::Bind<&RivexTab::OnClick>(this));
    if (const Ref<RivexTabGroup> group = TabGroup())
        group->AddTab(this);
    // Draws the state without raising events.
    Refresh(true);
}

Ref<RivexTabGroup> RivexTab::TabGroup() {
    // Looked for when first needed. Without a parent it stays empty, and Refresh then raises
    // nothing.
    if (engine::Transform* const parent = GetTransform().Parent(); !m_TabGroup && parent)
        SetTabGroup(parent->GetObject().GetOrAddComponent<RivexTabGroup>());
    return m_TabGroup;
}

void RivexTab::SetTabGroup(const Ref<RivexTabGroup>& group) {
    m_TabGroup = group;
    if (group)
        group->AddTab(this);
}

void RivexTab::SetSelected(bool isSelected) {
    // A repeatable tab goes on even without a change, so selecting it again raises its events
    // again.
    if (!m_Repeatable && m_Selected == isSelected)
        return;
    m_Selected = isSelected;
    Refresh(false);
}

void RivexTab::SetRedObjActive(bool value) {
    m_redPointInited = true;
    ObjectCommonUtils::SetActive(m_RedPointObj, value);
}

void RivexTab::SetTagActive(int index) const {
    // One tag is shown at most: of three, index 1 shows the middle one, and -1 hides them all.
    for (std::size_t i = 0; i < m_TagObjList.size(); ++i)
        ObjectCommonUtils::SetActive(m_TagObjList[i], static_cast<int>(i) == index);
}

const std::vector<Ref<Text>>& RivexTab::Labels() {
    // The texts found are kept, so labels added later are not picked up. A list filled beforehand
    // is used as it is.
    if (m_TextList.empty() && m_autoFindLabel)
        m_TextList = GetObject().GetComponentsInChildren<Text>(engine::Search::WithInactive);
    return m_TextList;
}

Ref<Text> RivexTab::GetUILabelByIndex(int index) {
    const auto& labels = Labels();
    return index >= 0 && index < static_cast<int>(labels.size()) ? labels[static_cast<std::size_t>(index)]
                                                                 : Ref<Text>();
}

void RivexTab::OnClick() {
    if (IsClosed() || (m_Selected && !m_Repeatable))
        return;
    // The flag must be set before Refresh, which draws from it and tells the group just when it is
    // set.
    const bool isAgain = std::exchange(m_Selected, true);
    Refresh(false);
    if (isAgain)
        onClick.Raise();
}

void RivexTab::Refresh(bool only_refresh) {
    // The flag may have changed by now, but it is neither drawn nor told to the group.
    if (IsClosed())
        return;
    ObjectCommonUtils::SetActive(m_ActiveObj, m_Selected);
    ObjectCommonUtils::SetActive(m_RejectObj, !m_Selected);
    ObjectCommonUtils::SetActive(m_SelectObj, m_Selected);
    if (m_TabGroup && m_TabGroup->m_changeColor) {
        for (const Ref<Text>& label : Labels()) {
            if (label)
                label->SetColour(m_Selected ? m_TabGroup->m_activeColor : m_TabGroup->m_inactiveColor);
        }
    }
    // Unselecting ends here, so listeners hear of the tab that is chosen and not of those that are
    // left.
    if (only_refresh || !m_Selected)
        return;
    if (const Ref<RivexTabGroup> group = TabGroup()) {
        // The others are unselected in there before anybody hears, so a listener that asks for
        // SelectIndex finds the new tab.
        group->OnTabClick(this);
        onClick.Raise();
    }
}

}

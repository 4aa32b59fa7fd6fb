#pragma once

#include "engine/life/Event.h"
#include "engine/ui/Text.h"

namespace Ombrin {

class RivexTab;

// A row of tabs of which one is selected. Their places in the list are their numbers.
class RivexTabGroup : public engine::Component {
public:
    // With the number of the tab that was selected.
    engine::Event<int> onClick;

    void AddTab(const engine::Ref<RivexTab>& tab);
    void ClearTabs() { tabs.clear(); }
    int Count() const { return static_cast<int>(tabs.size()); }
    // None, -1, when no tab is selected.
    int SelectIndex() const;
    void SetActiveTab(int tabIndex);
    // One that is selected already is selected anew, and tells it.
    void SetActiveTab(const engine::Ref<RivexTab>& tab);
    // For a number that no tab has nothing happens.
    void SetTabRedPointActive(int tabIndex, bool value);
    void SetTabTagActive(int tabIndex, int index);

    void Started() override;
    static void Fields(engine::FieldList& fields);

private:
    friend class RivexTab;
    void OnTabClick(const engine::Ref<RivexTab>& tab);
    engine::Ref<RivexTab> TabAt(int index) const;

    std::vector<engine::Ref<RivexTab>> tabs;
    // Colours the labels of the tabs.
    bool m_changeColor = false;
    engine::Colour m_activeColor, m_inactiveColor;
    // Tells of the first selected tab when it starts.
    bool m_AwakeDelegate = true;
};

// One of several buttons, which shows whether it is selected.
class RivexTab : public engine::Component {
public:
    // When it becomes selected.
    engine::Event<> onClick;
    // Whether what lies behind it can be opened yet. Until then nothing selects it.
    engine::Delegate<bool()> OnGetFuncOpenHandler;

    bool IsSelected() const { return m_Selected; }
    void SetSelected(bool isSelected);
    // A click on the selected one selects it again.
    bool m_Repeatable = false;

    // The one it has, or that of the object above it, which gets one where there is none.
    engine::Ref<RivexTabGroup> TabGroup();
    void SetTabGroup(const engine::Ref<RivexTabGroup>& group);

    void SetRedObjActive(bool value);
    // Shows one of the tags and hides the others.
    void SetTagActive(int index) const;
    // None past the end.
    engine::Ref<engine::Text> GetUILabelByIndex(int index);

    void Created() override;
    void Started() override;
    static void Fields(engine::FieldList& fields);

private:
    friend class RivexTabGroup;
    void OnClick();
    void Refresh(bool only_refresh);
    bool IsClosed() const { return OnGetFuncOpenHandler && !OnGetFuncOpenHandler(); }
    const std::vector<engine::Ref<engine::Text>>& Labels();

    bool m_Selected = false;
    engine::Ref<engine::Object> m_SelectObj, m_RejectObj, m_ActiveObj, m_RedPointObj;
    engine::Ref<RivexTabGroup> m_TabGroup;
    bool m_autoFindLabel = true;
    std::vector<engine::Ref<engine::Text>> m_TextList;
    std::vector<engine::Ref<engine::Object>> m_TagObjList;
    bool m_redPointInited = false;
};

}

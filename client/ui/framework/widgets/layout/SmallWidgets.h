#pragma once

#include "engine/ui/Layout.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/PointerEvent.h"

namespace Ombrin {

// Makes another rectangle as large as its own, and a little larger or smaller.
class RivexRectFitter : public engine::InterfaceComponent, public engine::LayoutController {
public:
    engine::Ref<engine::RectTransform> m_TargetRect;
    float m_OffSetX = 0, m_OffSetY = 0;
    // 0 for none.
    float m_MinWidth = 0, m_MinHeight = 0;

    void SetHorizontalFit(engine::Fit fit);
    void SetVerticalFit(engine::Fit fit);
    void ReFresh();

    void LayOut(engine::Axis axis) override;
    void RectChanged() override { ReFresh(); }
    void Enabled() override { ReFresh(); }
    void Disabled() override { MarkTarget(); }
    static void Fields(engine::FieldList& fields);

private:
    void MarkTarget() const;

    engine::Fit m_HorizontalFit = engine::Fit::Unconstrained, m_VerticalFit = engine::Fit::Unconstrained;
    bool m_isFitting = false;
};

// Shows something only while its own place is inside the mask around it. Looks now and then.
class CheckMaskVisible : public engine::InterfaceComponent {
public:
    engine::Ref<engine::Object> m_TargetObj;

    void Created() override;
    void Enabled() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    bool IsInside() const;

    bool m_Horizontal = true, m_Vertical = true;
    float m_CheckInterval = 1;
    // The nearest one above when none is set.
    engine::Ref<engine::RectTransform> m_MaskTrans;
    float m_checkTime = 0;
};

// Marks a place in a panel.
class UIDepth : public engine::Component {};

// Stands where other systems have a browser inside the panel.
class UIBrowser : public engine::Component {
public:
    void Navigate(const std::string& url);
    void SetRegisterFunction(const std::string&, const std::string&, const std::string&) {}
    void EvalJS(const std::string&) {}
    void SetNewWindowMode(int) {}
};

// Tells the log that it was hit.
class ClickObject : public engine::Component, public engine::PointerClickHandler {
public:
    void OnPointerClick(engine::PointerEvent& event) override;
};

}

#pragma once

#include "engine/ui/PointerEvent.h"

namespace Ombrin {

// Lies over a film that can be skipped. The first tap shows how, the second does it.
class UIVideoPanel final : public engine::Component, public engine::PointerClickHandler {
public:
    engine::Ref<engine::Object> mTipObj;

    void Enabled() override { Arm(false); }
    void OnPointerClick(engine::PointerEvent& event) override;
    static void Fields(engine::FieldList& fields);

private:
    void Arm(bool isArmed);

    bool m_canContinue = false;
};

}

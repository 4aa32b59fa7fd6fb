#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace Ombrin {

// Tells testers which build runs where, and what it talks to.
class DebugPanel : public engine::Component {
public:
    void ShowDebugInfos();

    void Created() override;
    static void Fields(engine::FieldList& fields);

private:
    engine::Ref<engine::Text> m_infoText;
    engine::Ref<engine::Button> m_closeBtn;
};

}

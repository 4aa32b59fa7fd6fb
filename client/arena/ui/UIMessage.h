#pragma once

#include "engine/ui/CanvasParts.h"
#include "engine/ui/Text.h"

namespace Vortak_UI {

// Short messages. A new one pops up where the template stands and moves the others up; each fades away by itself.
class UIMessage final : public engine::InterfaceComponent {
public:
    bool enableZoom = true, fadeOut = true, scaleDown = true;
    engine::Ref<engine::Text> msgObj;

    static void Fields(engine::FieldList& fields);
    void Started() override;
    // What is still to be read goes with it.
    void Disabled() override;
    // In the template's colour without one.
    void Display(const std::string& message, std::optional<engine::Colour> colour = {});

private:
    engine::Task Live(engine::Ref<engine::Object> message);

    // The oldest first.
    std::vector<engine::Ref<engine::Object>> m_messages;
    int m_counter = 0;
};

}

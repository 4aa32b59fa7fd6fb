#pragma once

#include "engine/ui/Text.h"

namespace Vortak_UI {

// Texts that rise from a place in the arena and fade.
class UITextOverlay final : public engine::InterfaceComponent {
public:
    // Is copied for each text.
    engine::Ref<engine::Text> label;
    float textDuration = 0.5f;

    static void Fields(engine::FieldList& fields);
    void Created() override;
    void Disabled() override;

    // Near that place; in the label's colour without one.
    void Show(engine::Vector3 place, const std::string& text, float scale, std::optional<engine::Colour> colour = {});

private:
    engine::Ref<engine::Text> FreeLabel();
    engine::Task Rise(engine::Ref<engine::Text> text, engine::Vector3 place);
    engine::Task Pop(engine::Ref<engine::Transform> text);

    std::vector<engine::Ref<engine::Text>> m_labels;
};

}

#pragma once

#include "engine/ui/Layouts.h"
#include "engine/ui/Text.h"

namespace Ombrin {

// The ground behind a text. It grows with the text to a largest width; from there on the text goes on in the next line.
class AutoTextBg : public engine::InterfaceComponent {
public:
    int MaxWidth = 500;
    // The child "content", and the fitter on the own object.
    engine::Ref<engine::Text> text;
    engine::Ref<engine::ContentFitter> sizeFitter;

    void Enabled() override;
    void EachFrame() override { UpdateTextBg(); }
    static void Fields(engine::FieldList& fields);

private:
    void UpdateTextBg();

    // Whether the text is wider than one line may be; not known at first.
    std::optional<bool> isOverMax;
};

}

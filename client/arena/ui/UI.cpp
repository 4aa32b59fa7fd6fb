/*
 * Small helpers for the arena's widgets: the screen's width measured against the reference width,
 * a copy of a template set beside it, and a change of a graphic's alpha that keeps its colour.
 */
#include "client/arena/ui/UI.h"

#include "engine/graphics/Graphics.h"

namespace Vortak_UI {

float UI::GetScaleFactor() {
    // A screen 1200 pixels wide gives 1.5.
    return static_cast<float>(engine::Screen::Width()) / referenceWidth;
}

engine::Ref<engine::Object> UI::Clone(const engine::Object& original, const std::string& name, engine::Vector3 offset) {
    const engine::Transform& from = original.GetTransform();
    const engine::Ref<engine::Object> copy = original.Copy(from.Parent());
    copy->SetName(name.empty() ? original.Name() : name);
    copy->GetTransform().SetLocalPosition(from.LocalPosition() + offset);
    // The scale becomes 1 whatever the original's was.
    copy->GetTransform().SetLocalScale(engine::Vector3(1));
    return copy;
}

void UI::SetAlpha(engine::Graphic& graphic, float alpha) {
    engine::Colour colour = graphic.GetColour();
    colour.a = alpha;
    graphic.SetColour(colour);
}

}

/*
 * Offers a method for each kind of widget. Each takes the parent to hang it under and gives back
 * the component that a caller goes on to use, so calls can be nested by passing on a transform.
 * The only state is the set of pictures, so one kit can make many widgets.
 */
#pragma once

#include "tests/support/form/FormShapes.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ScrollView.h"

namespace Ombrin::Sample {

// Puts widgets together out of rectangles, pictures and texts. Places count from the parent's upper left corner, down.
class WidgetKit {
public:
    template <class T>
    using Ref = engine::Ref<T>;
    using Transform = engine::Transform;
    using Rect = engine::Rect;
    using Colour = engine::Colour;

    static constexpr Colour Gold{0.93f, 0.8f, 0.53f, 1}, Pale{0.87f, 0.91f, 0.98f, 1}, Faint{0.52f, 0.6f, 0.72f, 1};
    // Both the row in a dropdown and the height of its open list are reckoned from this.
    static constexpr float RowHeight = 34;

    // Drawn once for each kit, when it is made.
    const FormShapes shapes = FormShapes::Draw();

    engine::RectTransform& AddRect(std::string name, Transform& parent, Rect place) const;
    Ref<engine::Image> AddImage(std::string name, Transform& parent, Rect place, const Ref<engine::Sprite>& sprite,
                                Colour colour = {}) const;
    Ref<engine::Text> AddText(Transform& parent, Rect place, std::string text, int size, Colour colour) const;
    Ref<engine::Button> AddButton(Transform& parent, Rect place, std::string text) const;
    Ref<engine::InputField> AddField(Transform& parent, Rect place, std::string hint) const;
    Ref<engine::Toggle> AddToggle(Transform& parent, Rect place, std::string text) const;
    Ref<engine::Slider> AddSlider(Transform& parent, Rect place) const;
    Ref<engine::ScrollView> AddList(Transform& parent, Rect place) const;
    Ref<engine::Dropdown> AddDropdown(Transform& parent, Rect place) const;

private:
    // Takes no place, unlike the others, as it fixes itself to the right edge of the view.
    Ref<engine::ScrollBar> AddScrollBar(Transform& view) const;
};

}

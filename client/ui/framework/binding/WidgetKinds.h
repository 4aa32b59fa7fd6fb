#pragma once

#include "engine/object/Object.h"

namespace engine {
class Button;
class Dropdown;
class Image;
class InputField;
class RawImage;
class RectTransform;
class ScrollBar;
class Slider;
class Text;
class Toggle;
class TweenAnimation;
class TweenPath;
}
namespace Xj::UI {
class Outline;
}
namespace Voltis {
class ControlLuaBehaviour;
}

namespace Ombrin {

class AddMoneyPanel;
class ButtonScaleForClick;
class ChargeSliderPanel;
class CustomRawImageController;
class OmbrinUIAvatar;
class RawImageController;
class RivexDoubleDeckSlider;
class RivexGradient;
class RivexProgressbar;
class RivexRichText;
class RivexSlider;
class RivexSprite;
class RivexTabGroup;
class UIBrowser;
class UIDragItem;
class UIDynamicWarpContent;
class UIFxController;
class UIRenderTextureAtlasIcon;
class UIVideoWidget;
class UIWarpContent;

namespace detail {
template <class... T>
struct TypeList {};
}

// The widgets that scripts can reach, by the codes that they have for their kinds, from 1 on. Code 10 is the node of a
// scroll view, 13 any object, and 11 nothing. The last two have no code for scripts, but ids as the others.
using WidgetTypes =
    detail::TypeList<engine::Image, engine::Text, engine::Button, engine::RawImage, engine::Toggle, engine::Slider,
                     engine::ScrollBar, engine::Dropdown, engine::InputField, engine::Transform, void, UIWarpContent,
                     engine::Object, Voltis::ControlLuaBehaviour, engine::RectTransform, RivexTabGroup,
                     UIRenderTextureAtlasIcon, RivexSprite, RivexRichText, OmbrinUIAvatar, UIDynamicWarpContent,
                     RawImageController, UIFxController, RivexProgressbar, RivexSlider, RivexDoubleDeckSlider,
                     RivexGradient, ButtonScaleForClick, AddMoneyPanel, Xj::UI::Outline, UIVideoWidget,
                     CustomRawImageController, UIDragItem, UIBrowser, ChargeSliderPanel, engine::TweenAnimation,
                     engine::TweenPath>;

namespace detail {
template <class T, class... All>
constexpr int CodeIn(TypeList<All...>) {
    int code = 0;
    bool isFound = false;
    ((isFound = isFound || (++code, std::is_same_v<T, All>)), ...);
    return isFound ? code : 0;
}
}

// WidgetCode<engine::Text> is 2, and 0 what is no widget for scripts.
template <class T>
constexpr int WidgetCode = detail::CodeIn<T>(WidgetTypes());

// What holds for all widgets of a kind.
struct WidgetKind {
    // The kind whose ids these count with: a rich text is a text.
    int list = 0;
    // An absent widget gets no id of this kind.
    bool refusesMissing = false;
    // The ids end when the panel's script does.
    bool isEmptied = true;
    // The widget of this kind at a place below an object: of a name that is found anywhere below, or of a path. None for
    // kinds without a code for scripts.
    engine::Ref<engine::Mortal> (*find)(const engine::Ref<engine::Object>& root, std::string_view place) = nullptr;
    // Whether a widget of the list is of this very kind.
    bool (*isOne)(const engine::Mortal& widget) = nullptr;

    // None for a code that stands for nothing.
    static const WidgetKind* Of(int code);
};

// The object that a widget is on, or is.
engine::Object* ObjectOf(engine::Mortal* widget);

}

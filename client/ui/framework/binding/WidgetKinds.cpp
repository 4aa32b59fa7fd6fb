/*
 * Builds a table at compile time that tells for each type in WidgetTypes how to find such a widget
 * below an object, how to recognise it and how its ids are treated. The position in that type list
 * is the code that scripts use, so moving a type there changes its code. WidgetKind::Of turns a
 * code into its entry, and WidgetRegistry chooses its lists by what the entry says.
 */
#include "client/ui/framework/binding/WidgetKinds.h"

#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/ui/framework/binding/LuaBehaviour.h"
#include "client/ui/framework/widgets/RawImageController.h"
#include "client/ui/framework/widgets/bars/RivexDoubleDeckSlider.h"
#include "client/ui/framework/widgets/bars/RivexProgressbar.h"
#include "client/ui/framework/widgets/bars/RivexSlider.h"
#include "client/ui/framework/widgets/buttons/PressFeedback.h"
#include "client/ui/framework/widgets/buttons/RivexTab.h"
#include "client/ui/framework/widgets/drag/UIDragComponent.h"
#include "client/ui/framework/widgets/icons/CustomRawImageController.h"
#include "client/ui/framework/widgets/icons/RivexSprite.h"
#include "client/ui/framework/widgets/icons/UIRenderTextureAtlasIcon.h"
#include "client/ui/framework/widgets/layout/ItemPanels.h"
#include "client/ui/framework/widgets/layout/SmallWidgets.h"
#include "client/ui/framework/widgets/lists/UIDynamicWarpContent.h"
#include "client/ui/framework/widgets/lists/UIWarpContent.h"
#include "client/ui/framework/widgets/media/UIVideoWidget.h"
#include "client/ui/framework/widgets/shapes/RivexGradient.h"
#include "client/ui/framework/widgets/text/Outline.h"
#include "client/ui/framework/widgets/text/RivexRichText.h"
#include "engine/motion/TweenAnimation.h"
#include "engine/motion/TweenPath.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ScrollView.h"

namespace Ombrin {

using engine::Mortal;
using engine::Object;
using engine::Ref;
using engine::Transform;

namespace {

// An Object is reached through the transform at the place, which may be absent and is tested
// before use. ControlLuaBehaviour has a lookup of its own that can add the component, so that a
// plain row can become a part with widget ids.
template <class T>
Ref<Mortal> Find(const Ref<Object>& root, std::string_view place) {
    if constexpr (std::is_same_v<T, Object>) {
        const Ref<Transform> found = ObjectCommonUtils::GetTransChild(root->GetTransform(), place);
        return found ? Ref<Mortal>(found->GetObject()) : Ref<Mortal>();
    } else if constexpr (std::is_same_v<T, Transform>) {
        return ObjectCommonUtils::GetTransChild(root->GetTransform(), place);
    } else if constexpr (std::is_same_v<T, Voltis::ControlLuaBehaviour>) {
        return ObjectCommonUtils::GetChildComponentOrAdd<T>(root, place);
    } else {
        return ObjectCommonUtils::GetChildComponent<T>(root, place);
    }
}

// Figures in panels are built above them, and known here by their name alone.
bool IsAvatar(const Mortal& widget) {
    const auto* const component = dynamic_cast<const engine::Component*>(&widget);
    return component && component->Type().shortName == "OmbrinUIAvatar";
}

Ref<Mortal> FindAvatar(const Ref<Object>& root, std::string_view place) {
    const Ref<Object> object = ObjectCommonUtils::GetChild(root, place);
    if (!object)
        return {};
    const auto components = object->GetComponents<engine::Component>();
    const auto found = std::ranges::find_if(components, [](auto& each) { return IsAvatar(*each); });
    return found != components.end() ? Ref<Mortal>(*found) : Ref<Mortal>();
}

// Compares exact types: a class derived from a listed one does not count.
template <class T, class... All>
constexpr bool IsOneOf = (std::is_same_v<T, All> || ...);

// The entry for void keeps find and isOne empty, and Of takes the empty isOne as the sign of a
// code without a kind.
template <class T>
constexpr WidgetKind Describe() {
    WidgetKind kind;
    // Has to be apart from the general branch, whose dynamic_cast needs the whole class and not
    // just its declaration.
    if constexpr (std::is_same_v<T, OmbrinUIAvatar>) {
        kind.find = &FindAvatar;
        kind.isOne = &IsAvatar;
    } else if constexpr (!std::is_void_v<T>) {
        if constexpr (!IsOneOf<T, engine::TweenAnimation, engine::TweenPath>)
            kind.find = &Find<T>;
        kind.isOne = [](const Mortal& widget) { return dynamic_cast<const T*>(&widget) != nullptr; };
    }
    // Rich text has code 19 but list 2, so its ids are counted together with those of
    // engine::Text.
    kind.list = std::is_same_v<T, RivexRichText> ? WidgetCode<engine::Text> : WidgetCode<T>;
    kind.refusesMissing =
        IsOneOf<T, Object, engine::RectTransform, UIVideoWidget, UIWarpContent, UIDynamicWarpContent, RivexTabGroup>;
    // The kinds named here keep their ids through WidgetRegistry::PanelClear. That asks by the
    // code of the list, so for rich texts the entry of engine::Text decides.
    kind.isEmptied = !IsOneOf<T, UIVideoWidget, UIDynamicWarpContent, OmbrinUIAvatar, CustomRawImageController,
                              RivexProgressbar, RivexSlider, RivexDoubleDeckSlider, RivexGradient, ButtonScaleForClick,
                              AddMoneyPanel, ChargeSliderPanel, Xj::UI::Outline, UIDragItem, UIBrowser>;
    return kind;
}

template <class... T>
constexpr auto DescribeAll(detail::TypeList<T...>) {
    // The pack expands in the order of the type list, which puts code 1 at index 0.
    return std::array{Describe<T>()...};
}

constexpr auto Kinds = DescribeAll(WidgetTypes());

}

const WidgetKind* WidgetKind::Of(int code) {
    // The 37 types have the codes 1 to 37. The 0 that WidgetCode gives for an unlisted type ends
    // here, and 11 at the test of isOne below.
    if (code < 1 || code > static_cast<int>(Kinds.size()))
        return nullptr;
    const WidgetKind& kind = Kinds[static_cast<std::size_t>(code - 1)];
    return kind.isOne ? &kind : nullptr;
}

// A null widget gives null, as both casts pass it through.
Object* ObjectOf(Mortal* widget) {
    if (auto* const component = dynamic_cast<engine::Component*>(widget))
        return &component->GetObject();
    return dynamic_cast<Object*>(widget);
}

}

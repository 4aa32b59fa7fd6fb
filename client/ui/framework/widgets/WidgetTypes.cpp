/*
 * Makes the widgets' component types known to the engine's type registry, where they can be found
 * by name. AddWidgetTypes has to run before content that names one of them is loaded. A new widget
 * needs both its include above, since the template works on the complete class, and a place in one
 * of the lists.
 */
#include "client/ui/framework/widgets/WidgetTypes.h"

#include "client/ui/framework/events/EventTriggerListener.h"
#include "client/ui/framework/events/PastEvent.h"
#include "client/ui/framework/widgets/PanelTemplates.h"
#include "client/ui/framework/widgets/RawImageController.h"
#include "client/ui/framework/widgets/RivexCamera.h"
#include "client/ui/framework/widgets/bars/RivexDoubleDeckSlider.h"
#include "client/ui/framework/widgets/bars/RivexProgressbar.h"
#include "client/ui/framework/widgets/bars/RivexSlider.h"
#include "client/ui/framework/widgets/bars/RivexSwitchButton.h"
#include "client/ui/framework/widgets/buttons/KeyButton.h"
#include "client/ui/framework/widgets/buttons/PressFeedback.h"
#include "client/ui/framework/widgets/buttons/PressWidgets.h"
#include "client/ui/framework/widgets/buttons/RivexTab.h"
#include "client/ui/framework/widgets/buttons/RuleButton.h"
#include "client/ui/framework/widgets/drag/UIDragComponent.h"
#include "client/ui/framework/widgets/effects/UIFxController.h"
#include "client/ui/framework/widgets/icons/CustomRawImageController.h"
#include "client/ui/framework/widgets/icons/RivexSprite.h"
#include "client/ui/framework/widgets/icons/UIRenderTextureAtlasIcon.h"
#include "client/ui/framework/widgets/layout/AutoUIScale.h"
#include "client/ui/framework/widgets/layout/ItemPanels.h"
#include "client/ui/framework/widgets/layout/OfflineProduceTween.h"
#include "client/ui/framework/widgets/layout/SmallWidgets.h"
#include "client/ui/framework/widgets/lists/UIDynamicWarpContent.h"
#include "client/ui/framework/widgets/lists/UIWarpContent.h"
#include "client/ui/framework/widgets/lists/UIWarpContentItem.h"
#include "client/ui/framework/widgets/media/UIEntityPos.h"
#include "client/ui/framework/widgets/media/UIVideoWidget.h"
#include "client/ui/framework/widgets/shapes/Mirrors.h"
#include "client/ui/framework/widgets/shapes/RivexCircleImage.h"
#include "client/ui/framework/widgets/shapes/RivexGradient.h"
#include "client/ui/framework/widgets/text/Outline.h"
#include "client/ui/framework/widgets/text/RivexFontsController.h"
#include "client/ui/framework/widgets/text/RivexTextOnClick.h"
#include "client/ui/framework/widgets/text/Typewriter.h"

namespace Ombrin {

using engine::Types;

// The calls are grouped roughly like the folders of the headers, which helps to find a type but
// carries no other meaning here.
void AddWidgetTypes() {
    // The widgets whose headers lie directly in the widgets folder. The custom variant of
    // RawImageController is listed with the icons.
    Types::Add<PanelTemplates, RawImageController, RivexCamera>();
    // Text, its fonts and its effects. Outline lives in a namespace of its own and has to be
    // written with it.
    Types::Add<SpriteAsset, SpriteGraphic, RivexFontsController, RivexRichText, RivexTextOnClick,
               RivexRichTextAlphaUpdater, LimitVisibleCharacters, Typewriter, Xj::UI::Outline>();
    Types::Add<ImageMirror, RawImageMirror, RivexGradient, RivexCircleImage, RivexCircleRawImage>();
    Types::Add<RivexDoubleDeckSlider, RivexSlider, RivexProgressbar, RivexSwitchButton>();
    // What is pressed: tabs with their group, and the kinds of buttons.
    Types::Add<RivexTab, RivexTabGroup, RivexButtonEx, RivexButtonFobid, RivexRepeatButton, SkillDragEvent, RuleButton,
               KeyButton>();
    // Listeners and feedback that sit beside another widget and react to its events.
    Types::Add<EventTriggerListener, PastEvent, UIPlaySound, ButtonScaleForClick, UIPlayEffect>();
    Types::Add<UIDragComponent, UIDragItem, UIDragScrollRect>();
    // Lists, together with the items that they are filled with.
    Types::Add<UIWarpContent, UIWarpContentItem, UIWarpContentItemOffset, UIDynamicWarpContent>();
    Types::Add<UIRenderTextureAtlasIcon, RivexSprite, CustomRawImageController>();
    // Particle effects within the interface.
    Types::Add<UIParticleGraphic, UIFxController, UIStaticFxController, RivexParticleAdapterResolution>();
    // Layout helpers, small panels and media, which share one call.
    Types::Add<RivexRectFitter, CheckMaskVisible, AutoUIScale, UIDepth, UIBrowser, ClickObject, ChargeSliderPanel,
               AddMoneyPanel, OfflineProduceTween, OfflineProduceItem, UIEntityPos, UIVideoWidget>();
}

}

/*
 * Lets scripts change what a panel's pictures show: sprites, icons, heads, progress bars and raw
 * textures, with their colour and grayness. Small rules filter the arguments that scripts send,
 * such as empty names or negative values, before the widget sees them. Textures from the resource
 * manager and from Base64 text both end in ShowTexture, the one place that puts them on an image.
 * ShowGray is also declared for the other function tables.
 */
#include "client/api/panels/PanelFunctions.h"
#include "client/resources/loading/ResourceManager.h"
#include "client/ui/framework/widgets/RawImageController.h"
#include "client/ui/framework/widgets/bars/RivexProgressbar.h"
#include "client/ui/framework/widgets/icons/CustomRawImageController.h"
#include "client/ui/framework/widgets/icons/GraphicGray.h"
#include "client/ui/framework/widgets/icons/RivexSprite.h"
#include "client/ui/framework/widgets/icons/UIRenderTextureAtlasIcon.h"
#include "engine/digest/Base64.h"

namespace Ombrin {

using engine::Image;
using engine::ImageType;
using engine::Material;
using engine::RawImage;
using engine::Ref;
using engine::Texture;
using Voltis::PanelWidgets;

namespace {

constexpr auto SetImageGray = [](Image& image, bool state) {
    // An image without a sprite keeps its material, whichever state is asked for.
    if (image.GetSprite())
        ShowGray(image, state);
};

constexpr auto SetImageType = [](Image& image, std::string_view type) {
    constexpr std::pair<std::string_view, ImageType> types[] = {
        {"sliced", ImageType::Sliced}, {"tiled", ImageType::Tiled}, {"filled", ImageType::Filled}};
    // The comparison is exact, so "Sliced" with a capital, an empty string or any unknown word
    // gives Simple.
    const auto found = std::ranges::find_if(types, [type](auto& each) { return each.first == type; });
    image.SetType(found == std::end(types) ? ImageType::Simple : found->second);
};

constexpr auto SetImageColor = [](Image& image, int r, int g, int b, int a) {
    // Turns 0..255 into 0..1: 255 becomes 1 and 51 becomes 0.2. Nothing is clamped here, so 510 is
    // passed on as 2.
    const auto part = [](int value) { return static_cast<float>(value) / 255; };
    image.SetColour({part(r), part(g), part(b), part(a)});
};

// With no texture the image keeps its old picture and its enabled state, so callers can pass on a
// failed or unfinished load without checking it.
void ShowTexture(const Ref<RawImage>& image, const Ref<Texture>& texture) {
    if (!image || !texture)
        return;
    image->SetEnabled(true);
    image->SetTexture(texture);
}

// Scripts name pictures; an empty name is for none that they know yet.
template <class Widget, void (Widget::*set)(const std::string&)>
constexpr auto SetByName = [](Widget& widget, const std::string& name) {
    // The setter is a template argument, not a capture, because ByPanel has to be able to build
    // the rule with F().
    if (!name.empty())
        (widget.*set)(name);
};

constexpr auto SetNativeSize = [](RivexSprite& sprite) {
    if (const Ref<Image> image = sprite.GetImage())
        image->SetNativeSize();
};

constexpr auto SetCustomHead = [](CustomRawImageController& image, int role, const std::string& portrait) {
    // Here an empty portrait is an order to clear the image, unlike the empty names that SetByName
    // ignores.
    if (portrait.empty())
        image.ClearRawImage();
    else
        image.SetCustomHead(role, portrait);
};

constexpr auto SetAnchorHead = [](CustomRawImageController& image, const std::string& url) {
    if (url.empty())
        image.ClearRawImage();
    else
        image.SetAnchorHead(url);
};

constexpr auto SetBarValue = [](RivexProgressbar& bar, float value) {
    // A negative value leaves the bar as it was, while 0 is a real value and is set.
    if (value >= 0)
        bar.SetValue(value);
};

constexpr auto SetBarCount = [](RivexProgressbar& bar, int count) {
    // Only 0 is skipped; a negative count goes through to the bar.
    if (count != 0)
        bar.SetCount(count);
};

constexpr auto SetLocalRawImage = [](RawImage& image, const std::string& key, bool isPackaged) {
    const Ref<RawImage> shown = image;
    // The texture can come as LoadTexture's result or through this callback, and both ways lead to
    // ShowTexture. If the result is null, the direct call changes nothing and the picture waits
    // for the callback.
    const auto show = engine::Bind(&image, [shown](const Ref<Texture>& texture) { ShowTexture(shown, texture); });
    ShowTexture(shown, Common::ResourceManager::LoadTexture(key, isPackaged, show));
};

constexpr auto SetGrayShare = [](RawImage& image, float share) {
    // An image without a material is skipped. The share is written to the shader property as it
    // comes, with no clamping.
    if (const Ref<Material> material = image.GetMaterial())
        material->Set("_Percent", share);
};

// Takes the panel as a Ref that may be null, so that a missing panel can be logged. A missing
// image is passed over silently, and text that is not Base64 is logged with the image's
// description. Bytes that decode but give no texture leave the old picture, through the check in
// ShowTexture.
void ShowBase64(const Ref<PanelWidgets>& owner, int id, std::string_view base64) {
    if (!owner)
        return engine::LogError("t_lua == null");
    const Ref<RawImage> image = owner->widgets.Get<RawImage>(id);
    if (!image)
        return;
    if (const auto bytes = engine::FromBase64(base64))
        ShowTexture(image, engine::Texture2D::FromFile(*bytes, "a script's picture"));
    else
        engine::LogError("The picture for {0} is not Base64", image->Describe());
}

}

// Going back to normal clears whatever material the graphic has, including one that was set for
// another purpose.
void ShowGray(engine::Graphic& graphic, bool isGray) {
    if (isGray)
        SetGraphicGray(graphic, true);
    else
        graphic.SetMaterial({});
}

// The Base64 rows begin with plain ints, so PanelRow cannot derive the part form and both forms
// are written out by hand. SetRawImage takes its clear flag as a number, of which only those above
// 0 count as true.
PanelRows PictureFunctions() {
    return {
        {"SetImageGray", SetImageGray},
        {"SetImageType", SetImageType},
        {"SetImageColor", SetImageColor},
        {"SetImageFillAmount", [](Image& image, float amount) { image.SetFillAmount(amount); }},

        {"SetSprite", SetByName<RivexSprite, &RivexSprite::SetSprite>},
        {"SetSpriteGray", [](RivexSprite& sprite, bool state) { sprite.SetGray(state); }},
        {"SetSpriteNativeSize", SetNativeSize},
        {"SetImageIcon", SetByName<UIRenderTextureAtlasIcon, &UIRenderTextureAtlasIcon::SetIcon>},
        {"SetAtlasGroup", SetByName<UIRenderTextureAtlasIcon, &UIRenderTextureAtlasIcon::SetAtlasGroup>},
        {"ClearImageIcon", [](UIRenderTextureAtlasIcon& icon) { icon.ClearIcon(); }},
        {"SetCustomHead", SetCustomHead},
        {"SetAnchorHead", SetAnchorHead},
        {"SetProgressbarValue", SetBarValue},
        {"SetProgressbarCount", SetBarCount},

        {"SetRawImageRes", [](RawImageController& image, const std::string& folder,
                              const std::string& name) { image.SetRawImage(folder, name); }},
        {"SetRawImage", [](RawImageController& image, const std::string& name,
                           int isClear) { image.SetRawImage(name, isClear > 0, false); }},
        {"SetRawImageGray", [](RawImageController& image, bool state) { image.SetGray(state); }},
        {"SetLocalRawImage", OfPanel(SetLocalRawImage)},
        {"SetRawImageGrayProportion", OfPanel(SetGrayShare)},
        {"SetRawImageBase64Png",
         [](int panel, int image, std::string_view base64) { ShowBase64(detail::FindPanel(panel), image, base64); }},
        {"SetRawImageBase64Png",
         [](int panel, int part, int image, std::string_view base64) {
             // FindPart gives null if either the panel or the part is missing, so both cases end
             // in the same log line.
             ShowBase64(detail::FindPart(panel, part), image, base64);
         }},
    };
}

}

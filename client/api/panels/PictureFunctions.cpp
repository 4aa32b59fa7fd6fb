#include "client/api/panels/PanelFunctions.h"
#include "client/resources/loading/ResourceManager.h"
#include "client/ui/framework/widgets/RawImageController.h"
#include "engine/digest/Base64.h"

using engine::Image;
using engine::ImageType;
using engine::Material;
using engine::RawImage;
using engine::Ref;
using engine::Texture;
using Voltis::PanelWidgets;

namespace Ombrin {

namespace {

constexpr auto SetImageGray = [](Image& image, bool state) {
    if (image.GetSprite())
        ShowGray(image, state);
};

constexpr auto SetImageType = [](Image& image, std::string_view type) {
    constexpr std::pair<std::string_view, ImageType> types[] = {
        {"sliced", ImageType::Sliced}, {"tiled", ImageType::Tiled}, {"filled", ImageType::Filled}};
    const auto found =
        std::find_if(std::begin(types), std::end(types), [type](auto& each) { return each.first == type; });
    image.SetType(found == std::end(types) ? ImageType::Simple : found->second);
};

constexpr auto SetImageColor = [](Image& image, int r, int g, int b, int a) {
    const auto part = [](int value) { return static_cast<float>(value) / 255; };
    image.SetColour({part(r), part(g), part(b), part(a)});
};

void ShowTexture(const Ref<RawImage>& image, const Ref<Texture>& texture) {
    if (!image || !texture)
        return;
    image->SetEnabled(true);
    image->SetTexture(texture);
}

constexpr auto SetLocalRawImage = [](RawImage& image, const std::string& key, bool isPackaged) {
    const Ref<RawImage> shown = image;
    const auto show = engine::Bind(&image, [shown](const Ref<Texture>& texture) { ShowTexture(shown, texture); });
    ShowTexture(shown, Common::ResourceManager::LoadTexture(key, isPackaged, show));
};

constexpr auto SetGrayShare = [](RawImage& image, float share) {
    if (const Ref<Material> material = image.GetMaterial())
        material->Set("_Percent", share);
};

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

void ShowGray(engine::Graphic& graphic, bool isGray) {
    if (!isGray)
        return graphic.SetMaterial({});
    if (!graphic.GetMaterial() || !graphic.GetMaterial()->Has("PixelSnap"))
        graphic.SetMaterial(engine::MakeAsset<Material>(engine::Shader::Find("Xj/UI/GraphicGray")));
    graphic.GetMaterial()->Set("PixelSnap", 1.0f);
    graphic.GetMaterial()->Set("_ImageGray", 1.0f);
}

PanelRows PictureFunctions() {
    return {
        {"SetImageGray", SetImageGray},
        {"SetImageType", SetImageType},
        {"SetImageColor", SetImageColor},
        {"SetImageFillAmount", [](Image& image, float amount) { image.SetFillAmount(amount); }},

        {"SetRawImageRes", [](RawImageController& image, const std::string& folder,
                              const std::string& name) { image.SetRawImage(folder, name); }},
        {"SetRawImage", [](RawImageController& image, const std::string& name,
                           int isClear) { image.SetRawImage(name, isClear > 0, false); }},
        {"SetLocalRawImage", OfPanel(SetLocalRawImage)},
        {"SetRawImageGrayProportion", OfPanel(SetGrayShare)},
        {"SetRawImageBase64Png",
         [](int panel, int image, std::string_view base64) { ShowBase64(detail::FindPanel(panel), image, base64); }},
        {"SetRawImageBase64Png",
         [](int panel, int part, int image, std::string_view base64) {
             ShowBase64(detail::FindPart(panel, part), image, base64);
         }},
    };
}

}

/*
 * Loads textures by name into the RawImage of its object and drops answers that come too late.
 * SetRawImage either goes straight to Load or first waits for missing packages, and
 * OnTextureLoaded puts in the result. m_rawImageName is the key to it all: it names the one
 * texture whose reference is held, and an arriving texture must match it.
 */
#include "client/ui/framework/widgets/RawImageController.h"

#include "client/core/base/OmbrinGame.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/typed/UIResManager.h"
#include "client/ui/framework/widgets/icons/GraphicGray.h"

namespace Ombrin {

using Common::Resource::UIResManager;
using engine::Bind;

void RawImageController::Created() {
    InterfaceComponent::Created();
    const auto image = GetObject().GetOrAddComponent<engine::RawImage>();
    // Switched off until there is a texture to show.
    image->SetEnabled(image->GetTexture() != nullptr);
}

void RawImageController::Destroyed() {
    if (OmbrinGame::is_playing)
        ClearRawImage();
}

void RawImageController::SetRawImage(const std::string& folderName, const std::string& resName) {
    // "icons" and "sword" become "icons/sword". With an empty resName the folder is ignored too,
    // and the picture is cleared.
    SetRawImage(folderName.empty() || resName.empty() ? resName : folderName + "/" + resName, false, false);
}

void RawImageController::SetRawImage(const std::string& resName, bool isClear, bool isLoading) {
    if (resName.empty())
        return ClearRawImage();
    // Nor does one come that was asked for in between.
    if (resName == m_rawImageName)
        return m_missing.Forget();
    MiniClientManager::Paths missing;
    if (MiniClientManager::GetInstance().CheckResExistByName(resName, EBundleType::EBundle_UIIcon, missing)) {
        if (isClear)
            ClearRawImage();
        Load(resName, isLoading);
        return;
    }
    // Without `isClear` the old picture stays, and so does m_rawImageName, until the packages are
    // there and Load replaces both.
    if (isClear && !isLoading)
        ClearRawImage();
    m_missing.Await(missing, Bind(this, [this, resName](bool isSuccess) {
                        if (isSuccess)
                            Load(resName, false);
                    }));
}

void RawImageController::Load(const std::string& resName, bool isLoading) {
    Release();
    // Set before the request, because OnTextureLoaded compares with it, even if the texture comes
    // at once.
    m_rawImageName = resName;
    UIResManager::GetInstance().LoadTexture(resName, Bind<&RawImageController::OnTextureLoaded>(this), isLoading);
}

void RawImageController::Release() {
    // The name is emptied together with giving back its reference, so a second Release does not
    // give it back twice.
    if (const std::string name = std::exchange(m_rawImageName, {}); !name.empty())
        UIResManager::GetInstance().RemoveRawImageResRef(name);
    m_missing.Forget();
}

void RawImageController::ClearRawImage() {
    Release();
    if (const auto image = GetComponent<engine::RawImage>()) {
        image->SetTexture({});
        image->SetEnabled(false);
    }
}

void RawImageController::SetGray(bool state) {
    const auto image = GetComponent<engine::RawImage>();
    if (image && image->GetTexture())
        SetGraphicGray(*image, state);
}

void RawImageController::SetPlain(engine::Colour colour) {
    const auto image = GetComponent<engine::RawImage>();
    if (!image)
        return;
    // An image without a texture is switched off, and the colour alone would not be seen.
    image->SetEnabled(true);
    image->SetColour(colour);
}

void RawImageController::OnTextureLoaded(const std::string& resName, const engine::Ref<engine::Texture>& texture) {
    // If A is asked for, then B, and A arrives last, A is dropped here.
    if (resName != m_rawImageName)
        return;
    // A failed load also gives up the name, so that the same texture can be asked for again.
    if (!texture)
        return ClearRawImage();
    // It may come before the widget was ever seen.
    const auto image = GetObject().GetOrAddComponent<engine::RawImage>();
    image->SetTexture(texture);
    image->SetEnabled(true);
}

}

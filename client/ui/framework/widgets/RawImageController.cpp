#include "client/ui/framework/widgets/RawImageController.h"

#include "client/core/base/OmbrinGame.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/typed/UIResManager.h"
#include "client/ui/framework/widgets/icons/GraphicGray.h"

using engine::Bind;

namespace Ombrin {

using Common::Resource::UIResManager;

void RawImageController::Created() {
    InterfaceComponent::Created();
    const auto image = GetObject().GetOrAddComponent<engine::RawImage>();
    image->SetEnabled(image->GetTexture() != nullptr);
}

void RawImageController::Destroyed() {
    if (OmbrinGame::is_playing)
        ClearRawImage();
}

void RawImageController::SetRawImage(const std::string& folderName, const std::string& resName) {
    SetRawImage(folderName.empty() || resName.empty() ? resName : folderName + "/" + resName, false, false);
}

void RawImageController::SetRawImage(const std::string& resName, bool isClear, bool isLoading) {
    if (resName.empty())
        return ClearRawImage();
    MiniClientManager& packages = MiniClientManager::GetInstance();
    if (resName == m_RawImageName) {
        // Nor does one come that was asked for in between.
        packages.UnRegisterResUpdateDel(std::exchange(m_MiniResRegisterID, -1));
        return;
    }
    MiniClientManager::Paths missing;
    if (packages.CheckResExistByName(resName, EBundleType::EBundle_UIIcon, missing, false)) {
        if (isClear)
            ClearRawImage();
        Load(resName, isLoading);
        return;
    }
    if (isClear && !isLoading)
        ClearRawImage();
    packages.UnRegisterResUpdateDel(m_MiniResRegisterID);
    packages.RaiseResPriority(missing);
    m_MiniResRegisterID =
        packages.RegisterResUpdateDel(missing, Bind<&RawImageController::OnDownloaded>(this), {resName});
}

void RawImageController::OnDownloaded(bool isSuccess, const engine::ValueList& args) {
    m_MiniResRegisterID = -1;
    if (isSuccess && !args.empty())
        Load(args[0].Text(), false);
}

void RawImageController::Load(const std::string& resName, bool isLoading) {
    Release();
    m_RawImageName = resName;
    UIResManager::GetInstance().LoadTexture(resName, Bind<&RawImageController::OnTextureLoaded>(this), isLoading);
}

void RawImageController::Release() {
    if (const std::string name = std::exchange(m_RawImageName, {}); !name.empty())
        UIResManager::GetInstance().RemoveRawImageResRef(name);
    MiniClientManager::GetInstance().UnRegisterResUpdateDel(std::exchange(m_MiniResRegisterID, -1));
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
    image->SetEnabled(true);
    image->SetColour(colour);
}

void RawImageController::OnTextureLoaded(const std::string& resName, const engine::Ref<engine::Texture>& texture) {
    if (resName != m_RawImageName)
        return;
    if (!texture)
        return ClearRawImage();
    // It may come before the widget was ever seen.
    const auto image = GetObject().GetOrAddComponent<engine::RawImage>();
    image->SetTexture(texture);
    image->SetEnabled(true);
}

}

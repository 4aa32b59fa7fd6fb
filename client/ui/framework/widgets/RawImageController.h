#pragma once

#include "client/resources/partial/AwaitedPackages.h"
#include "engine/ui/Image.h"

namespace Ombrin {

// Shows an interface texture by its name. Only what was asked for last is seen, as soon as it is there; a package that
// the device still lacks is fetched first.
class RawImageController : public engine::InterfaceComponent {
public:
    void SetRawImage(const std::string& folderName, const std::string& resName);
    // `isClear` empties the picture until the new one is there; `isLoading` is for the loading screen's large ones.
    void SetRawImage(const std::string& resName, bool isClear, bool isLoading);
    void ClearRawImage();

    void SetGray(bool state);
    // Plain colours instead of a picture.
    void SetImageBlack() { SetPlain({0, 0, 0, 1}); }
    void SetImageWhite() { SetPlain({1, 1, 1, 1}); }

    void Created() override;
    void Destroyed() override;

private:
    void SetPlain(engine::Colour colour);
    void Load(const std::string& resName, bool isLoading);
    void Release();
    void OnTextureLoaded(const std::string& resName, const engine::Ref<engine::Texture>& texture);

    // What is shown or loads. It counts as used until then.
    std::string m_rawImageName;
    AwaitedPackages m_missing;
};

}

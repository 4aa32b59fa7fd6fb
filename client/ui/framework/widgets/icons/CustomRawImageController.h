#pragma once

#include "engine/ui/Image.h"

namespace Ombrin {

// Shows a player's own portrait, or a picture from the web. Only what was asked for last is seen. Hidden it shows
// nothing, and fetches it again when it comes back.
class CustomRawImageController : public engine::InterfaceComponent {
public:
    void SetCustomHead(std::int32_t role_id, std::string portrait_id);
    void SetAnchorHead(std::string url);
    // It does not come back when it is shown again, either.
    void ClearRawImage();

    void Created() override;
    void Enabled() override;
    void Disabled() override { Hide(); }
    static void Fields(engine::FieldList& fields);

private:
    void Hide();
    using TextureRef = engine::Ref<engine::Texture>;
    // Hands a picture over, unless another one was asked for meanwhile.
    engine::Delegate<void(const TextureRef&)> Receiver(engine::Delegate<void()> shown);

    engine::Ref<engine::RawImage> m_RawImage;
    std::int32_t m_roleId = 0;
    std::string m_portraitId;
    std::string m_headUrl;
    // Grows with each wish.
    int m_wish = 0;
    // Of the portrait, while it is shown.
    engine::Subscription m_use;
};

}

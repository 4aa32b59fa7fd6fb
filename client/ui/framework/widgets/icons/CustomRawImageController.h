#pragma once

#include "engine/ui/Image.h"

namespace Ombrin {

// Shows a player's own portrait, or a picture from the web. Only what was asked for last is seen. Hidden it shows
// nothing, and fetches it again when it comes back.
class CustomRawImageController : public engine::InterfaceComponent {
public:
    void SetCustomHead(std::int32_t role_id, const std::string& portrait_id);
    void SetAnchorHead(const std::string& url);
    void ClearRawImage();

    void Created() override;
    void Enabled() override;
    void Disabled() override { ClearRawImage(); }
    static void Fields(engine::FieldList& fields);

private:
    using TextureRef = engine::Ref<engine::Texture>;
    // Hands a picture over, unless another one was asked for meanwhile.
    engine::Delegate<void(const TextureRef&)> Receiver(engine::Delegate<void()> shown);

    engine::Ref<engine::RawImage> m_RawImage;
    std::int32_t mRoleId = 0;
    std::string mPortraitId;
    std::string mHeadUrl;
    // Grows with each wish.
    int m_wish = 0;
    // Of the portrait, while it is shown.
    engine::Subscription m_use;
};

}

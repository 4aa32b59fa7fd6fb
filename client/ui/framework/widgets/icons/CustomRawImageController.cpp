/*
 * Fills a raw image from a portrait or a downloaded picture. Each setter clears the old picture,
 * notes what is wanted, and starts loading only while the component is working; Enabled repeats
 * the noted request. Hide raises m_wish, and a Receiver compares it with the number it was made
 * with, so late answers are dropped.
 */
#include "client/ui/framework/widgets/icons/CustomRawImageController.h"

#include "client/core/neighbours/PortraitServices.h"
#include "client/resources/web/DownLoadMgr.h"

namespace Ombrin {

using engine::Bind;
using engine::Delegate;
using engine::Ref;

void CustomRawImageController::Fields(engine::FieldList& fields) {
    fields.Add("m_RawImage", &CustomRawImageController::m_RawImage);
}

void CustomRawImageController::Created() {
    InterfaceComponent::Created();
    if (!m_RawImage)
        m_RawImage = GetComponent<engine::RawImage>();
    if (m_RawImage && !m_RawImage->GetTexture())
        m_RawImage->SetEnabled(false);
}

void CustomRawImageController::Enabled() {
    // The setters take their strings by value because they clear these same members before storing
    // them again; a reference would turn empty on the way.
    if (!m_headUrl.empty())
        SetAnchorHead(m_headUrl);
    else if (m_roleId > 0 && !m_portraitId.empty())
        SetCustomHead(m_roleId, m_portraitId);
}

void CustomRawImageController::ClearRawImage() {
    Hide();
    m_portraitId.clear();
    m_headUrl.clear();
}

void CustomRawImageController::Hide() {
    ++m_wish;
    m_use.End();
    if (m_RawImage) {
        m_RawImage->SetTexture({});
        m_RawImage->SetEnabled(false);
    }
}

Delegate<void(const Ref<engine::Texture>&)> CustomRawImageController::Receiver(Delegate<void()> shown) {
    const auto receive = [this, shown, wish = m_wish](const TextureRef& texture) {
        if (wish != m_wish || !texture || !m_RawImage)
            return;
        m_RawImage->SetTexture(texture);
        m_RawImage->SetEnabled(true);
        shown();
    };
    return Bind(this, receive);
}

void CustomRawImageController::SetCustomHead(std::int32_t role_id, std::string portrait_id) {
    ClearRawImage();
    if (portrait_id.empty())
        return;
    m_roleId = role_id;
    m_portraitId = portrait_id;
    if (!m_RawImage || !IsWorking())
        return;
    const auto use = [this, role_id, portrait_id] {
        PortraitServices::Get().AddRefCount(role_id, portrait_id);
        m_use =
            engine::Subscription([role_id, portrait_id] { PortraitServices::Get().CutRefCount(role_id, portrait_id); });
    };
    // The Receiver has to be made after ClearRawImage, or its number would be out of date at once.
    // The count is added only when the picture is shown, so a dropped answer leaves none to cut.
    PortraitServices::Get().LoadCustomHead(role_id, portrait_id, Receiver(Bind(this, use)));
}

void CustomRawImageController::SetAnchorHead(std::string url) {
    ClearRawImage();
    m_headUrl = url;
    if (!m_RawImage || url.empty() || !IsWorking())
        return;
    const auto receive = [receiver = Receiver({})](bool, const Ref<engine::Texture2D>& texture) { receiver(texture); };
    DownLoadMgr::instance().DownloadImage(url, Bind(this, receive));
}

}

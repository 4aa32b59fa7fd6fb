/*
 * Shows the latest text of each update message on a canvas that it builds itself. Created
 * subscribes and makes the label; OnMessage then rewrites it whole.
 */
#include "client/app/AppView.h"

#include "engine/ui/Canvas.h"

namespace Ombrin {

using engine::Object;
using engine::RectTransform;

void AppView::Created() {
    RegisterMessage(*this, {NotiConst::UPDATE_MESSAGE, NotiConst::UPDATE_EXTRACT, NotiConst::UPDATE_DOWNLOAD,
                            NotiConst::UPDATE_PROGRESS});
    const engine::Ref<Object> canvas = Object::CreateWith<RectTransform>("AppView");
    canvas->AddComponent<engine::Canvas>();
    const engine::Ref<Object> texts = Object::CreateWith<RectTransform>("Texts", &canvas->GetTransform());
    RectTransform::Of(&texts->GetTransform())->Fill(20);
    m_label = texts->AddComponent<engine::Text>();
}

void AppView::OnMessage(const Voltis::Core::Message& message) {
    m_texts[message.Name] = message.Body.Text();
    std::string lines;
    // The map sorts by message name, so a line keeps its order however the messages arrive.
    for (const auto& [name, text] : m_texts)
        lines += text + "\n";
    if (m_label)
        m_label->SetText(std::move(lines));
}

}

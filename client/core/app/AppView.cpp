#include "client/core/app/AppView.h"

namespace Ombrin {

void AppView::Created() {
    RegisterMessage(*this, {NotiConst::UPDATE_MESSAGE, NotiConst::UPDATE_EXTRACT, NotiConst::UPDATE_DOWNLOAD,
                            NotiConst::UPDATE_PROGRESS});
}

void AppView::OnMessage(const Voltis::Core::Message& message) {
    m_texts[message.Name] = message.Body.Text();
}

}

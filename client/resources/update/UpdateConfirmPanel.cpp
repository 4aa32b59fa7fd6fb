#include "client/resources/update/UpdateConfirmPanel.h"

#include "client/platform/telemetry/StartUpLogUtil.h"
#include "engine/object/Object.h"

namespace Ombrin {

using engine::Ref;

namespace {

void SetText(const Ref<engine::Text>& widget, const std::string& text) {
    if (widget)
        widget->SetText(text);
}

}

void UpdateConfirmPanel::Fields(engine::FieldList& fields) {
    fields.Add("title", &UpdateConfirmPanel::m_TitleText);
    fields.Add("content", &UpdateConfirmPanel::m_ContentText);
    fields.Add("okText", &UpdateConfirmPanel::m_OKText);
    fields.Add("cancelText", &UpdateConfirmPanel::m_CancelText);
    fields.Add("ok", &UpdateConfirmPanel::m_OKBtn);
    fields.Add("cancel", &UpdateConfirmPanel::m_CancelBtn);
    fields.Add("close", &UpdateConfirmPanel::m_CloseBtn);
}

void UpdateConfirmPanel::Created() {
    const auto listen = [this](const Ref<engine::Button>& button, engine::Delegate<void()> handler) {
        if (button)
            m_clicks.push_back(button->clicked.Subscribe(std::move(handler)));
    };
    listen(m_OKBtn, engine::Bind<&UpdateConfirmPanel::OnClickOKBtn>(this));
    listen(m_CancelBtn, engine::Bind<&UpdateConfirmPanel::OnClickCancelBtn>(this));
    listen(m_CloseBtn, engine::Bind<&UpdateConfirmPanel::OnClickCloseBtn>(this));
}

void UpdateConfirmPanel::Show(const ConfirmQuestion& question) {
    GetObject().SetActive(true);
    SetText(m_TitleText, question.title);
    SetText(m_ContentText, question.content);
    SetText(m_OKText, question.ok);
    SetText(m_CancelText, question.cancel.value_or(""));
    if (m_CancelBtn)
        m_CancelBtn->GetObject().SetActive(question.cancel.has_value());
    m_onOKCallback = question.onOk;
    m_onCancelCallback = question.onCancel;
}

void UpdateConfirmPanel::Answer(const char* button, const engine::Delegate<void()>& action) {
    // Before the action, which may ask the next question.
    GetObject().SetActive(false);
    if (!action)
        return;
    StartUpLogUtil::AddLog(button);
    const engine::Delegate<void()> chosen = action;
    chosen();
}

void UpdateConfirmPanel::OnClickOKBtn() {
    Answer("OnClickOKBtn", m_onOKCallback);
}

void UpdateConfirmPanel::OnClickCancelBtn() {
    Answer("OnClickCancelBtn", m_onCancelCallback);
}

void UpdateConfirmPanel::OnClickCloseBtn() {
    Answer("OnClickCloseBtn", m_onCancelCallback);
}

}

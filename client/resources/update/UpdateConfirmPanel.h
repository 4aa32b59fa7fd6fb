#pragma once

#include "client/core/neighbours/LoadingServices.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace Ombrin {

// The question window of the loading screen.
class UpdateConfirmPanel : public engine::Component {
public:
    engine::Ref<engine::Text> m_TitleText, m_ContentText, m_OKText, m_CancelText;
    engine::Ref<engine::Button> m_OKBtn, m_CancelBtn, m_CloseBtn;

    void Show(const ConfirmQuestion& question);

    void OnClickOKBtn();
    void OnClickCancelBtn();
    void OnClickCloseBtn();

    void Created() override;
    static void Fields(engine::FieldList& fields);

private:
    void Answer(const char* button, const engine::Delegate<void()>& action);

    engine::Delegate<void()> m_onOKCallback, m_onCancelCallback;
    std::vector<engine::Subscription> m_clicks;
};

}

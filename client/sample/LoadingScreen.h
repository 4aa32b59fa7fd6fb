#pragma once

#include "client/resources/update/UpdateConfirmPanel.h"
#include "client/sample/form/WidgetKit.h"

namespace Ombrin::Sample {

// What a player of the sample world sees of the start: how far it is, and its questions.
class LoadingScreen : public InterfaceServices {
public:
    void InitLoadingPanel() override;
    void SetLoadingProgress(float progress) override;
    void SetLoadingText(const std::string& text) override;
    void SetViceLoadingText(const std::string& text) override;
    void ShowUpdateConfirm(const ConfirmQuestion& question) override;
    void ShowLoadingPanel(int sceneId, bool pause) override;
    void CloseLoadingPanel(bool preload) override;

private:
    void AddBar(const WidgetKit& kit, engine::Transform& canvas);
    void AddQuestion(const WidgetKit& kit, engine::Transform& canvas);

    engine::Ref<engine::Object> m_bar;
    engine::Ref<engine::RectTransform> m_done;
    engine::Ref<engine::Text> m_text, m_smallText;
    engine::Ref<UpdateConfirmPanel> m_question;
};

}

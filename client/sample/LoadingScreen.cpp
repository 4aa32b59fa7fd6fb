/*
 * Builds a progress bar near the canvas's edge and a hidden question window in code, then passes
 * the progress and texts of the start on to them. InitLoadingPanel makes the parts once and keeps
 * references to those that change later. The other calls go through these references and do
 * nothing while they are empty, so what is set before InitLoadingPanel is lost and not made up for
 * afterwards.
 */
#include "client/sample/LoadingScreen.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasParts.h"
#include "engine/ui/Raycaster.h"

using namespace engine;

namespace Ombrin::Sample {

namespace {

// The full length of the bar's way is 520 - 2 * 24 = 472 units.
constexpr float Width = 520, Gap = 24;
// The rounded ends of a bar that has just begun.
constexpr float LeastDone = 14;

// In the middle of the canvas on one axis, and at a share of its height on the other.
void Centre(RectTransform& rect, float height) {
    // Pivot and anchors share one point: at height 0 the panel's edge lies on the canvas's edge,
    // at 0.5 its middle lies on the middle.
    rect.SetPivot({0.5f, height});
    rect.SetAnchors({0.5f, height}, {0.5f, height});
    rect.SetAnchoredPosition(Vector2(0));
}

}

void LoadingScreen::InitLoadingPanel() {
    // m_bar is set by the first call, so a second one adds no second canvas.
    if (m_bar)
        return;
    const Ref<Object> root = Object::CreateWith<RectTransform>("Loading screen");
    // The screen has to outlive the scene changes on which it reports.
    root->Persist();
    root->AddComponent<Canvas>()->SetSortingOrder(100);
    root->AddComponent<CanvasScaler>()->mode = ScaleMode::ScaleWithScreenSize;
    root->AddComponent<CanvasRaycaster>();
    const WidgetKit kit;
    AddBar(kit, root->GetTransform());
    AddQuestion(kit, root->GetTransform());
}

void LoadingScreen::AddBar(const WidgetKit& kit, Transform& canvas) {
    const Ref<Image> panel = kit.AddImage("Progress", canvas, {0, 0, Width, 84}, kit.shapes.panel);
    // The whole panel, so that switching it takes both texts and the bar along.
    m_bar = panel->GetObject();
    Centre(panel->GetRectTransform(), 0);
    panel->GetRectTransform().SetAnchoredPosition({0, Gap / 2});
    m_text = kit.AddText(panel->GetTransform(), {Gap, 12, 320, 30}, "", 18, WidgetKit::Pale);
    // Begins where the first text ends, 24 + 320 = 344, and is 520 - 24 - 344 = 152 wide, which
    // leaves the gap on the right.
    m_smallText = kit.AddText(panel->GetTransform(), {344, 12, Width - Gap - 344, 30}, "", 15, WidgetKit::Faint);
    m_smallText->SetAnchor(TextAnchor::MiddleRight);
    const Ref<Image> way = kit.AddImage("Way", panel->GetTransform(), {Gap, 50, Width - 2 * Gap, LeastDone},
                                        kit.shapes.pill, {0.16f, 0.2f, 0.3f, 1});
    const Ref<Image> done =
        kit.AddImage("Done", way->GetTransform(), {0, 0, LeastDone, LeastDone}, kit.shapes.pill, WidgetKit::Gold);
    // Kept because SetLoadingProgress changes nothing but the width of this part.
    m_done = done->GetRectTransform();
}

void LoadingScreen::AddQuestion(const WidgetKit& kit, Transform& canvas) {
    // Takes the clicks that would reach what lies behind it.
    const Ref<Image> shade = kit.AddImage("Question", canvas, {0, 0, 1, 1}, {}, {0, 0, 0, 0.55f});
    Object& question = shade->GetObject();
    // The window looks for its parts when it is shown first.
    question.SetActive(false);
    shade->GetRectTransform().Fill();
    const Ref<Image> panel = kit.AddImage("Panel", shade->GetTransform(), {0, 0, Width, 250}, kit.shapes.panel);
    Centre(panel->GetRectTransform(), 0.5f);
    Transform& place = panel->GetTransform();

    // The component sits on the shade's object and not on the panel, so switching that object
    // switches both.
    m_question = question.AddComponent<UpdateConfirmPanel>();
    m_question->m_TitleText = kit.AddText(place, {Gap, 18, Width - 2 * Gap, 40}, "", 24, WidgetKit::Gold);
    m_question->m_ContentText = kit.AddText(place, {Gap, 66, Width - 2 * Gap, 96}, "", 18, WidgetKit::Pale);
    m_question->m_CancelBtn = kit.AddButton(place, {Gap, 180, 224, 46}, "");
    // Begins at 520 - 24 - 224 = 272. The other button ends at 24 + 224 = 248, so one gap lies
    // between them.
    m_question->m_OKBtn = kit.AddButton(place, {Width - Gap - 224, 180, 224, 46}, "");
    // The question is already inactive here, and a search among active objects alone would find no
    // label.
    m_question->m_CancelText = m_question->m_CancelBtn->GetObject().GetComponentInChildren<Text>(Search::WithInactive);
    m_question->m_OKText = m_question->m_OKBtn->GetObject().GetComponentInChildren<Text>(Search::WithInactive);
}

void LoadingScreen::SetLoadingProgress(float progress) {
    // Progress outside 0 to 1 is clamped, so the bar stays within its way. At 0.5 it is 14 + 0.5 *
    // (472 - 14) = 243 wide.
    if (m_done)
        m_done->SetSize(Axis::Horizontal, Lerp(LeastDone, Width - 2 * Gap, Clamp01(progress)));
}

void LoadingScreen::SetLoadingText(const std::string& text) {
    if (m_text)
        m_text->SetText(text);
}

void LoadingScreen::SetViceLoadingText(const std::string& text) {
    if (m_smallText)
        m_smallText->SetText(text);
}

void LoadingScreen::ShowUpdateConfirm(const ConfirmQuestion& question) {
    if (m_question)
        m_question->Show(question);
}

void LoadingScreen::ShowLoadingPanel(int, bool) {
    // Switches the bar alone: a question that is open stays open, here and in CloseLoadingPanel.
    if (m_bar)
        m_bar->SetActive(true);
}

void LoadingScreen::CloseLoadingPanel(bool) {
    if (m_bar)
        m_bar->SetActive(false);
}

}

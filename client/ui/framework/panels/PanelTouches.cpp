#include "client/resources/typed/UIResManager.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "engine/ui/EventSystem.h"

using namespace engine;

namespace Ombrin {

using Common::ClientEvent::ClientEventManager;

namespace {

bool IsOverInterface(int finger) {
    const Ref<EventSystem> events = EventSystem::Current();
    return events && events->IsOverInterface(finger);
}

}

bool PanelCoreManager::IsSwipeOverUI(const Gesture& gesture) {
    constexpr float Near = 0.1f;
    for (const Touch& touch : Input::Touches()) {
        const Vector2 way = glm::abs(touch.position - gesture.position);
        if (way.x <= Near && way.y <= Near)
            return IsOverInterface(touch.finger);
    }
    return false;
}

bool PanelCoreManager::isOverUI() {
    return !Input::Touches().empty() && IsOverInterface(Input::Touches()[0].finger);
}

bool PanelCoreManager::isSwipeOverUI() {
    const std::vector<Touch>& touches = Input::Touches();
    return !touches.empty() && IsOverInterface(touches[touches.size() > 1 ? 1 : 0].finger);
}

void PanelCoreManager::OnTouchStart(const Gesture& gesture) {
    const Ref<Transform> main = GetUICanvas(LAYER_MAIN);
    if (main && isShowMainRoot()) {
        const Ref<EventSystem> events = EventSystem::Current();
        const Ref<Object> selected = events ? events->Selected() : Ref<Object>();
        if (!selected || selected->GetTransform().IsBelow(*main))
            return;
    }
    ClientEventManager::GetInstance().PushEvent(Common::ClientEvent::CE_ShowClickEffect, true, 0,
                                                {gesture.position.x, gesture.position.y});
}

void PanelCoreManager::ChangeCanvasTopAllFont() {
    const Ref<Object> top = Object::Find("Canvas/Top");
    if (!top)
        return;
    std::map<std::string, std::vector<Ref<Text>>> texts;
    for (const Ref<Text>& text : top->GetComponentsInChildren<Text>(Search::WithInactive))
        texts[text->GetFont()->Name()].push_back(text);
    for (auto& [fontName, ofFont] : texts) {
        if (fontName.empty() || fontName == "Arial")
            continue;
        Common::Resource::UIResManager::GetInstance().LoadFont(
            fontName, Common::Resource::UIResManager::FontCallback(
                          Bind(this, [ofFont = std::move(ofFont)](const std::string&, const Ref<Font>& font) {
                              for (const Ref<Text>& text : ofFont) {
                                  if (font && text)
                                      text->SetFont(font);
                              }
                          })));
    }
}

}

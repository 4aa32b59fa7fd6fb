/*
 * Answers touches with a click effect, and gives the top layer's texts their fonts once the
 * resource manager has loaded them.
 */
#include "client/resources/typed/UIResManager.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "engine/ui/EventSystem.h"

namespace Ombrin {

using namespace engine;
using Common::ClientEvent::ClientEventManager;

void PanelCoreManager::OnTouchStart(const Gesture& gesture) {
    const Ref<Transform> main = GetUICanvas(LAYER_MAIN);
    if (main && isShowMainRoot()) {
        const Ref<EventSystem> events = EventSystem::Current();
        const Ref<Object> selected = events ? events->Selected() : Ref<Object>();
        // While the main interface is shown, the effect needs a selected object outside it; with
        // nothing selected there is none. When it is hidden, each touch raises the event.
        if (!selected || selected->GetTransform().IsBelow(*main))
            return;
    }
    ClientEventManager::Raise(Common::ClientEvent::CE_ShowClickEffect, {gesture.position.x, gesture.position.y});
}

void PanelCoreManager::ChangeCanvasTopAllFont() {
    const Ref<Object> top = Object::Find("Canvas/Top");
    if (!top)
        return;
    // Grouped by font name, so ten texts in two fonts make two requests and not ten.
    std::map<std::string, std::vector<Ref<Text>>> texts;
    for (const Ref<Text>& text : top->GetComponentsInChildren<Text>(Search::WithInactive))
        texts[text->GetFont()->Name()].push_back(text);
    for (auto& [fontName, ofFont] : texts) {
        if (fontName.empty() || fontName == "Arial")
            continue;
        Common::Resource::UIResManager::GetInstance().LoadFont(
            fontName, Common::Resource::UIResManager::FontCallback(
                          Bind(this, [ofFont = std::move(ofFont)](const std::string&, const Ref<Font>& font) {
                              // By the time the font arrives some texts may be gone, and it may
                              // not arrive at all.
                              for (const Ref<Text>& text : ofFont) {
                                  if (font && text)
                                      text->SetFont(font);
                              }
                          })));
    }
}

}

/*
 * Keeps a pool of icons cloned from a template, one for each effect gained. The event fills a free
 * slot or appends one, and each frame writes the seconds left and frees the slots whose effect has
 * ended. The player's death and disabling empty them all, but the icons are only hidden, to be
 * used again.
 */
#include "client/arena/ui/UIBuffIcons.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/ui/UI.h"
#include "engine/base/Format.h"

namespace Vortak_UI {

using engine::Bind;
using Vortak::ArenaContext;

void UIBuffIcons::Enabled() {
    Vortak::Zarn& events = ArenaContext::Get().events;
    m_effects = events.onGainEffect.Subscribe(Bind<&UIBuffIcons::NewEffect>(this));
    m_deaths = events.onPlayerDestroyed.Subscribe(Bind<&UIBuffIcons::Clear>(this));
    if (item)
        item->SetActive(false);
}

void UIBuffIcons::Disabled() {
    m_effects.End();
    m_deaths.End();
    Clear();
}

void UIBuffIcons::NewEffect(std::shared_ptr<const Vortak::Effect> effect) {
    if (effect->ID < 0 || !item)
        return;
    // An empty effect marks a free slot. When there is none, the list grows at its end, so the
    // third clone is called icon3.
    auto free = std::ranges::find(m_items, nullptr, &Shown::effect);
    if (free == m_items.end()) {
        const std::string name = "icon" + std::to_string(m_items.size() + 1);
        free = m_items.insert(free, {UIObject(UI::Clone(*item, name)), nullptr});
    }
    free->effect = std::move(effect);
    if (free->item.imgIcon)
        free->item.imgIcon->SetSprite(free->effect->icon);
    free->item.rootObj->SetActive(true);
}

void UIBuffIcons::EachFrame() {
    for (Shown& shown : m_items) {
        if (!shown.effect)
            continue;
        if (shown.effect->expired || shown.effect->duration <= 0) {
            shown.effect = nullptr;
            shown.item.rootObj->SetActive(false);
        } else if (shown.item.label) {
            // The effect is shared, so its duration is read as it stands; nothing is counted down
            // here.
            shown.item.label->SetText(engine::Format("{0:F1}s", shown.effect->duration));
        }
    }
}

void UIBuffIcons::Clear() {
    for (Shown& shown : m_items) {
        shown.effect = nullptr;
        if (shown.item.rootObj)
            shown.item.rootObj->SetActive(false);
    }
}

}

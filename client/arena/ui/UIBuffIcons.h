#pragma once

#include "client/arena/fight/Effect.h"
#include "client/arena/ui/ItemWidgets.h"

namespace Vortak_UI {

// The effects on the player, each with the seconds that are left of it.
class UIBuffIcons final : public engine::Component {
public:
    // Is copied for each effect.
    engine::Ref<engine::Object> item;

    static void Fields(engine::FieldList& fields) { fields.Add("item", &UIBuffIcons::item); }
    void Enabled() override;
    void EachFrame() override;
    void Disabled() override;

private:
    struct Shown {
        UIObject item;
        // None while it is free.
        std::shared_ptr<const Vortak::Effect> effect;
    };

    void NewEffect(std::shared_ptr<const Vortak::Effect> effect);
    void Clear();

    std::vector<Shown> m_items;
    engine::Subscription m_effects, m_deaths;
};

}

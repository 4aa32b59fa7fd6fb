#pragma once

#include "client/arena/units/Unit.h"
#include "engine/object/LateOrder.h"
#include "engine/ui/Image.h"

// What the interface shows of units.
namespace Vortak_UI {

// The boss's hit points. The scripts hear of his coming.
class UIOverlayManager final : public engine::Component {
public:
    engine::Ref<engine::Object> bossHp;
    engine::Ref<engine::Image> hpImage;

    static void Fields(engine::FieldList& fields);
    void Enabled() override;
    void Disabled() override;
    void LateInFrame() override;

private:
    void NewUnit(Vortak::Unit& unit);

    engine::Ref<Vortak::Unit> m_bossUnit;
    engine::Subscription m_units;
};

// The hit points of one unit, above its head while it lacks some.
class UIUnitOverlay final : public engine::InterfaceComponent {
public:
    static constexpr int Order = engine::LateOrder::HeadBars;

    engine::Ref<Vortak::Unit> unit;

    static void Fields(engine::FieldList& fields) { fields.Add("unit", &UIUnitOverlay::unit); }
    void Created() override;
    void LateInFrame() override;

private:
    engine::Vector2 m_fullSize{0};
};

// The screen flashes when the player is hurt.
class UIPlayerHitEffect final : public engine::InterfaceComponent {
public:
    // It stays a little while he lacks hit points, the stronger the more.
    bool visibleWhenDamaged = false;
    // A second.
    float fadeRate = 1.5f;
    float maxRate = 0.45f;

    static void Fields(engine::FieldList& fields);
    void Enabled() override;
    void EachFrame() override;
    void Disabled() override { m_hits.End(); }

private:
    void Hit(float damage);
    float LeastAlpha() const;

    float m_alpha = 0;
    engine::Subscription m_hits;
};

}

/*
 * Shows hit points on the screen: a bar for the boss, a bar above a unit, and a tint when the
 * player is hurt. The boss bar and the tint subscribe to arena events when enabled; the boss bar
 * ends its subscription when disabled. Both bars are set late in the frame, while the tint fades
 * in EachFrame between hits.
 */
#include "client/arena/ui/Overlays.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/ui/UI.h"
#include "client/arena/ui/UIMainControl.h"
#include "client/arena/units/UnitPlayer.h"
#include "client/core/base/ClientEventManager.h"
#include "engine/frame/Clock.h"

namespace Vortak_UI {

using engine::Bind;
using engine::Ref;
using Vortak::ArenaContext;

namespace {

float ShareOf(const Vortak::Unit& unit) {
    return static_cast<float>(unit.hitPoint) / static_cast<float>(unit.hitPointFull);
}

}

void UIOverlayManager::Enabled() {
    m_units = ArenaContext::Get().events.onNewUnit.Subscribe(Bind<&UIOverlayManager::NewUnit>(this));
}

void UIOverlayManager::Disabled() {
    m_units.End();
    // Otherwise a boss from before would fill the bar when the overlay is enabled again.
    m_bossUnit = nullptr;
}

void UIOverlayManager::NewUnit(Vortak::Unit& unit) {
    if (!unit.IsBoss())
        return;
    using namespace Ombrin::Common::ClientEvent;
    ClientEventManager::RaiseInLuaLater(CE_MiniGame_Boss_Enter);
    m_bossUnit = unit;
}

void UIOverlayManager::LateInFrame() {
    if (bossHp)
        bossHp->SetActive(m_bossUnit != nullptr);
    if (m_bossUnit && hpImage)
        hpImage->SetFillAmount(engine::Clamp01(ShareOf(*m_bossUnit)));
}

void UIOverlayManager::Fields(engine::FieldList& fields) {
    fields.Add("bossHp", &UIOverlayManager::bossHp);
    fields.Add("hpImage", &UIOverlayManager::hpImage);
}

void UIUnitOverlay::Created() {
    InterfaceComponent::Created();
    // Read once, before LateInFrame changes the width; measuring it there would shrink an already
    // shrunken bar.
    m_fullSize = GetRectTransform().Size();
}

void UIUnitOverlay::LateInFrame() {
    constexpr float OverUnit = 2;
    if (!unit || unit->IsDestroyed()) {
        GetObject().SetActive(false);
        return;
    }
    const float share = engine::Clamp01(ShareOf(*unit));
    // A unit with full hit points shows no bar.
    if (const auto image = GetComponent<engine::Image>())
        image->SetEnabled(share < 1);
    // A bar 200 wide at 30 of 120 hit points becomes 50 wide.
    GetRectTransform().SetSize(engine::Axis::Horizontal, m_fullSize.x * share);
    if (const auto control = GetObject().GetComponentInParents<UIMainControl>())
        GetTransform().SetPosition(control->PlaceOnCanvas(unit->GetTransform().Position() + engine::Up * OverUnit));
}

void UIPlayerHitEffect::Enabled() {
    m_hits = ArenaContext::Get().events.onPlayerDamaged.Subscribe(Bind<&UIPlayerHitEffect::Hit>(this));
}

void UIPlayerHitEffect::Hit(float damage) {
    // What takes hit points directly tells a negative number.
    constexpr float Least = 0.005f, Most = 0.5f;
    // A hit adds to what is still visible: damage 0.2 on an alpha of 0.3 gives 0.5, if maxRate
    // allows it. A negative number counts as the least hit, 0.005.
    m_alpha = std::min(std::clamp(damage, Least, Most) + std::max(m_alpha, LeastAlpha()), maxRate);
}

float UIPlayerHitEffect::LeastAlpha() const {
    constexpr float AtNone = 0.9f;
    const Ref<Vortak::UnitPlayer> player = ArenaContext::Get().Player();
    // The tint that stays while he is hurt: at 40% of his hit points it is 0.5, and from 90% on it
    // is 0.
    return visibleWhenDamaged && player ? std::clamp(AtNone - ShareOf(*player), 0.0f, maxRate) : 0;
}

void UIPlayerHitEffect::EachFrame() {
    // Fades by fadeRate per second but stops at the lasting tint, which rises at once when hit
    // points fall.
    m_alpha = std::max(m_alpha - engine::Clock::FrameTime() * fadeRate, LeastAlpha());
    if (const auto image = GetComponent<engine::Image>())
        UI::SetAlpha(*image, m_alpha);
}

void UIPlayerHitEffect::Fields(engine::FieldList& fields) {
    fields.Add("visibleWhenDamaged", &UIPlayerHitEffect::visibleWhenDamaged);
    fields.Add("fadeRate", &UIPlayerHitEffect::fadeRate);
    fields.Add("maxRate", &UIPlayerHitEffect::maxRate);
}

}

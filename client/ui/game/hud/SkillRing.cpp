/*
 * Runs a second set of skill buttons that shows the former skills during the ring's half turn.
 * Init has to come first: it finds the buttons and ties RefreshSkillOt to the end of the tween.
 * Fill loads empty buttons unseen, Turn shows those with a skill and starts the tween, and
 * RefreshSkillOt then loads the current skills.
 */
#include "client/ui/game/hud/SkillRing.h"

#include "client/core/utilities/ObjectCommonUtils.h"

namespace Ombrin {

void SkillRing::Init(const engine::Ref<engine::Object>& ring) {
    for (std::size_t i = 0; i < m_uiSkillBarItemOts.size(); ++i)
        m_uiSkillBarItemOts[i] =
            ObjectCommonUtils::GetChildComponentOrAdd<UISkillBarItem>(ring, "item_skill_ot_" + std::to_string(i));
    m_skillRotato = ring ? ring->GetComponent<engine::TweenAnimation>() : nullptr;
    if (m_skillRotato)
        m_skillRotato->completed.Add(engine::Bind<&SkillRing::RefreshSkillOt>(this));
}

void SkillRing::Fill() const {
    for (std::size_t i = 0; i < m_uiSkillBarItemOts.size(); ++i) {
        const auto& item = m_uiSkillBarItemOts[i];
        if (!item || item->HasSkill())
            continue;
        item->TakeSlot(static_cast<int>(i) + 1);
        // TakeSlot shows an item that got a skill, so hiding has to come after it.
        item->GetObject().SetActive(false);
    }
}

void SkillRing::HideSecond() const {
    for (const auto& item : m_uiSkillBarItemOts) {
        if (item)
            item->GetObject().SetActive(false);
    }
}

void SkillRing::Turn(int direction) const {
    constexpr int ToTheRight = 1, Down = 2;
    if (!m_skillRotato || (direction != ToTheRight && direction != Down))
        return;
    for (const auto& item : m_uiSkillBarItemOts) {
        if (item)
            item->GetObject().SetActive(item->HasSkill());
    }
    m_skillRotato->Kill();
    // From 180, ends of 360 and 0 are both half a turn, in opposite ways, and both leave the ring
    // upright.
    m_skillRotato->GetTransform().SetLocalEulerAngles({0, 0, 180});
    // Half a turn goes the way that the numbers say.
    m_skillRotato->endVector = {0, 0, direction == Down ? 360 : 0};
    m_skillRotato->Renew();
    m_skillRotato->Restart();
}

void SkillRing::RefreshSkillOt() const {
    for (std::size_t i = 0; i < m_uiSkillBarItemOts.size(); ++i) {
        if (const auto& item = m_uiSkillBarItemOts[i])
            item->TakeSlot(static_cast<int>(i) + 1);
    }
    HideSecond();
}

}

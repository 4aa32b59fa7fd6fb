#pragma once

#include "client/ui/game/hud/SkillButtons.h"
#include "engine/motion/TweenAnimation.h"

namespace Ombrin {

// The ring of skills around the attack button. With another weapon it turns by half: the new skills come into view
// while a second set still shows the old ones.
class SkillRing : public engine::Mortal {
public:
    static constexpr int m_SkillCountOt = 4;

    // The child "ak_root" of the bar.
    void Init(const engine::Ref<engine::Object>& ring);
    // Fills what is empty in the second set, unseen. What has a skill keeps it until the next turn is over.
    void Fill() const;
    void HideSecond() const;
    // As SkillDragEvent tells the direction of the swipe: 1 right, 2 down.
    void Turn(int direction) const;

private:
    void RefreshSkillOt() const;

    std::array<engine::Ref<UISkillBarItem>, m_SkillCountOt> m_uiSkillBarItemOts;
    engine::Ref<engine::TweenAnimation> m_skillRotato;
};

}

#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace Ombrin {

// A number that rises over the target. The type is an EFightDamageType; a screen effect may come with it.
struct HitNumber {
    std::int32_t source, target;
    int type;
    std::int64_t hurt;
    std::string screenEffect = {};
};

// What the interface shows of a fight.
class FightDisplay : public Neighbour<FightDisplay> {
public:
    virtual void ShowHeadInfo(const HitNumber&) {}
    // One more blow of the player in a row.
    virtual void AddAttackCount() {}
    virtual void ClearAttackCount() {}
    // Everything but what an XP skill leaves on the screen, and back.
    virtual void CloseAllXPUseless() {}
    virtual void RestoreAllXPUseless() {}
    virtual bool IsOnShowFullScreen() { return false; }
    // Screen effects keep away while such panels are open.
    virtual bool IsPanelLayerVisible(int /*layer*/) { return false; }
};

}

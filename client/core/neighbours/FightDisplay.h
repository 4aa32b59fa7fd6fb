#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace Ombrin {

// What the interface shows of a fight.
class FightDisplay : public Neighbour<FightDisplay> {
public:
    // A number that rises over the target. The type is an EFightDamageType; a screen effect may come with it.
    virtual void ShowHeadInfo(std::int32_t /*sourceId*/, std::int32_t /*targetId*/, int /*damageType*/,
                              std::int64_t /*hurt*/, std::int64_t /*hitPoints*/, const std::string& /*screenEffect*/) {}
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

#pragma once

#include "client/core/base/BaseManager.h"

namespace Ombrin {

// What a tap on characters does. It aims at the only one there; among several the scripts let the player choose.
class ShortcutOptionManager : public Singleton<ShortcutOptionManager> {
public:
    void Resolve(std::vector<std::int32_t> entityIds);
    // Those of the last tap, nearest first.
    const std::vector<std::int32_t>& GetTargetEntityIDs() const { return m_hitEntityList; }

private:
    std::vector<std::int32_t> m_hitEntityList;
};

}

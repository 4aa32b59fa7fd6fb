#pragma once

#include "engine/navigation/Navigation.h"

namespace engine {

// All that one can get to from a place. One look around answers for many goals, where a search for each would have to
// see everything before it gives up.
class NavigationReach {
public:
    NavigationReach(Vector3 from, AreaMask areas);
    // As FindPath finds a whole way between the two.
    bool Has(Vector3 point) const;

private:
    AreaMask m_areas;
    // By polygon.
    std::vector<bool> m_isReached;
};

}

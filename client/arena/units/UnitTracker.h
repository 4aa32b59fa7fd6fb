#pragma once

#include "client/arena/units/Unit.h"

namespace Vortak {

// The living enemies in the order in which they came, and the boss who plays his death. Its walks stand changes of the
// list by those that are called.
class UnitTracker {
public:
    const std::vector<engine::Ref<Unit>>& GetAllUnitList() const { return m_units; }
    int GetUnitCount() const { return static_cast<int>(m_units.size()); }
    void AddUnit(Unit& unit);
    void RemoveUnit(const Unit& unit);
    void AddBossUnit(Unit& unit) { m_boss = unit; }

    // Bosses stay.
    void DestroyAll();
    void DestroyNearAll();
    void DestroyAllAndBoss();

    void Pause(bool isPaused) const;
    void Update(float seconds);
    void PostUpdate() const;
    engine::Ref<Unit> GetNearestUnit(engine::Vector3 place) const;

private:
    std::vector<engine::Ref<Unit>> m_units;
    engine::Ref<Unit> m_boss;
};

}

#pragma once

#include "engine/object/Object.h"

namespace Vortak {

class Unit;

// The living enemies in the order in which they came, and the boss who plays his death. Whoever is called on a walk may
// change the list.
class UnitTracker {
public:
    // How far from the player a bomb reaches.
    static constexpr float NearPlayer = 30;

    const std::vector<engine::Ref<Unit>>& GetAllUnitList() const { return m_units; }
    int GetUnitCount() const { return static_cast<int>(m_units.size()); }
    void AddUnit(Unit& unit);
    void RemoveUnit(const Unit& unit);
    void AddBossUnit(Unit& unit);
    // Begins anew with the enemies that stand in the scene.
    void ScanForUnit();

    // Bosses stay.
    void DestroyAll();
    void DestroyNearAll();
    // Nobody stays, not even who is dying.
    void DestroyAllAndBoss();

    void Pause(bool isPaused) const;
    // First the enemies, then the player.
    void Update(float seconds);
    void PostUpdate();
    // None while there is nobody.
    engine::Ref<Unit> GetNearestUnit(engine::Vector3 place) const;

private:
    template <class Stays>
    void DestroyBut(Stays stays);
    template <class Call>
    void ForEach(Call call);

    std::vector<engine::Ref<Unit>> m_units;
    engine::Ref<Unit> m_boss;
};

}

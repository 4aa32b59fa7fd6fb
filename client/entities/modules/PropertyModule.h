#pragma once

#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

// A character's hit points and other values of the fight. The scripts own the values: they are asked at most once a
// frame, and hear what a fight changes.
class PropertyModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    // Bit 0 is fighting creatures, bit 1 fighting players.
    int fightMode() const { return m_values.fightMode; }
    void SetFightMode(int mode) { m_values.fightMode = mode; }
    bool IsPvEStatus() const { return (m_values.fightMode & 1) != 0; }
    bool IsPvPStatus() const { return (m_values.fightMode & 2) != 0; }
    bool IsFighting() const { return (m_values.fightMode & 3) != 0; }
    // As the scripts know it.
    int Fight_Mode();

    std::int64_t maxHp();
    void SetMaxHp(std::int64_t hp);
    int currentAp();
    int maxAp();
    float hpPercent();
    std::int64_t GetCurrentHp() const { return m_values.currentHp; }
    void SetCurHp(std::int64_t hp);
    // As the scripts know it.
    void SetScriptHp(std::int64_t hp) { m_values.currentHp = hp; }
    void AddHp(std::int64_t change);
    void ReduceHp(std::int64_t change);

    // While actions of a battle report wait, the shown hit points lag behind the server's. Each action notes the
    // server's value when it is prepared and reverts to it when it has played; the last one makes both agree.
    void SetCurActualHp(std::int64_t hp);
    void RevertCurActualHp();

    void OnUpdate(float deltaTime) override;
    void Clear() override;

    // For the choice of targets.
    float Radius = 0.5f;

private:
    template <class T>
    struct OfThisFrame {
        T value = 0;
        std::int64_t frame = -1;
    };
    struct Values {
        int fightMode = 0;
        std::optional<int> scriptFightMode;
        std::int64_t currentHp = 0;
        std::int64_t actualHp = 0;
        int pendingActions = 0;
        bool isHpToTell = false;
        OfThisFrame<std::int64_t> maxHp;
        OfThisFrame<int> currentAp, maxAp;
    };

    Values m_values;
};

}

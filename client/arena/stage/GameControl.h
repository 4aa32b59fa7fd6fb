#pragma once

#include "client/arena/units/UnitPlayer.h"

namespace Vortak {

// The player's unit and how the game ends. A game has one outcome, the first.
class GameControl : public engine::Component {
public:
    bool enableTimer = false;
    float timerDuration = 0;

    static void Fields(engine::FieldList& fields);
    void Created() override;

    const engine::Ref<UnitPlayer>& GetPlayer() const { return m_player; }
    void SetPlayer(UnitPlayer& player);
    int GetUnitInstanceID() { return ++m_unitInstanceID; }
    bool TimesUp() const { return m_timesUp; }
    float GetRemainingDuration() const { return m_remaining; }

    void PlayerDestroyed(Unit& player);
    void MiniGameWin();
    void MiniGameOver();

    void PlayerRevive();
    void GainHitPoint(float fraction);
    void SetActiveSkillId(int id);

private:
    engine::Ref<UnitPlayer> m_player;
    int m_unitInstanceID = -1;
    bool m_timesUp = false;
    float m_remaining = 0;
};

}

#pragma once

#include "client/arena/stage/GameSpeed.h"
#include "client/arena/units/UnitPlayer.h"

namespace Vortak {

// The player's unit, and how the game goes on: his death, his return, the win and the end. What follows from each is up
// to the scripts, which are told.
class GameControl : public engine::Component {
public:
    // The interface shows the time that is left. Nothing else comes of its end.
    bool enableTimer = false;
    float timerDuration = 0;
    GameSpeed speed;
    // What the touch panel's button fires; 0 for nothing.
    int activeSkillId = 0;

    static void Fields(engine::FieldList& fields);
    void Created() override;
    void EachFrame() override;
    void Disabled() override { speed.Restore(); }

    const engine::Ref<UnitPlayer>& GetPlayer() const { return m_player; }
    void SetPlayer(UnitPlayer& player);
    // The first one is 0.
    int GetUnitInstanceID() { return ++m_unitInstanceID; }
    bool TimesUp() const { return enableTimer && m_remaining <= 0; }
    float GetRemainingDuration() const { return m_remaining; }

    // For a new level: nobody has won or lost, and the time begins to run.
    void Begin();
    void PlayerDestroyed(Unit& player);
    void PlayerRevive();
    // In slow motion at first.
    void MiniGameWin();
    // Nobody stays.
    static void MiniGameOver();

private:
    enum class Outcome { Open, Lost, Won };

    void ShowHero(const char* animation) const;

    engine::Ref<UnitPlayer> m_player;
    int m_unitInstanceID = -1;
    float m_remaining = 0;
    Outcome m_outcome = Outcome::Open;
    engine::TaskHandle m_win;
    // The boss fell together with the player, and counts once that one is back.
    bool m_hasWonMeanwhile = false;
};

}

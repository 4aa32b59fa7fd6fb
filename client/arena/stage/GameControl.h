#pragma once

#include "client/arena/units/UnitPlayer.h"

namespace Vortak {

// The player's unit and how the game ends. A game has one outcome, the first.
class GameControl : public engine::Component {
public:
    void Created() override;

    const engine::Ref<UnitPlayer>& GetPlayer() const { return m_player; }
    void SetPlayer(UnitPlayer& player);
    int GetUnitInstanceID() { return ++m_unitInstanceID; }

private:
    void PlayerDestroyed(Unit& player);

    engine::Ref<UnitPlayer> m_player;
    int m_unitInstanceID = -1;
};

}

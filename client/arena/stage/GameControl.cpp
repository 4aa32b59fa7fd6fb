#include "client/arena/stage/GameControl.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/stage/ZarnSceneManager.h"

namespace Vortak {

void GameControl::Created() {
    ArenaContext::Get().control = this;
}

void GameControl::SetPlayer(UnitPlayer& player) {
    m_player = player;
    player.SetDestroyCallback(engine::Bind<&GameControl::PlayerDestroyed>(this));
}

void GameControl::PlayerDestroyed(Unit& /*player*/) {
    if (const auto& manager = ArenaContext::Get().manager)
        manager->SetPasused(true);
}

}

/*
 * Decides how one arena game stands, open, lost or won, and tells the scripts of a win or a defeat
 * through client events. A defeat pauses the arena at once, and a revival opens the game again. A
 * win first runs in slow motion, and a task then restores the speed, pauses the arena and reports
 * it. Begin puts all of this back for a new level, so it has to run before each one.
 */
#include "client/arena/stage/GameControl.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/base/RootUtility.h"
#include "client/ui/framework/panels/UISceneBase.h"

namespace Vortak {

using namespace Ombrin::Common::ClientEvent;

namespace {

// Control and manager are checked after the wait, since either may be gone by then.
engine::Task FinishWin(engine::Ref<GameControl> control, engine::Ref<ZarnSceneManager> manager) {
    constexpr double SlowSeconds = 0.1;
    co_await engine::Seconds(SlowSeconds);
    if (control)
        control->speed.Restore();
    if (manager)
        manager->SetPasused(true);
    // Outside both checks, so the scripts hear of the win even without a control or a manager.
    ClientEventManager::RaiseInLuaLater(CE_MiniGame_Win);
}

}

void GameControl::Created() {
    ArenaContext::Get().control = this;
    Begin();
}

void GameControl::SetPlayer(UnitPlayer& player) {
    m_player = player;
    player.SetDestroyCallback(engine::Bind<&GameControl::PlayerDestroyed>(this));
}

void GameControl::Begin() {
    speed.Restore();
    // A win still in its slow motion would otherwise pause the new level and be reported in it.
    m_win.Stop();
    m_outcome = Outcome::Open;
    m_hasWonMeanwhile = false;
    m_remaining = timerDuration;
    activeSkillId = 0;
}

void GameControl::EachFrame() {
    const ArenaContext& arena = ArenaContext::Get();
    // Stops at 0, where TimesUp turns true: 0.01 left and a frame of 0.03 give 0, not -0.02.
    if (enableTimer && !arena.IsPaused())
        m_remaining = std::max(0.0f, m_remaining - arena.FrameTime());
}

void GameControl::PlayerDestroyed(Unit& /*player*/) {
    const ArenaContext& arena = ArenaContext::Get();
    // Only an open game can be lost, so a player who dies in the slow motion of a win does not
    // undo it.
    if (m_outcome != Outcome::Open || !arena.isInZarnGame)
        return;
    m_outcome = Outcome::Lost;
    if (arena.manager)
        arena.manager->SetPasused(true);
    ClientEventManager::RaiseInLuaLater(CE_MiniGame_Defeated);
    ShowHero("death");
}

void GameControl::PlayerRevive() {
    ArenaContext& arena = ArenaContext::Get();
    if (!m_player || m_outcome == Outcome::Won)
        return;
    // Has to come before the win below, which in a lost game would only be noted once more.
    m_outcome = Outcome::Open;
    if (arena.manager)
        arena.manager->SetPasused(false);
    m_player->DoStart();
    arena.units.DestroyNearAll();
    ShowHero("stand");
    // The note is cleared as it is read, so one win counts once.
    if (std::exchange(m_hasWonMeanwhile, false))
        MiniGameWin();
}

void GameControl::MiniGameWin() {
    if (!ArenaContext::Get().isInZarnGame || m_outcome == Outcome::Won)
        return;
    // PlayerRevive calls this again when the player is back.
    if (m_outcome == Outcome::Lost) {
        m_hasWonMeanwhile = true;
        return;
    }
    constexpr float SlowMotion = 0.1f;
    m_outcome = Outcome::Won;
    speed.Set(SlowMotion);
    // Who leaves the arena right now has won all the same.
    m_win = engine::StartTask(Ombrin::CoroutineManager::Instance(), FinishWin(this, ArenaContext::Get().manager));
}

void GameControl::MiniGameOver() {
    ArenaContext& arena = ArenaContext::Get();
    // Comes first, so that a PlayerDestroyed called while the units go is not taken for a defeat.
    arena.isInZarnGame = false;
    arena.units.DestroyAllAndBoss();
}

// The player's figure belongs to the scene in which the arena stands.
void GameControl::ShowHero(const char* animation) const {
    if (const auto scene = GetObject().GetComponentInParents<Ombrin::UISceneBase>())
        scene->PlayInstanceAnim(animation);
}

void GameControl::Fields(engine::FieldList& fields) {
    fields.Add("enableTimer", &GameControl::enableTimer);
    fields.Add("timerDuration", &GameControl::timerDuration);
}

}

/*
 * Gives scripts the functions that steer the arena. Some go through TellHost to the current
 * UIMiniGameScene, others to the control, the manager or the player of ArenaContext; each call
 * looks its receiver up anew and is dropped when there is none, so nothing here holds on to an
 * arena that has ended. MiniGameOverToLua also reaches into the client around the arena: it saves
 * a mark for the role and, after a first game, brings in the rest of the game.
 */
#include "client/api/ApiTables.h"
#include "client/arena/base/ArenaContext.h"
#include "client/arena/host/UIMiniGameScene.h"
#include "client/arena/stage/GameControl.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "client/core/base/OmbrinGame.h"
#include "client/core/storage/PlayerPrefsManager.h"
#include "client/entities/scene/GameSceneManager.h"
#include "client/net/login/LoginManager.h"
#include "client/resources/startup/ServerManager.h"
#include "client/ui/game/GameInterface.h"
#include "client/ui/game/scenes/OmbrinUISceneManager.h"

// The game inside the game. Without an arena these do nothing.
namespace Ombrin {

namespace {

using Vortak::ArenaContext;

// The method is a template argument, so one function serves for all of the host's:
// TellHost<&UIMiniGameScene::SynLevelParam>(3, 2) calls SynLevelParam(3, 2) on the current scene.
template <auto Method, class... Args>
void TellHost(Args... arguments) {
    if (const auto host = OmbrinUISceneManager::GetInstance().Current<Vortak::UIMiniGameScene>())
        (host.Get()->*Method)(arguments...);
}

void SetMiniGameSkill(bool isAdd, int skill) {
    const auto player = ArenaContext::Get().Player();
    if (player && isAdd)
        player->AddAbility(skill);
    else if (player)
        player->RemAbility(skill);
}

// A new role plays the arena first. Behind it waits the rest of the game.
void EndFirstGame() {
    // MiniGameOverToLua asks for this flag, so a later end of a game doesn't come here again.
    ServerManager::instance().firstGame = false;
    // The exchange sets the flag and gives its old value: the panels are opened only if they
    // haven't been yet, and the flag already stands while OpenFirstPanels runs.
    if (!std::exchange(OmbrinGame::s_UIInitialized.Get(), true))
        OpenFirstPanels();
    GameSceneManager::GetInstance().RestoreLoadScene();
}

// For a role with the id 42 this saves MiniGameFirstGot_42 as 1. Without a role nothing is saved,
// but the other steps still follow, and the arena's own MiniGameOver comes last.
void MiniGameOverToLua() {
    // By the role of the login: a new one may not stand in the world yet.
    if (const auto& role = LoginManager::GetInstance().currentRole)
        PlayerPrefsManager::SaveLocalDatabase("MiniGameFirstGot_" + std::to_string(role->role_id()), 1);
    if (ServerManager::instance().firstGame)
        EndFirstGame();
    Vortak::GameControl::MiniGameOver();
}

}

void AddArenaToScripts(LuaModule& globals) {
    using Vortak::UIMiniGameScene;
    // AddClientFunctionsToScripts adds to the same module, so a name should stand in only one of
    // the two lists. Scripts find a function by the exact spelling of its row: changing one here
    // means changing its callers.
    globals.Module("Voltis")
        .Module("CallCorvaneFromLua")
        .Add({
            {"MiniGameSynLevelParam",
             [](int level, int floor) { TellHost<&UIMiniGameScene::SynLevelParam>(level, floor); }},
            {"MiniGameCreatePlayer",
             [](int weapon, int fashion, int wing, int magicWeapon, int mount) {
                 TellHost<&UIMiniGameScene::CreatePlayerEntity>(weapon, fashion, wing, magicWeapon, mount);
             }},
            {"SetMiniGameSkill", &SetMiniGameSkill},
            {"MiniGameRevive",
             [] {
                 if (const auto control = ArenaContext::Get().control)
                     control->PlayerRevive();
             }},
            {"MiniGameSetPasused",
             [](bool isPaused) {
                 if (const auto manager = ArenaContext::Get().manager)
                     manager->SetPasused(isPaused);
             }},
            {"MiniGameGainHitPoint",
             [](float part) {
                 if (const auto player = ArenaContext::Get().Player())
                     player->GainPart(part);
             }},
            {"MiniGamePlayerPowerChanged",
             [](int power) {
                 if (const auto manager = ArenaContext::Get().manager)
                     manager->OnPlayerPowerChanged(power);
             }},
            {"MiniGameSetActiveSkillId",
             [](int skill) {
                 if (const auto control = ArenaContext::Get().control)
                     control->activeSkillId = skill;
             }},
            {"MiniGameOverToLua", &MiniGameOverToLua},
        });
}

}

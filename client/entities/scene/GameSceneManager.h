#pragma once

#include "client/core/base/BaseManager.h"
#include "engine/base/Math.h"
#include "engine/base/Setting.h"
#include "engine/life/Delegate.h"

namespace Ombrin {

// How the player gets from one scene into another.
//
// A switch always ends somewhere: in the new scene, in the old one, or at the login. Each has a number, and whoever
// answers to an earlier one is not heard.
class GameSceneManager : public Singleton<GameSceneManager> {
    using Vector3 = engine::Vector3;

public:
    // The next scene is the first one after a login.
    static inline engine::Setting<bool> s_firstEnter{false};
    // A newcomer's cutscene is on its way: the loading screen stays until it begins.
    static inline engine::Setting<bool> s_CinemaPlaying{false};
    // Seconds after which a load that does not end leads back to the login.
    static inline engine::Setting<float> LOADING_SCENE_LIMIT_TIME{60.0f};
    // Behind the login, and where roles are made and chosen.
    static constexpr std::int32_t LoginScene = 999;

    // The server has put the player into a scene. True when a load, or the wait for its packages, began.
    bool LoadScene(std::int32_t id, Vector3 position, Vector3 lastPos);
    // Without a look at the packages.
    bool LoadSceneDirect(std::int32_t id);
    // The player waits for a scene's packages, and goes there now.
    void RestoreLoadScene();
    // Calls back once it stands. An unknown one is only reported.
    void LoadLoginScene(std::int32_t id, engine::Delegate<void()> ready, bool isReturnLogin);
    // The scene could not be loaded: there is none now. Who waits for the login scene goes on without it.
    void ForgetScene();
    bool isLoadingState() const { return m_switch.stage == Stage::Loading; }

    // SceneDownload.cpp: true when packages of the scene are missing and are being fetched. With `realChangeScene` the
    // player is about to go there.
    bool ShowMiniDownloadUI(std::int32_t id, bool realChangeScene, bool raisePrority);

    void OnUpdate(float frameTime) override;
    void Clear() override;

private:
    enum class Stage {
        Idle,
        // Watched: it may take LOADING_SCENE_LIMIT_TIME.
        Loading,
        // The new scene looks like the old one; the picture blurs between them.
        Blurs,
        // A newcomer's cutscene was accepted and has not begun.
        AwaitsCutscene,
    };
    struct Switch {
        int number = 0;
        Stage stage = Stage::Idle;
        // In real time.
        double since = 0;
    };
    // Of the next scene's packages. Meanwhile the player arrives where he was sent before.
    struct Download {
        std::int32_t scene = 0;
        std::int64_t registration = -1;
        Vector3 lastPosition{0};
        // The loading screen waits for it.
        bool hasScreen = false;
    };

    int Begin(Stage stage);
    void LeaveScene();
    void ApplyRules(int leftType);
    void LoadSceneRes(const std::string& scene_res);
    void OnSceneLoaded(int number, const std::string& scene_res);
    void ArriveAtSameScene();
    void ArriveAtNewScene();
    void ChangeSetting() const;
    void InitCameraState(bool isForce) const;
    void PushLoadEndEvent();
    bool PlayNewcomerCinema();
    void ActionPushLoadEndEvent();
    void StartCinemaBegin();
    void EndBlur();
    void LoadLoginSceneResComplete(const std::string& scene_res);

    static void StayInScene(Vector3 lastPos);
    bool ForceDownload(std::int32_t id, const std::vector<std::string>& missing);
    void OnMiniResUpdateComplete(std::int32_t id, bool isSuccess);
    void OnMiniContinueChangeScene();
    void EndDownload();

    // The resource that stands in the engine; empty while another one loads.
    std::string m_curSceneRes;
    engine::Delegate<void()> m_callback;
    Switch m_switch;
    Download m_download;
    // The scene before had a view of its own.
    bool m_leavesView = false;
    // Before he came into the first of some dungeons.
    bool m_lastAutoFight = false;
};

}

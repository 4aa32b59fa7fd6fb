#pragma once

#include "client/core/base/BaseManager.h"
#include "engine/base/Math.h"
#include "engine/base/Setting.h"
#include "engine/life/Delegate.h"
#include "engine/life/Value.h"
#include "schema/config/scene.pb.h"

namespace Ombrin {

// In which scene the player is, how he gets into another, and what the scene allows.
//
// A switch always ends somewhere: in the new scene, in the old one, or at the login. Each has a number, and whoever
// answers to an earlier one is not heard.
class GameSceneManager : public Singleton<GameSceneManager> {
    using Vector3 = engine::Vector3;
    using CfgSceneSheet = Common::Config::CfgSceneSheet;

public:
    // The current scene's own rules, for fights and the bar of skills.
    static inline engine::Setting<bool> s_close_auto{false};
    static inline engine::Setting<bool> s_forbid_use_xp{false};
    static inline engine::Setting<bool> s_forbid_use_wing_skill{false};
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

    // SceneDownload.cpp: true when packages of the scene are missing and are being fetched. With `realChangeScene` the
    // player is about to go there.
    bool ShowMiniDownloadUI(std::int32_t id, bool realChangeScene, bool raisePrority);

    float progress() const;
    bool isLoadingState() const { return m_switch.stage == Stage::Loading; }
    bool isDynamicLoading() const;
    void SetDynamicLoading(bool isDynamic) { m_IsDynamicLoading = isDynamic; }

    // SceneProperties.cpp: what the scene allows; its defaults without one.
#define PROPERTY(type, name, field, without) type name() const;
#define CLIENT_PROPERTY PROPERTY
#include "client/world/scene/SceneProperties.inc"
#undef CLIENT_PROPERTY
#undef PROPERTY
    std::int32_t pre_scene_id() const {
        return m_PreSceneSheet ? m_PreSceneSheet->id() : 0;
    }
    int pre_map_type() const {
        return m_PreSceneSheet ? m_PreSceneSheet->client().map_type() : 0;
    }
    bool is_forbid_joystick_move() const;
    bool lock_camera() const;
    bool IsMainCity() const {
        return curSceneType() == 1;
    }
    bool CurSceneHasLine() const {
        return IsMainCity();
    }
    static bool IsDungeon(int sceneType);
    // Whether an effect of the scene may be left out while nobody sees it.
    bool EnableSceneFxVisiable(const std::string& fx_name) const;

    Vector3 userPosition() const {
        return m_UserPosition;
    }
    void SetUserPosition(Vector3 position) {
        m_UserPosition = position;
    }
    bool enable_fight_back() const {
        return m_EnableFightBack;
    }
    void SetFightBack(bool enable);
    bool is_swim() const {
        return mIsSwim;
    }
    void SetSwim(bool swim);

    // Where a creature stands, in whatever scene. The player hears when it is nowhere. With `auto_target` a creature
    // that is here becomes his target.
    static std::optional<Vector3> GetTrackPosition(std::int32_t sceneId, std::int32_t npcId, bool auto_target = false);

    // The scene's music, another one in its place, and none.
    void PlayCurSceneBgMusic();
    void ChangeSceneBgMusic(std::int32_t audio_id);
    void StopSceneBgMusic();

    // The scene's own fog, from here to there, and the way back to it.
    void ChangeFogSetting(engine::Vector2 range) const;
    void RecoverFogSetting() const {
        ChangeFogSetting(m_FogRange);
    }

    // A part of the scene has a camera state of its own, until the player leaves it.
    void OnCameraTriggerEnter(const std::string& state);
    void OnCameraTriggerExit();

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
    void ChangeSetting();
    void InitCameraState(bool isForce);
    void PushLoadEndEvent();
    bool PlayNewcomerCinema();
    void ActionPushLoadEndEvent();
    void StartCinemaBegin();
    void EndBlur();
    void LoadLoginSceneResComplete(const std::string& scene_res);

    void StayInScene(Vector3 lastPos) const;
    bool ForceDownload(std::int32_t id, const std::vector<std::string>& missing);
    void OnMiniResUpdateComplete(std::int32_t id, bool isSuccess);
    void OnMiniContinueChangeScene();
    void EndDownload();

    bool CheckSceneMusicRes(std::int32_t soundID);
    void ChangeCameraState(const std::string& state) const;

    // The resource that stands in the engine; empty while another one loads.
    std::string m_CurSceneRes;
    engine::Delegate<void()> m_Callback;
    const CfgSceneSheet* m_PreSceneSheet = nullptr;
    const CfgSceneSheet* m_CurSceneSheet = nullptr;
    Switch m_switch;
    Download m_download;
    // Before he came into the first of some dungeons.
    bool m_LastAutoFight = false;
    bool m_IsDynamicLoading = true;

    std::int32_t m_CurBgMusicID = 0;
    engine::Vector2 m_FogRange{0, 300};
    std::string m_PreCameraStateName;
    Vector3 m_UserPosition{0};
    bool m_EnableFightBack = false;
    bool mIsSwim = false;
};

}

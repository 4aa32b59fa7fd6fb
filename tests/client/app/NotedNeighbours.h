#pragma once

#include "client/core/base/OmbrinGame.h"
#include "client/core/neighbours/CharacterServices.h"
#include "client/core/neighbours/EntityServices.h"
#include "client/core/neighbours/InterfaceServices.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/core/neighbours/LuaServices.h"
#include "client/core/neighbours/NetworkServices.h"
#include "client/core/neighbours/PanelServices.h"
#include "client/core/neighbours/PlatformServices.h"
#include "client/core/neighbours/ResourceServices.h"
#include "client/core/neighbours/SdkServices.h"
#include "client/core/neighbours/ServerServices.h"
#include "client/core/neighbours/WorldServices.h"
#include "engine/frame/Frame.h"

// Neighbours that write down what is asked of them, and call back in the next frame.
namespace Ombrin {

using Diary = std::vector<std::string>;
inline Diary s_diary;

inline Diary TakeDiary() {
    return std::exchange(s_diary, {});
}
inline void Note(std::string what) {
    s_diary.push_back(std::move(what));
}
inline void Later(std::function<void()> work) {
    engine::MainThread::Post(std::move(work));
}

struct NotedSdk : SdkServices {
    void Init() override {
        Note("SDK starts");
        Later([] { OmbrinGame::s_SDKInitialized = true; });
    }
    void quitGame() override { Note("SDK asks to quit"); }
    bool SDKExit() override {
        Note("SDK exits");
        return true;
    }
    void SubmitGameData(const ZkExtraGameData& data) override {
        Note("report " + std::to_string(data.dataType) + " of " + data.roleName + " on " + data.serverName);
    }
};

struct NotedPlatform : PlatformServices {
    void AddTavoLog(const std::string& code) override { Note(code); }
    void QQPush(const std::string& action, const std::vector<std::string>&, const std::vector<std::string>&) override {
        Note(action);
    }
    void PlayStreamingVideo(const std::string& film, bool useInterface, engine::Delegate<void()> ended) override {
        Note("film " + film + (useInterface ? " with interface" : ""));
        Later([ended] { ended(); });
    }
    void ClearOnceNotifications() override { Note("notices cleared"); }
    void RegisterAllNotifications() override { Note("notices registered"); }
};

struct NotedServers : ServerServices {
    void LoadPlatFromInfo() override {
        Note("channel configuration");
        Later([] { OmbrinGame::Instance()->StartGame(); });
    }
    void StartLoadServiceConf(engine::Delegate<void(int)> loaded) override {
        Note("service configuration");
        Later([this, loaded] { loaded(serviceError); });
    }
    const ADIDConfig* Channel() override { return &channel; }
    const std::vector<PbCfgPublishVersionLimit>* ServerLimits() override { return &limits; }
    VersionFacts Versions() override { return {.application = 7, .resources = 8}; }

    int serviceError = 0;
    ADIDConfig channel{.CHID = "shop", .ChannelInfoUrl = "http://info"};
    std::vector<PbCfgPublishVersionLimit> limits{{"a", 1, 2, 3, 4}};
};

struct NotedResources : ResourceServices {
    void StartUpdate() override {
        Note("update");
        Later([] { OmbrinGame::Instance()->OnUpdateEnd(); });
    }
    void InitResources(engine::Delegate<void()> ready) override {
        Note("resources");
        Later([ready] { ready(); });
    }
    float ShaderProgress() override { return 1; }
    void Update() override { Note("resources step"); }
    bool IsPackaged(const std::string& file) override { return packaged.contains(file); }
    std::string ConfigFolder() override { return configFolder; }

    std::set<std::string> packaged;
    std::string configFolder;
};

struct NotedWorld : WorldServices {
    void LoadLoginScene(int sceneId, engine::Delegate<void()> ready, bool) override {
        Note("scene " + std::to_string(sceneId));
        Later([ready] { ready(); });
    }
    void ChangeCameraState(const std::string& state, bool) override { Note("camera " + state); }
    void RegisterFlyMessages() override { Note("fly messages"); }
};

struct NotedPanels : PanelServices {
    void ShowUIPanel(const std::string& panel, bool active, const std::string&) override {
        Note((active ? "open " : "close ") + panel);
    }
};

struct NotedInterface : InterfaceServices {
    void UpdateNoticeWindow(float) override { Note("notice step"); }
};

struct NotedLoading : LoadingServices {
    void SetLoadingProgress(float value) override { progress.push_back(value); }

    std::vector<float> progress;
};

struct NotedEntities : EntityServices {
    void UpdateAllEntities(float, float) override { Note("entities step"); }
    std::optional<UserFacts> User() override { return user; }
    void RegisterEntityMessages() override { Note("entity messages"); }
    void RegisterFightMessages() override { Note("fight messages"); }
    void RegisterPropsMessages() override { Note("props messages"); }

    std::optional<UserFacts> user;
};

struct NotedCharacters : CharacterServices {
    void UpdateDisabledFx() override { Note("effects step"); }
    AdapterFacts Adapter() override { return adapter; }
    void PreloadFx(const std::string& key, EFxResPreloadType) override { Note("preload " + key); }

    AdapterFacts adapter;
};

struct NotedNetwork : NetworkServices {
    void Clear() override { Note("network cleared"); }
    void SetAutoReconnectFlag(bool flag) override { Note(flag ? "reconnects" : "does not reconnect"); }
    void StopPingGameServer() override { Note("heartbeat stops"); }
    void OnFocusCheckNet() override { Note("link checked"); }
    void OnFocusLose() override { Note("link left alone"); }
    void RegisterLoginMessages() override { Note("login messages"); }
    void RegisterHeartbeatMessages() override { Note("heartbeat messages"); }
    void ReportExit() override { Note("exit reported"); }
};

struct NotedLua : LuaServices {
    void InitStart() override { Note("scripts start"); }
    void RequireFile(const std::string& name) override { Note("require " + name); }
    void LoadFixLua() override { Note("corrections"); }
    void Close() override { Note("scripts end"); }
};

}

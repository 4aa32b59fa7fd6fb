/*
 * Implements the client's service interfaces for tests by noting the calls they receive. Most
 * overrides add a short text to one shared list, so a test can compare the order of calls across
 * several services at once. Loading progress goes to a list of numbers instead, and the facts
 * about the user and the adapter are plain fields that a test fills in beforehand. Callbacks
 * handed to the film and scene calls are posted to the main thread and do not run inside the call.
 */
#pragma once

#include "client/core/neighbours/CharacterServices.h"
#include "client/core/neighbours/EntityServices.h"
#include "client/core/neighbours/InterfaceServices.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/core/neighbours/PanelServices.h"
#include "client/core/neighbours/PlatformServices.h"
#include "client/core/neighbours/WorldServices.h"
#include "engine/frame/Frame.h"

// In the place of the real ones: they write down what is asked of them, and call back in the next frame.
namespace Ombrin {

using Diary = std::vector<std::string>;
// Being inline, this is one list for the whole test program, so notes that a test does not take
// are still there for the next one in the same process.
inline Diary s_diary;

// The exchange moves the notes out and leaves an empty list, so a second call straight after the
// first returns nothing.
inline Diary TakeDiary() {
    return std::exchange(s_diary, {});
}
inline void Note(std::string what) {
    s_diary.push_back(std::move(what));
}
inline void Later(std::function<void()> work) {
    engine::MainThread::Post(std::move(work));
}

struct NotedPlatform : PlatformServices {
    void AddTavoLog(const std::string& code) override { Note(code); }
    void QQPush(const std::string& action, const std::vector<std::string>&, const std::vector<std::string>&) override {
        Note(action);
    }
    void PlayStreamingVideo(const std::string& film, bool useInterface, engine::Delegate<void()> ended) override {
        Note("film " + film + (useInterface ? " with interface" : ""));
        // The delegate is captured by copy, because the parameter is gone when the posted work
        // runs.
        Later([ended] { ended(); });
    }
    void ClearOnceNotifications() override { Note("notices cleared"); }
    void RegisterAllNotifications() override { Note("notices registered"); }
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
    // Empty until a test sets the field, which is the case of no user being there.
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

}

#pragma once

#include "client/resources/loading/ResourceProcessor.h"
#include "client/resources/typed/SceneNodes.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Setting.h"

namespace Ombrin::Common::Resource {

// Puts one scene in the place of another: through the empty scene, so that the memory never holds both. Packages of
// scenes come first meanwhile, and most other loads wait.
class SceneResManager : public VessorSingleton<SceneResManager> {
public:
    using SceneCallback = engine::Delegate<void()>;

    // Objects with this tag move, so they are never joined with others. Nor are meshes of more corners than this.
    static inline engine::Setting<std::string> s_DynamicTag{"Dynamic_Obj"};
    static inline engine::Setting<int> s_CombineVertexCount{1024};
    static inline engine::Setting<EDeviceLevel> s_QualityLevel{EDeviceLevel::Gao};

    // While another scene loads, this one comes next, in the place of whoever was to come next. One that loads already
    // is not asked for again: its end is told to whoever asked last. On the return to the login whatever loads is given
    // up.
    void LoadScene(const std::string& sceneRes, const SceneCallback& callback, bool reload = false,
                   bool returnLogin = false);
    // Loads the scene anew though it is there. Nothing while one loads.
    void ReloadScene(const SceneCallback& callback);
    void ClearSceneRes();

    // What stands below the scene's root, by path.
    void DisableObjs(const std::vector<std::string>& names, bool disable);
    void OnMusicVolumeChange(float volume);
    void SetSceneQuality(EDeviceLevel qualityType);

    // 0 to 1 for the loading screen. Each reading comes nearer to the truth, and none falls back.
    float cur_progress();
    bool isLoadingScene() const { return m_isLoadingScene; }

private:
    using Operation = std::optional<engine::Pending<bool>>;
    struct Request {
        std::string name;
        SceneCallback callback;
        bool reload = false;
    };
    // Why the scripts hear of a failure.
    enum class Failure { Packages = 1, Scene = 2 };

    using VessorSingleton::Clear;
    void Clear(bool reload, bool returnLogin);
    engine::Task LoadSceneInternal(std::string sceneName);
    engine::Task UnloadScene();
    engine::Task LoadSceneRes(std::string sceneName);
    engine::Task LoadSceneAsync(std::string sceneName);
    engine::Task SettleScene();
    bool HasAllPackages() const;
    void ClosePackages();
    // A scene whose navigation could not be read leaves again.
    static bool HasGround();
    void Fail(Failure failure);
    // False when nobody asked for another scene meanwhile.
    bool StartNext();
    void HandleLoadRes();
    void CombineMesh();
    void OnLoadSceneComplete();

    void NarrowLoading();
    void RestoreLoading();
    float packageProgress() const;
    float delayProgress() const;
    void LogSceneInfo(std::string_view message) const;

    std::string m_curLogicSceneName;
    // What stands in the engine now.
    std::string m_curRealSceneName;
    std::optional<Request> m_next;
    // Who waits for the scene that loads.
    SceneCallback m_callback;
    bool m_isLoadingScene = false;
    engine::TaskHandle m_change;
    LoadingTaskPtr m_loadingTask;
    engine::Ref<SceneNodes> m_nodeLevelInfo;
    // Below the scene's root.
    std::vector<engine::Ref<engine::AudioSource>> m_audioSourceList;

    // How far the change is.
    Operation m_unLoadSceneOperation, m_loadSceneOperation;
    bool m_hasPackages = false;
    std::optional<double> m_staDelayTime;
    float m_curShowProgress = 0;
};

}

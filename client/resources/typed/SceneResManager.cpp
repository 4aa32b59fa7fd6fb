/*
 * Runs the change of scene as one task: the empty scene, a sweep of assets, the packages, the new
 * scene, then its settling. LoadScene decides whether a request starts that task, joins it or
 * waits in m_next. Other loads are narrowed once the old scene is gone, and both the end and a
 * failure lift that limit again. m_curRealSceneName is empty from the unloading until the new
 * scene stands, which is how the steps tell success. The progress shown is put together from what
 * each step leaves in the members.
 */
#include "client/resources/typed/SceneResManager.h"

#include "client/config/CurrentScene.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/resources/loading/LoadingTaskManager.h"
#include "client/resources/loading/ResourceConst.h"
#include "client/resources/loading/ResourceManager.h"
#include "client/resources/typed/SceneSwitchHooks.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/render/StaticBatch.h"
#include "engine/scenes/Scenes.h"

namespace Ombrin::Common::Resource {

using engine::Clock;
using engine::Ref;

namespace {

// Seconds.
constexpr double LongestUnload = 3;
// Measured on Clock::Time, while the limit for unloading runs on real time.
constexpr double LongestPackages = 40;
constexpr double DelayTime = 0.1;

float ProgressOf(const std::optional<engine::Pending<bool>>& operation) {
    return operation ? operation->Progress() : 0;
}

}

void SceneResManager::LoadScene(const std::string& sceneRes, const SceneCallback& callback, bool reload,
                                bool returnLogin) {
    // Every call drops the scene that was to come next, even one that merely joins: while A loads
    // and B waits, asking for A again forgets B.
    m_next.reset();
    const bool isCurrent = sceneRes == m_curLogicSceneName;
    if (m_isLoadingScene && isCurrent && !sceneRes.empty()) {
        m_callback = callback;
        return;
    }
    if (m_isLoadingScene && !isCurrent && !returnLogin) {
        m_next = {sceneRes, callback, reload};
        return;
    }
    // The old task must stop before its state is cleared, or it could go on with members that now
    // belong to the new change.
    StopTasks();
    Clear(reload, returnLogin);
    m_curLogicSceneName = sceneRes;
    m_callback = callback;
    m_change = StartTask(LoadSceneInternal(sceneRes));
}

void SceneResManager::ReloadScene(const SceneCallback& callback) {
    if (m_isLoadingScene)
        return;
    LoadingServices::Get().ShowLoadingPanel(CurrentScene().id(), false);
    // Emptying the name keeps LoadSceneInternal from taking its short way for a scene that already
    // stands.
    const std::string name = std::exchange(m_curRealSceneName, {});
    LoadScene(name, callback, true, false);
}

void SceneResManager::Clear(bool reload, bool returnLogin) {
    if (m_isLoadingScene)
        RestoreLoading();
    ClearSceneRes();
    // A reload keeps the loaded resources, since the same scene needs them again.
    if (!reload)
        ResourceManager::UnLoadAllRes(returnLogin);
    m_isLoadingScene = false;
    m_unLoadSceneOperation.reset();
    m_loadSceneOperation.reset();
    m_hasPackages = false;
    m_staDelayTime.reset();
    m_curShowProgress = 0;
}

void SceneResManager::ClearSceneRes() {
    ClosePackages();
    if (m_nodeLevelInfo)
        m_nodeLevelInfo->ClearAllResRef();
    m_nodeLevelInfo = nullptr;
}

// Also when somebody still waits for them.
void SceneResManager::ClosePackages() {
    // The member is emptied first, so a second call finds nothing to dispose of.
    if (const LoadingTaskPtr task = std::exchange(m_loadingTask, nullptr))
        task->Dispose(Unused::Closes);
}

void SceneResManager::NarrowLoading() {
    ResourceProcessor::GetInstance().loadingSceneRes = true;
    LoadingTaskManager::GetInstance().LimitTo(
        {EAssetType::EAsset_Scene, EAssetType::EAsset_User, EAssetType::EAsset_UI});
}

// The counterpart of NarrowLoading, which also shows the scene again that LoadSceneInternal hid.
// Needed wherever a change breaks off.
void SceneResManager::RestoreLoading() {
    ResourceProcessor::GetInstance().loadingSceneRes = false;
    LoadingTaskManager::GetInstance().LiftLimit();
    SceneSwitchHooks::Get().ShowScene(true);
}

engine::Task SceneResManager::LoadSceneInternal(std::string sceneName) {
    LogSceneInfo("LoadSceneInternal Begin");
    SceneSwitchHooks::Get().ShowScene(false);
    m_isLoadingScene = true;
    // Nothing is unloaded for an empty name or for the scene that stands. The frame in between
    // lets LoadScene return and set m_change before OnLoadSceneComplete reads it.
    if (sceneName.empty() || sceneName == m_curRealSceneName) {
        co_await engine::NextFrame();
        OnLoadSceneComplete();
        co_return;
    }
    co_await UnloadScene();
    NarrowLoading();
    // With another load type there is no task for packages, and HasAllPackages then answers true.
    if (ResourceConst::s_LoadType == ELoadType::ELoad_AssetBundle)
        co_await LoadSceneRes(sceneName);
    // The flag falls here, but the limit on other loads stays until SettleScene or Fail lifts it.
    ResourceProcessor::GetInstance().loadingSceneRes = false;
    if (!HasAllPackages()) {
        Fail(Failure::Packages);
        co_return;
    }
    co_await LoadSceneAsync(sceneName);
    // LoadSceneAsync returns no result; it sets this name when the scene has loaded and passed
    // HasGround.
    if (m_curRealSceneName != sceneName) {
        Fail(Failure::Scene);
        co_return;
    }
    co_await SettleScene();
    OnLoadSceneComplete();
}

engine::Task SceneResManager::UnloadScene() {
    // Cleared before the wait, so that a change given up halfway does not leave the old scene's
    // name behind as if it still stood.
    m_curRealSceneName.clear();
    m_unLoadSceneOperation = engine::Scenes::Load(engine::Scenes::Empty);
    const double deadline = Clock::RealTime() + LongestUnload;
    while (!m_unLoadSceneOperation->IsDone() && Clock::RealTime() < deadline)
        co_await engine::NextFrame();
    m_unLoadSceneOperation = engine::Pending<bool>();
    const auto sweep = engine::Assets::Sweep();
    co_await sweep;
}

engine::Task SceneResManager::LoadSceneRes(std::string sceneName) {
    LogSceneInfo("LoadSceneRes Begin");
    ResourceProcessor& processor = ResourceProcessor::GetInstance();
    const LoadingTaskPtr task =
        processor.CreateResLoadingTask(processor.GetSceneDependencies(sceneName), EAssetType::EAsset_Scene);
    // Somebody may give it back meanwhile.
    m_loadingTask = task;
    // Running out of time is no failure yet: HasAllPackages looks at the resources afterwards and
    // decides.
    const double deadline = Clock::Time() + LongestPackages;
    while (!task->isDone() && Clock::Time() < deadline)
        co_await engine::NextFrame();
    if (task->isDone())
        co_await engine::NextFrame();
    LogSceneInfo("LoadSceneRes End");
}

// A task that is not done still passes when each of its resources is loaded; otherwise the log
// names those that are missing.
bool SceneResManager::HasAllPackages() const {
    if (!m_loadingTask || m_loadingTask->isDone())
        return true;
    engine::LogError("SceneLoadingTask not done");
    bool hasAll = true;
    for (const auto& resource : m_loadingTask->resourceList()) {
        if (resource->isLoaded())
            continue;
        hasAll = false;
        engine::LogError("{0} ---- {1}", resource->ResourceKey(), resource->resStateType());
    }
    return hasAll;
}

engine::Task SceneResManager::LoadSceneAsync(std::string sceneName) {
    LogSceneInfo("LoadSceneAsync Begin");
    // From now on the packages count as whole in the progress, even after SettleScene has closed
    // their task.
    m_hasPackages = true;
    const engine::Pending<bool> loading = engine::Scenes::Load(sceneName);
    m_loadSceneOperation = loading;
    co_await loading;
    if (loading.Result() && HasGround())
        m_curRealSceneName = sceneName;
    LogSceneInfo("LoadSceneAsync End");
}

// A scene without any navigation surface passes. One surface without a mesh is enough to send the
// engine back to the empty scene.
bool SceneResManager::HasGround() {
    for (const Ref<engine::NavigationSurface>& ground : engine::Object::FindComponents<engine::NavigationSurface>()) {
        if (ground->mesh)
            continue;
        engine::LogError("nobody could take a step: \"{0}\" has no navigation", ground->GetObject().Name());
        engine::Scenes::Load(engine::Scenes::Empty);
        return false;
    }
    return true;
}

bool SceneResManager::StartNext() {
    // Taken out first, because LoadScene resets m_next while it still reads the name and callback
    // passed by reference.
    const std::optional<Request> next = std::exchange(m_next, std::nullopt);
    if (next)
        LoadScene(next->name, next->callback, next->reload, false);
    return next.has_value();
}

void SceneResManager::Fail(Failure failure) {
    // Nobody wants this one any more when another is to come next.
    RestoreLoading();
    // Must be false before StartNext, or LoadScene would only put the request back into m_next.
    m_isLoadingScene = false;
    if (StartNext())
        return;
    SceneSwitchHooks::Get().ForgetScene();
    Clear(false, true);
    CallLuaMethodManager::LoadSceneFailed(static_cast<int>(failure));
}

engine::Task SceneResManager::SettleScene() {
    // Lifted before HandleLoadRes, whose dynamic nodes may ask for types that the limit holds
    // back.
    LoadingTaskManager::GetInstance().LiftLimit();
    HandleLoadRes();
    // After the quality level has destroyed its roots, so their meshes are not joined with the
    // rest.
    CombineMesh();
    SceneSwitchHooks::Get().ShrinkEntityPools();
    // What stands in the scene keeps its assets.
    ClosePackages();
    const auto sweep = engine::Assets::Sweep();
    co_await sweep;
    m_staDelayTime = Clock::Time();
    // Twice the 0.1 seconds that delayProgress needs to reach 1, so the loading screen has time to
    // show the end.
    co_await engine::Seconds(2 * DelayTime);
}

void SceneResManager::HandleLoadRes() {
    const Ref<engine::Object> root = engine::Object::Find(ResourceConst::SceneInfo_Root);
    m_nodeLevelInfo = root ? root->GetComponent<SceneNodes>() : nullptr;
    m_audioSourceList.clear();
    if (root)
        m_audioSourceList = root->GetComponentsInChildren<engine::AudioSource>(engine::Search::WithInactive);
    OnMusicVolumeChange(SceneSwitchHooks::Get().MusicVolume());
    if (!m_nodeLevelInfo)
        return;
    m_nodeLevelInfo->SetSceneQualityLevel(s_QualityLevel);
    m_nodeLevelInfo->StartDynamicLoadNode();
}

void SceneResManager::CombineMesh() {
    if (!m_nodeLevelInfo)
        return;
    auto renderers = m_nodeLevelInfo->GetObject().GetComponentsInChildren<engine::MeshRenderer>();
    // What stays has one material, a mesh of at most s_CombineVertexCount corners and not the tag
    // for moving objects: at 1024, a mesh of 1024 is joined and one of 1025 is not.
    std::erase_if(renderers, [](const Ref<engine::MeshRenderer>& renderer) {
        return renderer->Materials().size() != 1 || renderer->GetObject().Tag() == s_DynamicTag ||
               !renderer->GetMesh() || renderer->GetMesh()->VertexCount() > s_CombineVertexCount;
    });
    engine::StaticBatch::Combine(renderers, m_nodeLevelInfo->GetTransform());
}

void SceneResManager::OnLoadSceneComplete() {
    LogSceneInfo("ActionDelegate");
    SceneSwitchHooks::Get().ShowScene(true);
    // Both are copied out because the callback may call LoadScene, which replaces them. A return
    // to the login stops this task, and the check below then leaves the new change alone.
    const engine::TaskHandle change = m_change;
    const SceneCallback callback = std::exchange(m_callback, {});
    engine::Guarded(callback.Name(), [&callback] { callback(); });
    // It may have begun another one in the place of this.
    if (!change.IsRunning())
        return;
    // Still true during the callback, so another scene asked for there waits in m_next and starts
    // here, with the loading panel left open.
    m_isLoadingScene = false;
    if (StartNext())
        return;
    if (!SceneSwitchHooks::Get().IsCutscenePlaying())
        LoadingServices::Get().CloseLoadingPanel(true);
    SceneSwitchHooks::Get().AttachCameraEffects();
}

void SceneResManager::DisableObjs(const std::vector<std::string>& names, bool disable) {
    for (const std::string& name : names) {
        const Ref<engine::Transform> child =
            m_nodeLevelInfo ? m_nodeLevelInfo->GetTransform().Find(name) : Ref<engine::Transform>();
        if (child)
            child->GetObject().SetActive(!disable);
    }
}

void SceneResManager::OnMusicVolumeChange(float volume) {
    // The list is gathered before the quality level destroys its roots, so a source may be gone.
    for (const Ref<engine::AudioSource>& source : m_audioSourceList) {
        if (source)
            source->SetVolume(volume);
    }
}

void SceneResManager::SetSceneQuality(EDeviceLevel qualityType) {
    // Destroyed roots do not come back: from Gao to Zhong the high root goes, and a return to Gao
    // shows it again only with the next load.
    if (std::exchange(s_QualityLevel.Get(), qualityType) != qualityType && m_nodeLevelInfo)
        m_nodeLevelInfo->SetSceneQualityLevel(qualityType);
}

float SceneResManager::packageProgress() const {
    if (m_hasPackages)
        return 1;
    if (!m_loadingTask)
        return 0;
    const auto main = m_loadingTask->GetMainResource();
    // Half for the main resource and half for the whole task: 0.8 and 0.4 give 0.6. A missing main
    // resource counts as 0.
    return 0.5f * (main ? main->loadProgress() : 0) + 0.5f * m_loadingTask->progress();
}

float SceneResManager::delayProgress() const {
    return m_staDelayTime ? std::min(static_cast<float>((Clock::Time() - *m_staDelayTime) / DelayTime), 1.0f) : 0;
}

float SceneResManager::cur_progress() {
    const float progress = 0.1f * delayProgress() + 0.2f * ProgressOf(m_loadSceneOperation) + 0.5f * packageProgress() +
                           0.2f * ProgressOf(m_unLoadSceneOperation);
    // All four parts are whole.
    if (progress >= 1)
        return 1;
    // Each call goes half of the way that is left: with a true value of 0.5, readings from 0 give
    // 0.25, then 0.375. The pace thus depends on how often it is read.
    if (progress > m_curShowProgress)
        m_curShowProgress += (progress - m_curShowProgress) / 2;
    return m_curShowProgress;
}

void SceneResManager::LogSceneInfo(std::string_view message) const {
    const std::tm date = Clock::LocalDate();
    engine::LogInfo("{0} {1} -- {2} -- {3:F3} -- {4}", m_curLogicSceneName, message, Clock::Frame(), Clock::Time(),
                    engine::Format("{0}-{1:D2}-{2:D2} {3:D2}:{4:D2}:{5:D2}", date.tm_year + 1900, date.tm_mon + 1,
                                   date.tm_mday, date.tm_hour, date.tm_min, date.tm_sec));
}

}

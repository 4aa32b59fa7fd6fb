/*
 * Passes the core's requests for loading and preloading on to the managers that do the work. Its
 * own part is the start: it reads the manifest, repeats that until it succeeds, and only then
 * calls the delegate it was given.
 */
#include "client/resources/preload/LoadingForCore.h"

#include "client/resources/loading/ResourceManager.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/loading/ResourceProcessor.h"
#include "client/resources/preload/PreloadResManager.h"
#include "engine/files/File.h"
#include "engine/files/Path.h"
#include "engine/frame/Timers.h"

namespace Ombrin {

using Common::ResourceManager;
using Common::Resource::ResourceProcessor;

void LoadingForCore::InitResources(engine::Delegate<void()> ready) {
    // Kept as a member because several readings may pass before it is called.
    m_Ready = std::move(ready);
    ReadManifest();
}

void LoadingForCore::ReadManifest() {
    ResourceProcessor::GetInstance().InitResources(engine::Bind<&LoadingForCore::OnManifestRead>(this));
}

void LoadingForCore::OnManifestRead(bool isFine) {
    // The member is emptied before the call, so the delegate runs once and may itself begin a new
    // InitResources. After a failure it stays where it is for the next reading.
    if (isFine)
        std::exchange(m_Ready, nullptr)();
    else
        AskToReadManifestAgain(engine::Bind<&LoadingForCore::ReadManifest>(this));
}

void LoadingForCore::AskToReadManifestAgain(engine::Delegate<void()> again) {
    constexpr double Pause = 5;
    // A further failure leads back here through OnManifestRead, so the attempts have no limit.
    engine::Timers::After(Pause, engine::Timers::Callback(engine::Bind(this, [again](float) { again(); })));
}

float LoadingForCore::ShaderProgress() {
    return ResourceProcessor::GetInstance().shader_progress();
}

void LoadingForCore::Update() {
    ResourceManager::Update();
}

bool LoadingForCore::IsPackaged(const std::string& streamingFile) {
    // A name for which SafePath yields no path counts as not packaged.
    const std::optional<std::string> path = engine::SafePath(ResourcePath::streamingAssetsPath(), streamingFile);
    return path && engine::FileExists(*path);
}

void LoadingForCore::PreLoadTexture() {
    ResourceManager::PreLoadTexture();
}

void LoadingForCore::PreLoadCreatePlayerRes() {
    PreloadResManager::GetInstance().PreLoadCreatePlayerRes();
}

void LoadingForCore::LoginPreloadRes() {
    PreloadResManager::GetInstance().LoginPreloadRes();
}

void LoadingForCore::EnterGameScenePreloadRes() {
    PreloadResManager::GetInstance().EnterGameScenePreloadRes();
}

void LoadingForCore::ClearPreloads() {
    PreloadResManager::GetInstance().Clear();
}

void LoadingForCore::ClearPreLoadCreateInfo() {
    PreloadResManager::GetInstance().ClearPreLoadCreateInfo();
}

}

/*
 * Hands out shared sound clips and counts their users by name. LoadRes adds a user and answers at
 * once or when the load is done; RemoveAudioResRef takes one away and, at the last, sets a time to
 * expire. The sweep, run from OnUpdate or by ResourceManager, erases expired entries, so each
 * successful or failed LoadRes with a name needs its RemoveAudioResRef.
 */
#include "client/resources/typed/AudioResManager.h"

#include "client/resources/loading/ResourceManager.h"
#include "client/resources/partial/MiniClientManager.h"

namespace Ombrin::Common::Resource {

using engine::Bind;

namespace {

constexpr double IdleTime = 10;

const engine::Ref<engine::AudioClip> NoClip;

bool IsOnDevice(const std::string& key) {
    std::vector<std::string> missing;
    const std::string path = ResourceProcessor::GetInstance().GetResPath(key, EBundleType::EBundle_Audio);
    return MiniClientManager::GetInstance().CheckResExistByPath(path, missing, false);
}

}

void AudioResManager::OnInit() {
    ResourceManager::SetCacheOwner(ECacheOwner::Sounds, Bind(this, [this](bool) { ClearAllUselessRes(); }));
}

void AudioResManager::LoadRes(const std::string& audioName, const AudioComplete& callback) {
    if (audioName.empty()) {
        CallGuarded(callback, audioName, NoClip);
        return;
    }
    AudioResInfo& info = m_audioResInfoTemplates[audioName];
    // Once set, the mark stays with the entry, and the sweep passes it over.
    info.cache = info.cache || m_cacheAudioList.contains(audioName);
    ++info.m_refCount;
    // Saves an entry that was waiting to be freed.
    info.m_expireTime.reset();

    const ResourceLoadedCallback loaded(Bind(this, [this, audioName, callback](AssetResource& resource) {
        OnAudioResComplete(audioName, resource, callback);
    }));
    // A finished task without a clip is a failed load: it is answered with no clip and not started
    // again while the entry lives. A sound that is not on the device gets no task, so the next
    // call checks anew.
    if (info.m_audioClip || (info.m_loadingTask && info.m_loadingTask->isDone()))
        CallGuarded(callback, audioName, info.m_audioClip);
    else if (info.m_loadingTask)
        info.m_loadingTask->AddMainResLoadedCallback(loaded);
    else if (IsOnDevice(audioName))
        info.m_loadingTask = StartLoading(audioName, EBundleType::EBundle_Audio, EAssetType::EAsset_Audio, loaded);
    else
        CallGuarded(callback, audioName, NoClip);
}

void AudioResManager::OnAudioResComplete(const std::string& audioName, AssetResource& resource,
                                         const AudioComplete& callback) {
    const engine::Ref<engine::AudioClip> clip = resource.Instantiate<engine::AudioClip>();
    // Looked up without creating: if the entry has gone meanwhile, the caller still gets the clip
    // but nothing is stored.
    const auto info = m_audioResInfoTemplates.find(audioName);
    if (info != m_audioResInfoTemplates.end())
        info->second.m_audioClip = clip;
    CallGuarded(callback, audioName, clip);
}

void AudioResManager::RemoveAudioResRef(const std::string& audioName) {
    const auto found = m_audioResInfoTemplates.find(audioName);
    if (found == m_audioResInfoTemplates.end())
        return;
    AudioResInfo& info = found->second;
    // Surplus calls stop at 0 instead of cancelling out a later user.
    info.m_refCount = std::max(info.m_refCount - 1, 0);
    // Left at second 100, it can go in the first sweep after second 110.
    if (info.m_refCount == 0)
        info.m_expireTime = engine::Clock::Time() + IdleTime;
}

void AudioResManager::AddCacheAudio(const std::string& audioName) {
    if (!audioName.empty())
        m_cacheAudioList.insert(audioName);
}

void AudioResManager::OnUpdate(float deltaTime) {
    if (s_GCTimeInternal < 1)
        return;
    m_staGCTime += deltaTime;
    if (m_staGCTime < static_cast<float>(s_GCTimeInternal))
        return;
    m_staGCTime = 0;
    ClearAllUselessRes();
}

void AudioResManager::ClearAllUselessRes() {
    std::erase_if(m_audioResInfoTemplates, [now = engine::Clock::Time()](const auto& entry) {
        // No expiry time means that somebody still uses it, so the clip stays.
        const AudioResInfo& info = entry.second;
        return !info.cache && info.m_expireTime && now > *info.m_expireTime;
    });
}

}

#include "client/resources/typed/AudioResManager.h"

#include "client/core/neighbours/ResourceServices.h"
#include "client/resources/loading/ResourceManager.h"

namespace Ombrin::Common::Resource {

using engine::Bind;

namespace {

constexpr double IdleTime = 10;

const engine::Ref<engine::AudioClip> NoClip;

bool IsOnDevice(const std::string& key) {
    std::vector<std::string> missing;
    const std::string path = ResourceProcessor::GetInstance().GetResPath(key, EBundleType::EBundle_Audio);
    return ResourceServices::Get().CheckResExistByPath(path, missing, false);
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
    AudioResInfo& info = m_AudioResInfoTemplates[audioName];
    info.cache = info.cache || mCacheAudioList.contains(audioName);
    ++info.m_RefCount;
    info.m_ExpireTime.reset();

    const ResourceLoadedCallback loaded(Bind(this, [this, audioName, callback](AssetResource& resource) {
        OnAudioResComplete(audioName, resource, callback);
    }));
    if (info.m_AudioClip || (info.m_LoadingTask && info.m_LoadingTask->isDone()))
        CallGuarded(callback, audioName, info.m_AudioClip);
    else if (info.m_LoadingTask)
        info.m_LoadingTask->AddMainResLoadedCallback(loaded);
    else if (IsOnDevice(audioName))
        info.m_LoadingTask = StartLoading(audioName, EBundleType::EBundle_Audio, EAssetType::EAsset_Audio, loaded);
    else
        CallGuarded(callback, audioName, NoClip);
}

void AudioResManager::OnAudioResComplete(const std::string& audioName, AssetResource& resource,
                                         const AudioComplete& callback) {
    const engine::Ref<engine::AudioClip> clip = resource.Instantiate<engine::AudioClip>();
    const auto info = m_AudioResInfoTemplates.find(audioName);
    if (info != m_AudioResInfoTemplates.end())
        info->second.m_AudioClip = clip;
    CallGuarded(callback, audioName, clip);
}

void AudioResManager::RemoveAudioResRef(const std::string& audioName) {
    const auto found = m_AudioResInfoTemplates.find(audioName);
    if (found == m_AudioResInfoTemplates.end())
        return;
    AudioResInfo& info = found->second;
    info.m_RefCount = std::max(info.m_RefCount - 1, 0);
    if (info.m_RefCount == 0)
        info.m_ExpireTime = engine::Clock::Time() + IdleTime;
}

void AudioResManager::AddCacheAudio(const std::string& audioName) {
    if (!audioName.empty())
        mCacheAudioList.insert(audioName);
}

void AudioResManager::OnUpdate(float deltaTime) {
    if (s_GCTimeInternal < 1)
        return;
    m_StaGCTime += deltaTime;
    if (m_StaGCTime < static_cast<float>(s_GCTimeInternal))
        return;
    m_StaGCTime = 0;
    ClearAllUselessRes();
}

void AudioResManager::ClearAllUselessRes() {
    std::erase_if(m_AudioResInfoTemplates, [now = engine::Clock::Time()](const auto& entry) {
        const AudioResInfo& info = entry.second;
        return !info.cache && info.m_ExpireTime && now > *info.m_ExpireTime;
    });
}

}

#pragma once

#include <set>

#include "client/resources/typed/SharedLoad.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Setting.h"

namespace Ombrin::Common::Resource {

// Sounds, each shared by all who play it. What nobody plays stays a while, since it is often wanted again soon.
class AudioResManager : public VessorSingleton<AudioResManager> {
public:
    using AudioComplete =
        engine::Delegate<void(const std::string& audioName, const engine::Ref<engine::AudioClip>& clip)>;

    // Seconds between two sweeps; below 1 there are none.
    static inline engine::Setting<int> s_GCTimeInternal{600};

    // The clip is absent when it can't be had. Each call with a name counts as one user all the same, who leaves with
    // RemoveAudioResRef.
    void LoadRes(const std::string& audioName, const AudioComplete& callback);
    void RemoveAudioResRef(const std::string& audioName);
    // Never freed again, from its next LoadRes on.
    void AddCacheAudio(const std::string& audioName);
    // Frees what has had no user for ten seconds.
    void ClearAllUselessRes();

    void OnUpdate(float deltaTime) override;

protected:
    void OnInit() override;

private:
    struct AudioResInfo {
        engine::Ref<engine::AudioClip> m_audioClip;
        LoadingTaskPtr m_loadingTask;
        int m_refCount = 0;
        // When it may be freed; none while it is in use.
        std::optional<double> m_expireTime;
        bool cache = false;
    };

    void OnAudioResComplete(const std::string& audioName, AssetResource& resource, const AudioComplete& callback);

    std::map<std::string, AudioResInfo> m_audioResInfoTemplates;
    std::set<std::string> m_cacheAudioList;
    float m_staGCTime = 0;
};

}

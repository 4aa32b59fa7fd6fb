#pragma once

#include "client/core/base/BaseManager.h"
#include "client/resources/typed/CutsceneRoot.h"
#include "client/resources/typed/SharedLoad.h"

namespace Ombrin::Common::Resource {

// One inactive object of each cutscene that was asked for, below "Cinema_Root". It stays until it is destroyed or all
// are cleared.
class CinemaResManager : public Singleton<CinemaResManager> {
public:
    // Absent when there is no such cutscene.
    using CinemaResComplete = engine::Delegate<void(const std::string& cutsceneName, const engine::Ref<CutsceneRoot>&)>;

    void LoadCutsceneRes(const std::string& cutsceneName, const CinemaResComplete& callback);
    void DestoryCutscene(const std::string& key);
    // All but those that load or are shown.
    void ClearAllUselessRes();
    void Clear() override;

    engine::Transform& rootTransform();

protected:
    void OnInit() override;

private:
    struct Cutscene : SharedLoad<CinemaResComplete> {
        engine::Ref<CutsceneRoot> info;

        void Destroy();
    };

    void OnCutsceneResLoaded(const std::string& key, AssetResource& resource);
    engine::Ref<CutsceneRoot> Make(const std::string& key, const AssetResource& resource);

    engine::Ref<engine::Transform> m_rootTransform;
    std::map<std::string, Cutscene> m_cutscenes;
};

}

#pragma once

#include "client/core/base/VessorSingleton.h"
#include "client/resources/typed/SpriteAtlas.h"
#include "engine/life/Delegate.h"

namespace Ombrin {

// Loads sprite atlases, each once, and hands them to whoever asks.
class SpriteAtlasManager : public VessorSingleton<SpriteAtlasManager> {
public:
    using SpriteAtlas = Common::Resource::SpriteAtlas;
    // The flag says whether it had to be loaded. The atlas is absent when that failed.
    using Callback = engine::Delegate<void(const engine::Ref<SpriteAtlas>&, bool isNew)>;

    // The atlas is the last part but one of a name like "ui-common-button".
    void LoadSpriteAtlas(const std::string& atlasTexName, const Callback& callback);
    void RemoveSpriteAtlas(const std::string& atlasName);
    const std::map<std::string, engine::Ref<SpriteAtlas>>& GetSpriteAtlasDic() const { return m_spriteAtlasDic; }

    void OnReConnect() override { Clear(); }
    // Who still waits for one gets it.
    void Clear() override;

private:
    void OnLoaded(const std::string& atlasName, const engine::Ref<SpriteAtlas>& atlas);

    std::map<std::string, engine::Ref<SpriteAtlas>> m_spriteAtlasDic;
    std::map<std::string, std::vector<Callback>> m_callBacks;
};

}

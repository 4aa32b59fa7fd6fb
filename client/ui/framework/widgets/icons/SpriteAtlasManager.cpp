/*
 * Derives an atlas name from a texture name, answers at once if that atlas is loaded, and
 * otherwise queues the callback. Only the first in a queue starts a load; OnLoaded then answers
 * the whole queue, also after a failure.
 */
#include "client/ui/framework/widgets/icons/SpriteAtlasManager.h"

#include "client/resources/typed/UIResManager.h"
#include "engine/base/Text.h"

namespace Ombrin {

using Common::Resource::UIResManager;

void SpriteAtlasManager::LoadSpriteAtlas(const std::string& atlasTexName, const Callback& callback) {
    const auto parts = engine::Split(atlasTexName, '-');
    // A name without a dash, or with nothing in the part before the last, ends here and the
    // callback is not called.
    if (parts.size() < 2 || parts[parts.size() - 2].empty())
        return;
    const std::string name(parts[parts.size() - 2]);
    if (const auto loaded = m_spriteAtlasDic.find(name); loaded != m_spriteAtlasDic.end())
        return callback(engine::Ref<SpriteAtlas>(loaded->second), false);
    auto& waiting = m_callBacks[name];
    waiting.push_back(callback);
    if (waiting.size() == 1)
        UIResManager::GetInstance().LoadSpriteAtlas(name, engine::Bind<&SpriteAtlasManager::OnLoaded>(this));
}

void SpriteAtlasManager::OnLoaded(const std::string& atlasName, const engine::Ref<SpriteAtlas>& atlas) {
    if (atlas)
        m_spriteAtlasDic[atlasName] = atlas;
    // Taken out before the calls, so a callback can ask for the same atlas again without changing
    // the list being walked.
    const auto waiting = m_callBacks.extract(atlasName);
    if (waiting.empty())
        return;
    for (const Callback& callback : waiting.mapped())
        callback(atlas, true);
}

void SpriteAtlasManager::RemoveSpriteAtlas(const std::string& atlasName) {
    if (m_spriteAtlasDic.erase(atlasName) > 0)
        UIResManager::GetInstance().DestroyPrefab(atlasName);
}

void SpriteAtlasManager::Clear() {
    // The key is copied because erasing the entry destroys it while DestroyPrefab still needs the
    // name.
    while (!m_spriteAtlasDic.empty())
        RemoveSpriteAtlas(std::string(m_spriteAtlasDic.begin()->first));
}

}

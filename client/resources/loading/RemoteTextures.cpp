/*
 * Loads textures from local files through web calls and keeps them by key. LoadTexture returns a
 * texture that is already there; otherwise it remembers the callback, starts a call if none is
 * running and returns nothing. Loaded later stores the texture and raises the callbacks under that
 * key. GetWWWBytesByUrl does not use this store and returns the body of an answer directly.
 */
#include "client/resources/loading/ResourceManager.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/base/Address.h"
#include "engine/base/Service.h"
#include "engine/files/File.h"
#include "engine/files/Path.h"
#include "engine/web/Web.h"

namespace Ombrin::Common {

namespace {

// Seconds.
constexpr double LongestWait = 10;

// Nothing for a name that could lie elsewhere.
std::string AddressOf(const std::string& key, bool isPackaged) {
    const std::string folder = isPackaged ? ResourcePath::streamingAssetsPath() : ResourcePath::persistentDataPath();
    const std::optional<std::string> path = engine::SafePath(folder, key);
    return path ? "file://" + *path : std::string();
}

}

struct ResourceManager::Textures {
    struct Entry {
        engine::Ref<engine::Texture> texture;
        engine::Event<const engine::Ref<engine::Texture>&> callbacks;
        engine::WebCall loading;
    };
    // Kept for the whole run.
    std::map<std::string, Entry> byKey;

    static void Loaded(const std::string& key, const engine::WebResult& result) {
        // After a failure, here or in decoding, the callbacks stay registered. The next
        // LoadTexture for the key starts a new call, which can still serve them.
        if (!result.IsFine())
            return;
        Entry& entry = engine::Service<Textures>::Get().byKey[key];
        entry.texture = engine::Texture2D::FromFile(result.body, key);
        if (!entry.texture)
            return;
        entry.callbacks.Raise(entry.texture);
        entry.callbacks.Clear();
    }
};

engine::Ref<engine::Texture> ResourceManager::LoadTexture(const std::string& key, bool is_streamingAssets,
                                                          const TextureCallback& call_back) {
    const std::string address = AddressOf(key, is_streamingAssets);
    if (address.empty())
        return {};
    Textures::Entry& entry = engine::Service<Textures>::Get().byKey[key];
    // The callback is not called in this case, so callers must use the returned texture as well.
    if (entry.texture)
        return entry.texture;
    if (call_back && !entry.callbacks.Has(call_back))
        entry.callbacks.Add(call_back);
    // While a call is running, further requests for the key only add their callbacks to it.
    if (!entry.loading || entry.loading.IsDone())
        entry.loading = engine::Web::Start({.address = address},
                                           [key](const engine::WebResult& result) { Textures::Loaded(key, result); });
    return {};
}

void ResourceManager::PreLoadTexture(const std::string& logo) {
    // A missing file is passed over quietly, without a call that would fail.
    if (engine::FileExists(ResourcePath::streamingAssetsPath() + "/" + logo))
        LoadTexture(logo, true);
}

std::optional<std::string> ResourceManager::GetWWWBytesByUrl(const std::string& url) {
    if (url.empty())
        return {};
    // The caller waits here for the answer, with LongestWait as the time limit.
    engine::WebResult result = engine::Web::Fetch({.address = url, .timeout = LongestWait});
    if (!result.IsFine()) {
        engine::LogError("GetWWWBytesByUrl Error : {0}", engine::WithoutSecrets(url));
        return {};
    }
    return std::move(result.body);
}

}

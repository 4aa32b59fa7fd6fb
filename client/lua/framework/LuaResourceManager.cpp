#include "client/lua/framework/LuaResourceManager.h"

#include "client/resources/loading/ResourceConst.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/assets/ObjectTemplate.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/files/Path.h"

namespace Voltis {

using Ombrin::ResourceConst;
using Ombrin::ResourcePath;

void LuaResourceManager::Initialize() {
    m_bundles.clear();
    const std::string path = ResourcePath::persistentBundlePath() + "/StreamingAssets";
    if (const Bundle index = engine::FileExists(path) ? engine::PackageStore::Open(path) : Bundle())
        m_manifest = index->Load<engine::PackageManifest>("manifest");
}

LuaResourceManager::Bundle LuaResourceManager::LoadAssetBundle(std::string name) {
    if (!name.ends_with(ResourceConst::BundleExtensions))
        name += ResourceConst::BundleExtensions;
    if (const Bundle loaded = m_bundles[name])
        return loaded;
    const auto path = engine::SafePath(ResourcePath::persistentBundlePath(), name);
    if (!path)
        return {};
    engine::LogWarning("LoadFile::>> {0}", *path);
    LoadDependencies(name);
    return m_bundles[name] = engine::PackageStore::Open(*path);
}

void LuaResourceManager::LoadDependencies(const std::string& name) {
    if (!m_manifest) {
        engine::LogError("Call LuaResourceManager::Initialize before packages are loaded");
        return;
    }
    for (const std::string& needed : m_manifest->AllNeedsOf(name).value_or(std::vector<std::string>())) {
        const auto path = engine::SafePath(ResourcePath::persistentBundlePath(), needed);
        if (path && !m_bundles[needed])
            m_bundles[needed] = engine::PackageStore::Open(*path);
    }
}

void LuaResourceManager::LoadPrefab(const std::string& bundle, const std::vector<std::string>& assets,
                                    const Ombrin::LuaFunction& loaded) {
    engine::ValueList found;
    for (const std::string& name : assets) {
        if (const auto sample = LoadAsset<engine::ObjectTemplate>(bundle, name))
            found.emplace_back(sample);
    }
    if (loaded)
        loaded.Call(found);
}

void LuaResourceManager::Destroyed() {
    for (const auto& [name, bundle] : m_bundles) {
        if (bundle)
            bundle->Close(engine::LoadedAssets::Keep);
    }
    engine::Assets::Sweep();
    engine::LogInfo("~ResourceManager was destroy!");
}

}

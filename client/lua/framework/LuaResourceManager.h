#pragma once

#include "client/core/framework/Facade.h"
#include "client/lua/binding/LuaFunction.h"
#include "engine/assets/PackageManifest.h"
#include "engine/assets/PackageStore.h"
#include "engine/base/Text.h"

namespace Voltis {

// Loads packages of the downloaded folder for the scripts, each after those that it needs, and keeps them open.
class LuaResourceManager : public Core::Manager {
public:
    using Bundle = engine::Ref<engine::Package>;

    // Finds out which packages need which.
    void Initialize();
    // With or without ".bundle". Absent when there is no such package.
    Bundle LoadAssetBundle(std::string name);
    template <class T = engine::Asset>
    engine::Ref<T> LoadAsset(const std::string& bundle, const std::string& asset) {
        const Bundle package = LoadAssetBundle(engine::ToLower(bundle));
        return package ? package->Load<T>(asset) : engine::Ref<T>();
    }
    // Gives the function an array of those that are there.
    void LoadPrefab(const std::string& bundle, const std::vector<std::string>& assets,
                    const Ombrin::LuaFunction& loaded);

    void Destroyed() override;

private:
    void LoadDependencies(const std::string& name);

    engine::Ref<engine::PackageManifest> m_manifest;
    std::map<std::string, Bundle> m_bundles;
};

}

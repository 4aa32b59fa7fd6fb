#pragma once

#include "engine/base/Setting.h"
#include "engine/graphics/Texture.h"
#include "engine/life/Event.h"

namespace Ombrin::Common {

// Why something is unloaded.
enum class EUnloadResType {
    EUnloadRes_None,
    // It is time.
    EUnloadRes_Auto,
    // A panel closed.
    EUnloadRes_UI,
    EUnloadRes_Scene,
};

// Who keeps loaded things, in the order in which they are asked to let go of what nobody uses.
enum class ECacheOwner {
    Actors,
    Effects,
    Panels,
    InterfaceResources,
    Sounds,
    Cutscenes,
    Camera,
    InterfaceScenes,
    Count
};

using TextureCallback = engine::Delegate<void(const engine::Ref<engine::Texture>&)>;

// Decides when loaded resources are given back, and keeps textures that are loaded from plain files.
class ResourceManager {
public:
    // From the device's settings. Without the first a change of scene unloads nothing; with the last an automatic
    // unload also looks for assets that nobody refers to.
    static inline engine::Setting<bool> s_EnableSameSceneUnLoad{false};
    static inline engine::Setting<bool> s_EnableUnload{true};
    static inline engine::Setting<bool> s_DeepUnLoad{false};
    // Minutes between automatic unloads, in the main city and elsewhere.
    static inline engine::Setting<float> s_CityFixedUnloadTime{1};
    static inline engine::Setting<float> s_FixedUnloadTime{1};
    // Above 0 on devices that empty everything when memory runs low.
    static inline engine::Setting<int> s_LowMemInterval{0};

    // Replaces the one before; ends with its target.
    static void SetCacheOwner(ECacheOwner owner, engine::Delegate<void(bool returnLogin)> clearUseless);

    // Once a frame.
    static void Update();
    static void UnloadRes(EUnloadResType unloadResType);
    // All that nobody uses, whoever keeps it.
    static void UnLoadAllRes(bool returnLogin);
    static void ResetNextUnloadResTime();
    // From now on low memory empties everything.
    static void RegisterLowDel();
    // Does nothing within 30 seconds of the last time.
    static void OnLowMemory();

    // RemoteTextures.cpp: the texture when it is there already. Otherwise none, and the callback receives it once it
    // is; after a failure the callback waits for the next call that succeeds.
    static engine::Ref<engine::Texture> LoadTexture(const std::string& key, bool is_streamingAssets,
                                                    const TextureCallback& call_back = {});
    // The logo of the login screen.
    static void PreLoadTexture(const std::string& logo);
    // Holds up the frame, but not for long.
    static std::optional<std::string> GetWWWBytesByUrl(const std::string& url);

private:
    struct Unloading;
    struct Textures;
};

}

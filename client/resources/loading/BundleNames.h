#pragma once

namespace Ombrin {

// What a package holds.
enum class EBundleType {
    EBundle_Invalid = -1,
    EBundle_UIPrefab,
    EBundle_UIIcon,
    EBundle_UIAtlas,
    EBundle_UIScenePanel,
    EBundle_Fx,
    EBundle_Audio,
    EBundle_CharacterBone,
    EBundle_CharacterMesh,
    EBundle_CharacterAnim,
    EBundle_CharacterPrefab,
    EBundle_ItemPrefab,
    EBundle_Scene,
    EBundle_PostProcess,
    EBundle_AllShader,
    EBundle_Cinema,
    EBundle_Video,
    EBundle_Mat,
    EBundle_Font,
    EBundle_CamerState,
    EBundle_Caustics,
    EBundle_MiniGame,
    EBundle_Count,
};

// Turns the name of a thing into the path of its package, which is the package's identity everywhere: in the manifest,
// in the file lists and below the package folders. An empty key, and a kind that is none, give the key as it is.
class BundleNames {
public:
    // "Bag" of EBundle_UIPrefab gives "prefab/ui/panel/bag.bundle".
    static std::string GetBundleResPath(std::string_view key, EBundleType bundletype);
    // Among the built-in resources.
    static std::string GetResourcePath(std::string_view key, EBundleType bundletype);
    // Whichever the client loads from.
    static std::string GetResPath(std::string_view key, EBundleType bundletype);
    // Scripts lie elsewhere: "a/B/c.lua" in "a_b", and "Main.lua" in "root".
    static std::string GetScriptPackage(std::string_view script);
};

}

#pragma once

#include "engine/base/Setting.h"

namespace Ombrin {

enum class ELoadType {
    // From the built-in resources, by plain path.
    ELoad_Resources,
    ELoad_AssetBundle,
};

// The names of folders, packages and lists.
class ResourceConst {
public:
    static inline engine::Setting<ELoadType> s_LoadType{ELoadType::ELoad_AssetBundle};

    // The folder of the packages, packaged and downloaded, and the name of the manifest's package.
    static constexpr std::string_view PkgBundleFolder = "DataAndroid";
    static constexpr std::string_view BundleExtensions = ".bundle";
    // The update's list of local packages, and the one of a client that is still incomplete.
    static constexpr std::string_view NewFileListName = "newfilelist";
    static constexpr std::string_view NewMiniFileListName = "newfilelist1";
    static constexpr std::string_view ConfigFolder = "config_dat";

    static constexpr std::string_view AllShaderName = "allshader";
    static constexpr std::string_view AllSceneConfName = "allsceneconf";
    static constexpr std::string_view AllCameraPostName = "allpostprocessing";
    static constexpr std::string_view CausticsFolder = "Assets/Resources/Common/";
    static constexpr std::string_view CausticsFile = "caustics";
    static constexpr std::string_view CameraStateFolder = "Assets/Resources/Camera/";
    static constexpr std::string_view CameraStateFile = "CameraStateInfoList";

    static constexpr std::string_view ResourceSceneConfPath = "sceneconf/";
    static constexpr std::string_view ResourceAnimation = "Anim/";
    static constexpr std::string_view ResourcePanel = "prefab/ui/panel/";
    static constexpr std::string_view ResourceLuaBundleFiles = "ab_files.txt";
    static constexpr std::string_view ResourceNewLuaPath = "jit_new";
    static constexpr std::string_view ResourceNewLua64Path = "jit_64_new";
    static constexpr std::string_view ResUIIconTex = "icon";
    static constexpr std::string_view ResourceChatFolder = "chatlog";

    // The root object of a scene's levels of detail.
    static constexpr std::string_view SceneInfo_Root = "NodeLevelInfo";
    // Where templates lay while the game was made.
    static constexpr std::string_view AssetResourceName = "Assets/Game_Prefab/";
    static constexpr std::string_view ExtendResourceName = "Assets/Resource/_Game_Prefab/";

    static std::string_view bundleFolder() { return PkgBundleFolder; }
    // The scripts' byte code for this kind of process.
    static std::string_view resourceLuaPath();
    static std::string bundleShader() { return "shader/allshader.bundle"; }
    static std::string bundlePostProcessing() { return "prefab/post/allpostprocessing.bundle"; }
    static std::string bundleSceneConf() { return "sceneconf/allsceneconf.bundle"; }

    // The panels of the current language.
    static const std::string& langResourcePanel();

    static std::string GetResourcePath(std::string_view resourceGroups, bool extend);
    // A downloaded motion-capture animation.
    static std::string GetDongbuAnimPath(std::string_view animName);
};

}

/*
 * Builds paths from a key and a kind by means of a table with one row for each kind. GetResPath
 * chooses between the package path, with the key in lower case and an extension, and the built-in
 * path, which keeps the key as written. Both take the folder from FolderOf, where it may depend on
 * the language or on how the key begins. GetScriptPackage does not use the table and works from
 * the script's directory alone.
 */
#include "client/resources/loading/BundleNames.h"

#include "client/resources/loading/ResourceConst.h"
#include "engine/base/Text.h"

namespace Ombrin {

namespace {

enum class Case { KeyOnly, All };

struct Row {
    std::string_view folder;
    // What is put into lower case for a package.
    Case lower = Case::KeyOnly;
    // When false, GetResourcePath gives the bare key without a folder.
    bool isBuiltIn = true;
};

// The rows must stand in the order of EBundleType, because Find uses its value as the index. The
// assertion below checks only their number, so two swapped rows would go unnoticed.
constexpr Row Rows[] = {
    {""}, // The panels' folder depends on the language.
    {"prefab/ui/texture/"},
    {"prefab/ui/atlas/"},
    {"prefab/ui/scenepanel/"},
    {"prefab/fx/"},
    {"prefab/audio/"},
    {"prefab/character/bone/"},
    {"prefab/character/mesh/"},
    {"prefab/character/animation/"},
    {"prefab/character/prefab/"},
    {"prefab/item/mesh/"},
    {"scenes/", Case::KeyOnly, false},
    {"prefab/post/", Case::KeyOnly, false},
    {"shader/", Case::KeyOnly, false},
    {"prefab/cinema/"},
    {"video"}, // Without a separator: "videointro.bundle".
    {"prefab/mat/"},
    {"assets/arts/font/"},
    {ResourceConst::CameraStateFolder, Case::All},
    {ResourceConst::CausticsFolder, Case::All},
    {"prefab/zarn/", Case::All},
};
static_assert(std::size(Rows) == static_cast<std::size_t>(EBundleType::EBundle_Count));

const Row* Find(EBundleType type) {
    // EBundle_Invalid is -1 and turns into the largest size_t, so the one range check rejects it
    // as well as EBundle_Count.
    const auto index = static_cast<std::size_t>(type);
    return index < std::size(Rows) ? &Rows[index] : nullptr;
}

std::string FolderOf(const Row& row, EBundleType type, std::string_view key) {
    if (type == EBundleType::EBundle_UIPrefab)
        return ResourceConst::langResourcePanel();
    std::string folder(row.folder);
    // "floor_3" lies in "prefab/zarn/floor/" and "zarn_3" in "prefab/zarn/scene/"; other keys lie
    // directly in "prefab/zarn/".
    if (type == EBundleType::EBundle_MiniGame)
        folder += key.starts_with("floor_") ? "floor/" : key.starts_with("zarn_") ? "scene/" : "";
    return folder;
}

}

std::string BundleNames::GetBundleResPath(std::string_view key, EBundleType bundletype) {
    const Row* const row = Find(bundletype);
    if (!row || key.empty())
        return std::string(key);
    const std::string lowerKey = engine::ToLower(std::string(key));
    const std::string folder = FolderOf(*row, bundletype, lowerKey);
    std::string path = row->lower == Case::All ? engine::ToLower(folder) : folder;
    return path.append(lowerKey).append(ResourceConst::BundleExtensions);
}

std::string BundleNames::GetResourcePath(std::string_view key, EBundleType bundletype) {
    const Row* const row = Find(bundletype);
    return row && row->isBuiltIn && !key.empty() ? FolderOf(*row, bundletype, key).append(key) : std::string(key);
}

std::string BundleNames::GetResPath(std::string_view key, EBundleType bundletype) {
    const bool isPackage = ResourceConst::s_LoadType == ELoadType::ELoad_AssetBundle ||
                           bundletype == EBundleType::EBundle_AllShader || bundletype == EBundleType::EBundle_Scene;
    return isPackage ? GetBundleResPath(key, bundletype) : GetResourcePath(key, bundletype);
}

std::string BundleNames::GetScriptPackage(std::string_view script) {
    // Cuts at the last slash, so scripts of one directory share a package and a deeper directory
    // has its own: "ui/bag/Item.lua" gives "ui_bag".
    const std::size_t slash = script.rfind('/');
    return slash == std::string_view::npos
               ? "root"
               : engine::ReplaceAll(engine::ToLower(std::string(script.substr(0, slash))), "/", "_");
}

}

/*
 * Moves file lists between memory and their two stored forms. SaveFileList and LoadLocalFileList
 * write and read the same JSON text at LocalFileListPath. MakeFileListPackage wraps that JSON as
 * an asset in a package, and TakeFileList gets the list back out of one.
 */
#include "client/resources/filelist/FileListFiles.h"

#include "client/resources/loading/ResourceConst.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/assets/PackageFile.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/object/TypeInfo.h"

namespace Ombrin {

using engine::Json;

void FileListScriptableObject::Fields(engine::FieldList& fields) {
    fields.Add("m_FileList", &FileListScriptableObject::m_FileList);
}

void AddFileListTypes() {
    engine::Types::Add<FileListScriptableObject>();
}

std::string LocalFileListPath() {
    return engine::Format("{0}/{1}.txt", ResourcePath::persistentBundlePath(), ResourceConst::NewFileListName);
}

std::optional<FileList> LoadLocalFileList() {
    const std::string path = LocalFileListPath();
    engine::LogInfo("LoadLocalFileList path : {0}", path);
    if (!engine::FileExists(path)) {
        engine::LogInfo("Load local filelist.txt is null!");
        return {};
    }
    // Reading and parsing share this text, so the log names whichever of them failed.
    std::string error;
    const auto text = engine::ReadFile(path, &error);
    auto list = text ? FileList::FromJson(*text, &error) : std::nullopt;
    if (!list)
        engine::LogError("{0}: {1}", path, error);
    return list;
}

bool SaveFileList(const FileList& list) {
    engine::LogInfo("SaveFileList!");
    const std::string folder = ResourcePath::persistentBundlePath();
    // The order matters: the folder is synced before the list is replaced, and a failure in either
    // earlier step leaves the old list untouched.
    return engine::MakeFolder(folder) && engine::SyncFolder(folder) &&
           engine::ReplaceFile(LocalFileListPath(), list.ToJson());
}

std::optional<FileList> TakeFileList(const engine::Ref<engine::Package>& package, std::string_view name) {
    if (!package)
        return {};
    // The entries are copied out before the package is closed, because closing it destroys the
    // loaded asset.
    std::optional<FileList> list;
    if (const auto asset = package->Load<FileListScriptableObject>(name))
        list.emplace(asset->m_FileList);
    else
        engine::LogError("WWW loadAsset fileList is null!");
    package->Close(engine::LoadedAssets::Destroy);
    return list;
}

std::string MakeFileListPackage(std::string_view name, const FileList& list) {
    Json asset = *Json::Parse(list.ToJson());
    // The list's JSON becomes the fields of the asset as it is, so its key m_FileList has to match
    // the name given in FileListScriptableObject::Fields.
    asset = Json::Members{{"type", "Ombrin.FileListScriptableObject"}, {"fields", std::move(asset)}};
    return engine::MakePackage(name, {{std::string(name) + ".data", asset.Dump()}});
}

}

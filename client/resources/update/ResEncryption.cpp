/*
 * Reads the list of packaged files that must be copied out, and puts them one by one into the
 * player's package folder. LoadList gives the entries, Install copies one of them and has
 * DecryptBytes restore it where its entry says so. The caller runs Install for each entry.
 */
#include "client/resources/update/ResEncryption.h"

#include "client/core/utilities/CommonUtilities.h"
#include "client/platform/android/PluginTool.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/assets/PackageStore.h"
#include "engine/assets/TextAsset.h"
#include "engine/base/Json.h"
#include "engine/files/File.h"
#include "engine/files/Path.h"

namespace Ombrin {

std::vector<ResEncryptionInfo> ResEncryption::LoadList() {
    // The package is named like its folder, so the path ends in "res/res".
    const std::string path = engine::Format("{0}{1}/{1}", ResourcePath::wwwStreamingAssetsPath(), ResEncryptionFolder);
    const auto package = engine::PackageStore::Open(path);
    const auto asset = package ? package->Load<engine::TextAsset>(ResEncryptionFolder) : nullptr;
    std::vector<ResEncryptionInfo> files;
    if (const auto json = asset ? engine::Json::Parse(asset->Text()) : std::nullopt) {
        for (const engine::Json& entry : (*json)["mList"].Items())
            files.push_back({entry["file"].Text(), entry["src_file"].Text(), entry["encryption"].Bool()});
    }
    if (package)
        package->Close(engine::LoadedAssets::Destroy);
    if (files.empty())
        CommonUtilities::LogDetailInfo(path + "  ResEncryptionList is null !!!");
    return files;
}

void ResEncryption::Install(const ResEncryptionInfo& info) {
    const auto target = engine::SafePath(ResourcePath::persistentBundlePath(), info.src_file);
    if (!target)
        throw std::runtime_error("\"" + info.src_file + "\" leads out of the package folder");
    // Beside it first: half a file, or a scrambled one, is never taken for the package.
    const std::string beside = *target + ".res";
    PluginTool::instance().CopyAFile(engine::Format("{0}/{1}", ResEncryptionFolder, info.file), beside);
    std::string error;
    if (info.encryption) {
        // A failed read leaves an empty string and sets the error, which then keeps the empty
        // content from being written back.
        std::string content = engine::ReadFile(beside, &error).value_or("");
        DecryptBytes(content);
        if (error.empty())
            engine::ReplaceFile(beside, content, &error);
    }
    if (!error.empty() || !engine::MoveFile(beside, *target, &error))
        throw std::runtime_error(error);
}

void ResEncryption::DecryptBytes(std::string& content) {
    // Byte i is XORed with key byte i modulo the key's length: with 4 key bytes, byte 5 takes key
    // byte 1. The test for an empty key also prevents a modulo by zero.
    for (std::size_t i = 0; i < content.size() && !ResEncryptionKey.empty(); ++i)
        content[i] = static_cast<char>(content[i] ^ ResEncryptionKey[i % ResEncryptionKey.size()]);
}

}

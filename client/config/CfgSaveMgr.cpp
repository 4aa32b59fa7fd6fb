/*
 * Brings packs from the packaged folder to the local one and from archive to plain file. A failed
 * file doesn't stop the others: each step goes on and only the joint result turns false. Opening a
 * pack goes through the same unpacking, first when the file is missing and once more when it can't
 * be opened.
 */
#include "client/config/CfgSaveMgr.h"

#include <filesystem>

#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/files/Zip.h"

namespace Ombrin::Common {

namespace {

bool Unpack(const std::string& archive, const std::string& target) {
    const bool isUnpacked = engine::UnzipFirst(archive, target);
    if (!isUnpacked)
        engine::LogInfo("DecompressFile fail:{0}", target);
    return isUnpacked;
}

}

bool CfgSaveMgr::CfgC2Local(const std::string& confFolder, bool isEnciphered) {
    // Unpacking stands before the && so that it runs even after a failed copy; what did arrive is
    // still made usable.
    const bool isCopied = isEnciphered || CopyFile("config_dat", confFolder);
    return DecompressFiles(confFolder) && isCopied;
}

bool CfgSaveMgr::LuaC2Local(const std::string& bundleFolder, bool isEnciphered) {
    // The pointer size tells a 64-bit build. Its copy is tried even if the first one failed, since
    // isCopied is asked last.
    const bool isCopied = isEnciphered || CopyFile("jit_new", bundleFolder + "/jit_new");
    return (sizeof(void*) != 8 || CopyFile("jit_64_new", bundleFolder + "/jit_64_new")) && isCopied;
}

bool CfgSaveMgr::CopyFile(std::string_view packagedFolder, const std::string& target) {
    bool isCopied = true;
    if (packagedFolder.empty() || target.empty())
        return isCopied;
    // The part from the last slash on is appended to the target, so the file keeps its name and
    // the target needs no slash at its end.
    for (const std::string& file :
         engine::ListFiles(engine::Folders::Packaged() + "/DataAndroid/" + std::string(packagedFolder)))
        isCopied &= engine::CopyFile(file, target + file.substr(file.rfind('/')));
    return isCopied;
}

bool CfgSaveMgr::DecompressFiles(const std::string& folder) {
    bool isUnpacked = true;
    engine::LogInfo("DecompressFiles  {0}", folder);
    for (const std::string& archive : engine::ListFiles(folder)) {
        const std::filesystem::path path(archive);
        const std::string name = path.stem();
        // The last underscore stands for the dot: "sheet_config_dat" is cut into "sheet_config"
        // and "dat". Archives without an underscore are passed over and don't count as failures.
        const std::size_t dot = name.rfind('_');
        if (path.extension() == ".zip" && dot != std::string::npos)
            isUnpacked &= Unpack(archive, folder + "/" + name.substr(0, dot) + "." + name.substr(dot + 1));
    }
    return isUnpacked;
}

void CfgSaveMgr::DecompressConf(const std::string& filePath) {
    if (filePath.empty())
        return;
    const std::filesystem::path path(filePath);
    const std::string extension = path.extension().string();
    // The reverse of the naming in DecompressFiles: "sheet_config.dat" gives "sheet_config_dat".
    // The min keeps substr within range when there is no extension.
    const std::string archive =
        path.stem().string() + "_" + extension.substr(std::min<std::size_t>(1, extension.size()));
    Unpack((path.parent_path() / (archive + ".zip")).string(), filePath);
}

std::string CfgSaveMgr::GetCfgPath(const std::string& confFolder, std::string_view fileName) {
    std::string path = confFolder + "/" + std::string(fileName);
    if (!engine::FileExists(path))
        DecompressConf(path);
    return path;
}

bool CfgSaveMgr::OpenPack(const std::string& confFolder, std::string_view fileName,
                          const std::function<void(const std::string& path)>& open) {
    // `open` may be called twice, so it must cope with what its first, broken-off attempt left
    // behind.
    const std::string path = GetCfgPath(confFolder, fileName);
    try {
        open(path);
        return true;
    } catch (const std::exception& error) {
        engine::LogWarning("{0}: {1}; unpacking it again", path, error.what());
    }
    DecompressConf(path);
    return engine::Guarded("Configuration pack " + path, [&] { open(path); });
}

}

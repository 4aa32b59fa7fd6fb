#include "client/config/CfgSaveMgr.h"

#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/files/Zip.h"

#include <filesystem>

namespace Ombrin::Common {

namespace {

void Unpack(const std::string& archive, const std::string& target) {
    if (!engine::UnzipFirst(archive, target))
        engine::LogInfo("DecompressFile fail:{0}", target);
}

}

void CfgSaveMgr::CfgC2Local(const std::string& confFolder, bool isEnciphered) {
    if (!isEnciphered)
        CopyFile("config_dat", confFolder);
    DecompressFiles(confFolder);
}

void CfgSaveMgr::LuaC2Local(const std::string& bundleFolder, bool isEnciphered) {
    if (!isEnciphered)
        CopyFile("jit_new", bundleFolder + "/jit_new");
    if (sizeof(void*) == 8)
        CopyFile("jit_64_new", bundleFolder + "/jit_64_new");
}

void CfgSaveMgr::CopyFile(std::string_view packagedFolder, const std::string& target) {
    if (packagedFolder.empty() || target.empty())
        return;
    for (const std::string& file :
         engine::ListFiles(engine::Folders::Packaged() + "/DataAndroid/" + std::string(packagedFolder)))
        engine::CopyFile(file, target + file.substr(file.rfind('/')));
}

void CfgSaveMgr::DecompressFiles(const std::string& folder) {
    engine::LogInfo("DecompressFiles  {0}", folder);
    for (const std::string& archive : engine::ListFiles(folder)) {
        const std::filesystem::path path(archive);
        const std::string name = path.stem();
        const std::size_t dot = name.rfind('_');
        if (path.extension() == ".zip" && dot != std::string::npos)
            Unpack(archive, folder + "/" + name.substr(0, dot) + "." + name.substr(dot + 1));
    }
}

void CfgSaveMgr::DecompressConf(const std::string& filePath) {
    if (filePath.empty())
        return;
    const std::filesystem::path path(filePath);
    const std::string extension = path.extension().string();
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

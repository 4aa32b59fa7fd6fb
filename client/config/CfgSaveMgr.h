#pragma once

namespace Ombrin::Common {

// Puts the pack files in place: copies out what came with the application and unpacks the archives in which packs
// arrive, "sheet_config_dat.zip" to "sheet_config.dat". A pack that is open keeps the file that it opened. What does
// not go right on the disk, for want of space for example, gives false.
class CfgSaveMgr {
public:
    // The packs, unpacked, and the byte code of the scripts. What was packaged enciphered the installer has brought
    // already; only the code for 64 bits is always copied.
    static bool CfgC2Local(const std::string& confFolder, bool isEnciphered);
    static bool LuaC2Local(const std::string& bundleFolder, bool isEnciphered);
    // Every file of a folder of the packaged resources.
    static bool CopyFile(std::string_view packagedFolder, const std::string& target);

    // Unpacks every archive of the folder beside it.
    static bool DecompressFiles(const std::string& folder);
    // Unpacks one file from the archive beside it.
    static void DecompressConf(const std::string& filePath);

    // The path of a file in the folder, unpacked when there is none yet.
    static std::string GetCfgPath(const std::string& confFolder, std::string_view fileName);
    // Opens a pack of the folder with `open`, which throws when it can't. Then the pack is unpacked again and gets a
    // second chance.
    static bool OpenPack(const std::string& confFolder, std::string_view fileName,
                         const std::function<void(const std::string& path)>& open);
};

}

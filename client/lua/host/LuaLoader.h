#pragma once

#include "client/lua/binding/LuaState.h"
#include "engine/assets/PackageFile.h"

namespace Voltis {

// Finds the scripts' files: in packages, or in folders while they are being written.
//
//     Logic/Game      Game.lua.bytes of the package "logic"
//     a/B/c           c.lua.bytes of the package "a_b"
//     Main.lua        Main.lua.bytes of the package "root"
//
// The files of a package are scrambled.
class LuaLoader {
public:
    LuaLoader();

    void SetSearchFolders(std::vector<std::string> folders) { m_folders = std::move(folders); }
    // Opens the packages of the built-in list, else those of the list in the scripts' folder. What is missing is
    // skipped.
    void LoadPackages();
    // A built-in package, else one of the scripts' folder.
    void AddBundle(const std::string& package);
    std::optional<Ombrin::LuaChunk> ReadFile(std::string_view fileName) const;
    // Scripts come in packages, and there is none.
    bool IsEmpty() const { return m_beZip && m_packages.empty(); }

private:
    using Package = std::shared_ptr<const engine::PackageFile>;

    void AddBundleDefault(const std::string& package);
    void Register(std::string package, const std::string& origin, const std::function<Package()>& open);
    std::optional<Ombrin::LuaChunk> ReadFromPackage(std::string_view fileName) const;
    std::optional<Ombrin::LuaChunk> ReadFromFolder(const std::string& fileName) const;

    const bool m_beZip;
    std::vector<std::string> m_folders;
    std::map<std::string, Package, std::less<>> m_packages;
};

}

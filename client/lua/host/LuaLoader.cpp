/*
 * Turns the name of a script into its contents. LoadPackages reads a list of package names and
 * hands each to AddBundle, which tries the built-in package and then the one on disk; both ways
 * end in Register, which fills the map that ReadFile searches. Without packages ReadFile goes
 * through the search folders instead, so those have to be set before the first script is asked
 * for.
 */
#include "client/lua/host/LuaLoader.h"

#include "client/core/framework/Facade.h"
#include "client/core/storage/DES.h"
#include "client/lua/host/AppConst.h"
#include "client/resources/loading/BundleNames.h"
#include "client/resources/loading/ResourceConst.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/assets/Resources.h"
#include "engine/assets/TextAsset.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"
#include "engine/files/Path.h"

namespace Voltis {

using engine::TextAsset;
using Ombrin::LuaChunk;
using Ombrin::NotiConst;
using Ombrin::ResourceConst;
using Ombrin::ResourcePath;

namespace {

const std::string BuiltInFolder = std::string(ResourceConst::PkgBundleFolder) + "/lua/";

void Note(const char* message, const std::string& text) {
    engine::Service<Core::Facade>::Get().SendMessageCommand(message, text);
}

// Both "Game" and "Game.lua" become "Game.lua".
std::string WithEnding(std::string_view name, std::string_view ending) {
    return std::string(name).append(name.ends_with(ending) ? "" : ending);
}

}

LuaLoader::LuaLoader() : m_beZip(AppConst::LuaBundleMode) {}

void LuaLoader::LoadPackages() {
    if (!m_beZip)
        return;
    Note(NotiConst::UPDATE_DOWNLOAD, "InitLuaBundle:  ");
    if (const auto list = engine::Resources::Load<TextAsset>(BuiltInFolder + "ab_files")) {
        for (std::string_view line : engine::Split(list->Text(), '\n')) {
            // A list with Windows line ends would otherwise leave "\r" in the package's name and
            // path.
            while (line.ends_with('\r'))
                line.remove_suffix(1);
            AddBundle(std::string(line));
        }
        engine::Assets::Destroy(list);
        return;
    }
    const std::string path =
        ResourcePath::persistentLuaPath().append("/").append(ResourceConst::ResourceLuaBundleFiles);
    if (!engine::FileExists(path))
        return;
    const std::string list = engine::ReadFile(path).value_or("");
    for (const std::string_view line : engine::Split(list, '\n'))
        AddBundle(std::string(line));
}

// An empty line of a list ends up here too. It skips the built-in lookup and is then ignored by
// AddBundleDefault.
void LuaLoader::AddBundle(const std::string& package) {
    const std::string path = BuiltInFolder + engine::ToLower(package);
    const auto builtIn = package.empty() ? nullptr : engine::Resources::Load<engine::BytesAsset>(path);
    if (!builtIn)
        return AddBundleDefault(package);
    // Register calls the function before it returns, so capturing by reference is enough, and the
    // asset may be destroyed only after that.
    Register(package, path, [&] { return engine::PackageFile::FromBytes(builtIn->Bytes()); });
    engine::Assets::Destroy(builtIn);
}

void LuaLoader::AddBundleDefault(const std::string& package) {
    const auto path = engine::SafePath(ResourcePath::persistentLuaPath(),
                                       engine::ToLower(package).append(ResourceConst::BundleExtensions));
    if (!package.empty() && path && engine::FileExists(*path))
        Register(package, *path, [&] { return engine::PackageFile::Open(*path); });
}

void LuaLoader::Register(std::string package, const std::string& origin, const std::function<Package()>& open) {
    Note(NotiConst::UPDATE_PROGRESS, "url:  " + origin);
    const Package file = open();
    Note(NotiConst::UPDATE_DOWNLOAD, "url: null ");
    if (!file)
        return;
    package = engine::ReplaceAll(std::move(package), ResourceConst::BundleExtensions, "");
    Note(NotiConst::UPDATE_DOWNLOAD, "bundleName:" + package);
    // The key is in lower case and without the ending. A package registered again under the same
    // name replaces the earlier one.
    m_packages[engine::ToLower(package)] = file;
}

std::optional<LuaChunk> LuaLoader::ReadFile(std::string_view fileName) const {
    return m_beZip ? ReadFromPackage(fileName) : ReadFromFolder(WithEnding(fileName, ".lua"));
}

std::optional<LuaChunk> LuaLoader::ReadFromPackage(std::string_view fileName) const {
    const auto found = m_packages.find(Ombrin::BundleNames::GetScriptPackage(fileName));
    if (found == m_packages.end())
        return {};
    // For "Logic/Game" this is "Game.lua.bytes". Without a slash rfind gives npos, and npos + 1 is
    // 0, so the whole name is kept.
    const std::string asset = WithEnding(fileName.substr(fileName.rfind('/') + 1), ".lua") + ".bytes";
    const auto index = found->second->Find(asset);
    std::optional<std::string> bytes = index ? found->second->Read(*index) : std::nullopt;
    if (!bytes)
        return {};
    Ombrin::DES::DecryptBytes(*bytes);
    return LuaChunk{std::move(*bytes), true};
}

// An absolute path is read as it stands. Other names are tried in each folder in turn, and the
// first folder that has the file wins.
std::optional<LuaChunk> LuaLoader::ReadFromFolder(const std::string& fileName) const {
    if (fileName.starts_with('/'))
        return engine::FileExists(fileName) ? std::optional(LuaChunk{engine::ReadFile(fileName).value_or("")})
                                            : std::nullopt;
    for (const std::string& folder : m_folders) {
        const auto path = engine::SafePath(folder, fileName);
        if (path && engine::FileExists(*path))
            return LuaChunk{engine::ReadFile(*path).value_or("")};
    }
    return {};
}

}

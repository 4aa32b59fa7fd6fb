#include "tools/release/Scripts.h"

#include <lua.hpp>

#include "client/core/storage/DES.h"
#include "client/resources/loading/BundleNames.h"
#include "client/resources/loading/ResourceConst.h"
#include "engine/assets/PackageFile.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"

using Ombrin::ResourceConst;

namespace {

constexpr std::string_view ScriptEnding = ".lua";

// ":line: reason"; empty when it is one.
std::string FaultOf(const std::string& script) {
    const std::unique_ptr<lua_State, decltype(&lua_close)> lua(luaL_newstate(), &lua_close);
    const bool isFine = luaL_loadbufferx(lua.get(), script.data(), script.size(), "=", "t") == 0;
    return isFine ? std::string() : lua_tostring(lua.get(), -1);
}

}

bool AddScripts(Release& release, const std::string& folder) {
    std::map<std::string, std::vector<engine::PackageContent>> packages;
    bool areSound = true;
    for (const std::string& path : engine::ListAllFiles(folder)) {
        if (!path.ends_with(ScriptEnding))
            continue;
        std::string script = engine::ReadFile(path).value_or("");
        if (const std::string fault = FaultOf(script); !fault.empty()) {
            engine::LogText(engine::LogLevel::Error, path + fault);
            areSound = false;
        }
        Ombrin::DES::EncryptBytes(script);
        packages[Ombrin::BundleNames::GetScriptPackage(path.substr(folder.size() + 1))].push_back(
            {path.substr(path.rfind('/') + 1) + ".bytes", std::move(script)});
    }
    const std::string target = std::string(ResourceConst::ResourceNewLua64Path) + "/";
    std::erase_if(release.packages, [&](const auto& package) { return package.first.starts_with(target); });
    std::string& list = release.packages[target + std::string(ResourceConst::ResourceLuaBundleFiles)];
    for (const auto& [name, scripts] : packages) {
        release.packages[target + name + std::string(ResourceConst::BundleExtensions)] =
            engine::MakePackage(name, scripts);
        list += (list.empty() ? "" : "\n") + name;
    }
    return areSound;
}

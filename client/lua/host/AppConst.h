#pragma once

#include "engine/base/Setting.h"
#include "engine/files/Folders.h"

namespace Voltis {

// The switches and names of the scripts' framework, which the scripts see too.
struct AppConst {
    // Reads the scripts' sources out of folders.
    static constexpr bool DebugMode = false;
    // Lets the framework update the scripts by itself.
    static inline engine::Setting<bool> UpdateMode{false};
    static constexpr bool LuaByteMode = true;
    // Scripts come from packages.
    static inline engine::Setting<bool> LuaBundleMode{true};

    static constexpr int TimerInterval = 1;
    static constexpr int GameFrameRate = 30;
    static constexpr const char* AppName = "Voltis";
    static constexpr const char* AppPrefix = "Voltis_";

    static constexpr const char* LuaTempDir = "TempLua/";
    static constexpr const char* Lua64TempDir = "TempLua64/";
    static constexpr const char* NewLuaTempDir = "NewTempLua/";
    static constexpr const char* NewLua64TempDir = "NewTempLua64/";
    static constexpr const char* AssetDir = "StreamingAssets";
    static constexpr const char* OutPutDir = "./OutPut";
    static constexpr const char* ProjectLuaRootPath = "client-lua/";
    // Of the framework's own updates.
    static inline engine::Setting<std::string> WebUrl{"http://localhost:6688/"};

    static inline engine::Setting<std::string> UserId;
    static inline engine::Setting<int> SocketPort{0};
    static inline engine::Setting<std::string> SocketAddress;

    static std::string FrameworkRoot() { return engine::Folders::Packaged() + "/client-code/Voltis"; }
};

}

/*
 * Owns the Lua machine, the loader that finds its scripts and the looper that calls their beats.
 * Created makes the machine and the loader, InitStart fills the loader and adds a sleeping looper,
 * and RequireFile wakes the looper and runs a script. Close takes all three away, and since only
 * Created makes a machine, InitStart can't bring a closed manager back.
 */
#include "client/lua/host/LuaManager.h"

#include "client/core/framework/ManagerName.h"
#include "client/lua/host/AppConst.h"
#include "client/lua/host/LuaLoader.h"
#include "client/lua/host/LuaLooper.h"
#include "client/lua/libraries/LuaLibraries.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/assets/Resources.h"
#include "engine/assets/TextAsset.h"
#include "engine/files/File.h"

namespace Voltis {

using Ombrin::LuaState;
using Ombrin::NotiConst;
using Ombrin::ResourcePath;

namespace {

// Debugging tools need sockets and the address of their server.
struct LuaConst {
    static inline bool openLuaSocket = false;
    static inline bool openLuaDebugger = false;
};

std::vector<std::string> SearchFolders() {
    if (AppConst::DebugMode)
        return {AppConst::FrameworkRoot() + "/Lua", AppConst::FrameworkRoot() + "/ToLua/Lua"};
    return {ResourcePath::persistentLuaPath()};
}

void LogMissingScripts() {
    const std::string rootPackage = ResourcePath::persistentLuaPath() + "/root.bundle";
    engine::LogError("android_64 = {0}, root.bundle path = {1} - Exists = {2} \nthere are no scripts",
                     sizeof(void*) == 8, rootPackage, engine::FileExists(rootPackage));
}

}

engine::Ref<LuaManager> LuaManager::Instance() {
    return engine::Service<Core::Facade>::Get().GetManager<LuaManager>(ManagerName::Lua);
}

void LuaManager::Created() {
    m_loader = std::make_shared<LuaLoader>();
    m_lua = std::make_shared<LuaState>();
    // The finder holds its own share of the loader, so it stays valid for as long as the machine
    // keeps it, even after Close has cleared m_loader.
    m_lua->SetChunkFinder([loader = m_loader](std::string_view name) { return loader->ReadFile(name); });
    Ombrin::OpenLuaLibraries(*m_lua);
    // Only a binder that was set before this moment reaches the machine.
    if (s_bind)
        s_bind(*m_lua);
}

void LuaManager::InitStart() {
    // The looper doubles as the mark that the start has been made, so a second call changes
    // nothing.
    if (!m_lua || m_loop)
        return;
    facade().SendMessageCommand(NotiConst::UPDATE_DOWNLOAD, "InitStart:  ");
    m_loader->SetSearchFolders(SearchFolders());
    facade().SendMessageCommand(NotiConst::UPDATE_MESSAGE, "InitLuaPath:  ");
    m_loader->LoadPackages();
    if (m_loader->IsEmpty())
        LogMissingScripts();
    m_lua->Start();
    m_loop = AddComponent<LuaLooper>();
    m_loop->SetScripts(m_lua);
    // Its start looks for the beats and throws when one is missing. No script has defined them
    // yet, so it sleeps until RequireFile.
    m_loop->SetEnabled(false);
}

void LuaManager::Close() {
    // The looper is stopped first, which drops its beats and its share of the machine before the
    // manager lets go of its own. A second call, such as the one from Destroyed, finds nothing
    // left to do.
    if (m_loop) {
        m_loop->Stop();
        m_loop->Destroy();
    }
    m_loop = {};
    m_lua = nullptr;
    m_loader = nullptr;
}

void LuaManager::LateInFrame() {
    if (m_lua)
        m_lua->ResumeWaiting();
}

void LuaManager::RequireFile(const std::string& fileName) {
    if (!m_lua)
        return;
    // In the next frame it looks for the beats, which the scripts define. Some may be there even when one fails.
    if (m_loop)
        m_loop->SetEnabled(true);
    m_lua->Require(fileName);
}

void LuaManager::DoFile(const std::string& fileName) {
    if (m_lua)
        m_lua->DoFile(fileName);
}

void LuaManager::StartMain() {
    if (!m_lua)
        return;
    m_lua->DoFile("Main.lua");
    // A "Main.lua" that defines no function Main is fine; then only the file itself runs.
    if (const Ombrin::LuaFunction main = m_lua->Find("Main"))
        main.Call();
}

void LuaManager::LoadFixLua() {
    const auto corrections = engine::Resources::Load<engine::TextAsset>("fix_lua");
    if (m_lua && corrections && !corrections->Text().empty())
        m_lua->Run({std::string(corrections->Text()), true}, "fix_lua");
}

void LuaManager::LoadLuaContent(const std::string& content, const std::string& chunkName) {
    if (m_lua)
        m_lua->Run({content}, chunkName);
}

void LuaManager::LuaGC() {
    if (m_lua)
        m_lua->CollectGarbage();
}

void LuaManager::InitDebugLib() {
    if (LuaConst::openLuaSocket)
        OpenLuaSocket();
    if (LuaConst::openLuaDebugger)
        OpenZbsDebugger("localhost");
}

void LuaManager::OpenLuaSocket() {
    LuaConst::openLuaSocket = true;
    if (m_lua)
        Ombrin::OpenLuaSocket(*m_lua);
}

// The script only builds a function, which then gets the address as an argument. Thus the address
// never becomes part of the source text and needs no quoting.
void LuaManager::OpenZbsDebugger(const std::string& address) {
    if (m_lua)
        m_lua->Run<Ombrin::LuaFunction>({"return function(address) DebugServerIp = address end"}, "=debugger")
            .Call(address);
}

}

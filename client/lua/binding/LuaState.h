#pragma once

#include "client/lua/binding/LuaCalls.h"
#include "client/lua/binding/LuaModule.h"

namespace Ombrin {

// A script file, or a piece of one.
struct LuaChunk {
    std::string content;
    // Byte code can corrupt memory: only what comes from a checked package may be some.
    bool mayBeByteCode = false;
};
// Finds a chunk by the name that `require`, `dofile` and `loadfile` are given.
using LuaChunkFinder = std::function<std::optional<LuaChunk>(std::string_view name)>;

struct LuaContext;

// A Lua machine with the standard libraries. Main thread only.
class LuaState : public LuaCalls {
public:
    LuaState();
    ~LuaState() override;

    // The global names: modules and classes are bound here.
    LuaModule Globals();
    // Runs the open function of a native library, and lets `require` find what it gives.
    void Open(const char* name, lua_CFunction open);
    void SetChunkFinder(LuaChunkFinder finder);
    // From here on Util::Call reaches these scripts.
    void Start();

    // Runs a chunk and gives its first result. This and the rest that runs scripts throws LuaError.
    template <class R = void>
    R Run(const LuaChunk& chunk, const std::string& chunkName) {
        return Load(chunk, chunkName).template Run<R>();
    }
    void Require(const std::string& name);
    void DoFile(const std::string& name);
    // The function, or table that can be called, of a global name; "A.B" for one inside a table.
    LuaFunction Find(std::string_view name);
    LuaInvocation Begin(std::string_view module, std::string_view function) override;

    // Once a frame: goes on with the coroutines whose coroutine.wait(seconds) or coroutine.step(frames) is over.
    void ResumeWaiting();
    // Once a frame: frees the functions that native code has let go of.
    void FreeDropped();
    void CollectGarbage();
    std::size_t UsedBytes() const;

private:
    LuaInvocation Load(const LuaChunk& chunk, const std::string& chunkName);

    std::unique_ptr<LuaContext> m_context;
};

}

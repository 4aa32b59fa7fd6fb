/*
 * Owns the Lua state and lets native code load and call scripts. The constructor fills fixed
 * places of the registry with the context, the traceback handler and the functions of the base
 * script, and the other methods rely on them. A call starts with BeginCall, which puts the handler
 * on the running coroutine; then comes the function, and a LuaInvocation takes both and clears
 * them away at its end. In the other direction, RunGuarded turns exceptions of native functions
 * into error texts for Lua.
 */
#include "client/lua/binding/LuaState.h"

#include <cstring>

#include "client/lua/binding/BaseScript.h"
#include "client/lua/binding/LuaContext.h"
#include "engine/base/Log.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

namespace {

int AddTraceback(lua_State* lua) {
    // An error may be any value. Text and numbers are used as they are, other values through
    // __tostring, and the rest is replaced by a text that names its type, so lua_tostring below
    // can't give null.
    const bool isText = lua_isstring(lua, 1) || (luaL_callmeta(lua, 1, "__tostring") && lua_isstring(lua, -1));
    if (!isText)
        lua_pushfstring(lua, "a script raised a %s", luaL_typename(lua, 1));
    const char* const message = lua_tostring(lua, -1);
    // An error that came through native code brings its traceback along.
    if (!std::strstr(message, "\nstack traceback:"))
        luaL_traceback(lua, lua, message, 1);
    return 1;
}

int LoadChunk(lua_State* lua, const LuaChunk& chunk, const std::string& chunkName) {
    // In mode "t" Lua refuses byte code and leaves an error text, just as for a syntax error.
    return luaL_loadbufferx(lua, chunk.content.data(), chunk.content.size(), chunkName.c_str(),
                            chunk.mayBeByteCode ? "bt" : "t");
}

// findChunk(name): the compiled chunk, or a text that says that there is none.
int FindChunk(lua_State* lua) {
    const auto name = LuaType<std::string>::Get(lua, 1);
    const LuaContext& context = LuaContext::Of(lua);
    // Without a finder every name counts as missing. A chunk that is found but doesn't compile
    // throws instead, so the mistake isn't reported as a missing script.
    const std::optional<LuaChunk> chunk = context.findChunk ? context.findChunk(name) : std::nullopt;
    if (!chunk)
        LuaPush(lua, "\n\tno script '" + name + "'");
    else if (LoadChunk(lua, *chunk, "@" + name) != 0)
        throw std::runtime_error(LuaType<std::string>::Get(lua, -1));
    return 1;
}

// log(text), logError(text)
template <engine::LogLevel Level>
int LogFromScript(lua_State* lua) {
    engine::LogText(Level, LuaType<std::string_view>::Get(lua, 1));
    return 0;
}

// clock(): the time and the number of the running frame.
int ReadClock(lua_State* lua) {
    lua_pushnumber(lua, engine::Clock::Time());
    lua_pushnumber(lua, static_cast<lua_Number>(engine::Clock::Frame()));
    return 2;
}

// Turns the table on the stack into what "A.B.c" means in it, without metamethods; nil when a part is missing.
void Descend(lua_State* lua, std::string_view path) {
    // For "A.B.c" the parts start at 0, 2 and 4; then start is 6, past the size of 5, and the loop
    // ends. After a missing part the remaining ones give nil as well.
    for (std::size_t start = 0; start <= path.size();) {
        const std::size_t end = std::min(path.find('.', start), path.size());
        if (lua_istable(lua, -1)) {
            lua_pushlstring(lua, path.data() + start, end - start);
            lua_rawget(lua, -2);
        } else {
            lua_pushnil(lua);
        }
        // Drops the table that was searched, so exactly one value stays in its place.
        lua_remove(lua, -2);
        start = end + 1;
    }
}

}

LuaContext& LuaContext::Of(lua_State* lua) {
    // Coroutines share the registry, so this works from any of them.
    lua_rawgeti(lua, LUA_REGISTRYINDEX, Self);
    auto* const context = static_cast<LuaContext*>(lua_touserdata(lua, -1));
    lua_pop(lua, 1);
    return *context;
}

lua_State* LuaContext::BeginCall() const {
    // Native code may be deep in a script's call with little room left, and Lua doesn't grow the
    // stack for pushes by itself.
    lua_checkstack(running, LUA_MINSTACK);
    // The caller has to push exactly one function above this, because LuaInvocation counts two
    // places down, or else pop the handler itself.
    lua_rawgeti(running, LUA_REGISTRYINDEX, Traceback);
    return running;
}

// Gives the number of results, or -1 with the error text on top of the stack.
int detail::RunGuarded(lua_State* lua, int (*body)(lua_State*)) {
    try {
        return body(lua);
    } catch (const LuaError& error) {
        // A script's own error on its way out: it says where it happened.
        lua_pushstring(lua, error.what());
    } catch (...) {
        const std::string message = engine::CurrentErrorText();
        // Puts the script's position, such as "name:12:", before the message; a LuaError goes
        // without, as it carries its own.
        luaL_where(lua, 1);
        LuaPush(lua, message);
        lua_concat(lua, 2);
    }
    return -1;
}

LuaState::LuaState() : m_context(std::make_unique<LuaContext>()) {
    lua_State* const lua = luaL_newstate();
    if (!lua)
        throw std::bad_alloc();
    m_context->main = m_context->running = lua;
    m_context->functions->scripts = m_context.get();
    luaL_openlibs(lua);

    // This comes before the base script runs, since FindChunk gets the context from here.
    lua_pushlightuserdata(lua, m_context.get());
    lua_rawseti(lua, LUA_REGISTRYINDEX, LuaContext::Self);
    lua_pushcfunction(lua, &AddTraceback);
    lua_rawseti(lua, LUA_REGISTRYINDEX, LuaContext::Traceback);
    detail::PrepareArrays(lua);
    detail::PrepareObjects(lua);

    // The base script returns one value for each place from MakeInteger to ResumeWaiting, in that
    // order.
    constexpr int given = LuaContext::ResumeWaiting - LuaContext::MakeInteger + 1;
    if (luaL_loadbuffer(lua, LuaBaseScript, std::strlen(LuaBaseScript), "=base") == 0) {
        // The base script takes these four by position, so their order must match its own.
        lua_pushcfunction(lua, &LuaGuarded<&FindChunk>);
        lua_pushcfunction(lua, &LuaGuarded<&LogFromScript<engine::LogLevel::Info>>);
        lua_pushcfunction(lua, &LuaGuarded<&LogFromScript<engine::LogLevel::Error>>);
        lua_pushcfunction(lua, &LuaGuarded<&ReadClock>);
        if (lua_pcall(lua, 4, given, 0) == 0) {
            // The last result lies on top, so the places are filled from the highest down.
            for (int slot = LuaContext::ResumeWaiting; slot >= LuaContext::MakeInteger; --slot)
                lua_rawseti(lua, LUA_REGISTRYINDEX, slot);
            return;
        }
    }
    throw LuaError(LuaType<std::string>::Get(lua, -1));
}

LuaState::~LuaState() {
    // Closing destroys objects, which may want to tell the scripts about it.
    StopAnswering();
    // Cleared before the closing, so that whoever looks for the scripts during the finalizers
    // finds none. The context itself lives on until lua_close is done.
    m_context->functions->scripts = nullptr;
    lua_close(m_context->main);
}

void LuaState::Start() {
    engine::LogInfo("LuaState start");
    Answer();
}

LuaModule LuaState::Globals() {
    return LuaModule(*m_context);
}

void LuaState::SetChunkFinder(LuaChunkFinder finder) {
    m_context->findChunk = std::move(finder);
}

void LuaState::Open(const char* name, lua_CFunction open) {
    lua_State* const lua = m_context->BeginCall();
    lua_pushcfunction(lua, open);
    // Wraps the C function as a value that can be passed as an argument, and the pop leaves only
    // the handler under OpenLibrary.
    const LuaFunction function(lua, -1);
    lua_pop(lua, 1);
    lua_rawgeti(lua, LUA_REGISTRYINDEX, LuaContext::OpenLibrary);
    LuaInvocation(lua).Run<void>(name, function);
}

LuaInvocation LuaState::Load(const LuaChunk& chunk, const std::string& chunkName) {
    lua_State* const lua = m_context->BeginCall();
    const bool isLoaded = LoadChunk(lua, chunk, chunkName) == 0;
    const std::string message = isLoaded ? std::string() : LuaType<std::string>::Get(lua, -1);
    if (!isLoaded) {
        // Removes the handler and the error text, which was copied before because Lua may free it
        // once it is off the stack.
        lua_pop(lua, 2);
        throw LuaError(message);
    }
    return LuaInvocation(lua);
}

void LuaState::Require(const std::string& name) {
    // Looks the function up at each call, so one that scripts have put in its place is used.
    Find("require").Call(name);
}

void LuaState::DoFile(const std::string& name) {
    Find("dofile").Call(name);
}

// Gives an empty function when a part is missing or the value doesn't fit. Nothing is called, so
// no handler is needed.
LuaFunction LuaState::Find(std::string_view name) {
    lua_State* const lua = m_context->running;
    lua_pushvalue(lua, LUA_GLOBALSINDEX);
    Descend(lua, name);
    const LuaFunction found = LuaType<LuaFunction>::Fits(lua, -1) ? LuaType<LuaFunction>::Get(lua, -1) : nullptr;
    lua_pop(lua, 1);
    return found;
}

LuaInvocation LuaState::Begin(std::string_view module, std::string_view function) {
    lua_State* const lua = m_context->BeginCall();
    lua_pushvalue(lua, LUA_GLOBALSINDEX);
    Descend(lua, module);
    Descend(lua, function);
    if (lua_isfunction(lua, -1))
        return LuaInvocation(lua);
    // Only a missing function is logged; a value of another kind gives an empty invocation
    // silently.
    if (lua_isnil(lua, -1))
        engine::LogWarning("Lua function {0}.{1} not exists", module, function);
    lua_pop(lua, 2);
    return {};
}

void LuaState::ResumeWaiting() {
    lua_State* const lua = m_context->BeginCall();
    lua_rawgeti(lua, LUA_REGISTRYINDEX, LuaContext::ResumeWaiting);
    LuaInvocation(lua).Run<void>();
}

void LuaState::FreeDropped() {
    std::vector<int> dropped;
    {
        std::lock_guard guard(m_context->functions->lock);
        // The lock is held just for the swap. Slots that are dropped during the loop below wait
        // for the next call.
        dropped.swap(m_context->functions->dropped);
    }
    for (const int slot : dropped)
        luaL_unref(m_context->main, LUA_REGISTRYINDEX, slot);
}

void LuaState::CollectGarbage() {
    // A full cycle runs finalizers, so native objects that only scripts still owned may be
    // destroyed in here.
    lua_gc(m_context->main, LUA_GCCOLLECT, 0);
}

std::size_t LuaState::UsedBytes() const {
    // Lua gives whole kilobytes and the remaining bytes apart: 3 and 100 make 3172.
    return static_cast<std::size_t>(lua_gc(m_context->main, LUA_GCCOUNT, 0)) * 1024 +
           static_cast<std::size_t>(lua_gc(m_context->main, LUA_GCCOUNTB, 0));
}

}

/*
 * Binds rows of names to tables in the scripts' world and runs the native functions behind them.
 * Add keeps a row's callable in the context's overloads and gives Lua only a light userdata that
 * points to that entry, so an entry must keep its address while scripts can reach it. A call, read
 * or write comes back to LuaOverloads::Call, which chooses a form by the arguments and runs it.
 * BindObjects has to come before rows whose names start with "__", since they go into the
 * metatable it makes.
 */
#include "client/lua/binding/LuaModule.h"

#include "client/lua/binding/LuaContext.h"

// Each module's table has a metatable with the functions that read ("get") and write ("set") its values, and for a
// class the metatable of its objects ("objects").
namespace Ombrin {

namespace {

int CallFunction(lua_State* lua) {
    return static_cast<const LuaOverloads*>(lua_touserdata(lua, lua_upvalueindex(1)))->Call(lua);
}

// What the table at that upvalue has for the name at place 2.
const LuaOverloads* FindMember(lua_State* lua, int upvalue) {
    // The lookup is raw, so no metamethod answers; a missing name leaves nil, which lua_touserdata
    // turns into null.
    lua_pushvalue(lua, 2);
    lua_rawget(lua, lua_upvalueindex(upvalue));
    const auto* const found = static_cast<const LuaOverloads*>(lua_touserdata(lua, -1));
    lua_pop(lua, 1);
    return found;
}

// A value's object.name or Module.name. Upvalue: "get".
int ReadMember(lua_State* lua) {
    const LuaOverloads* const getter = FindMember(lua, 1);
    if (!getter)
        return 0;
    // The stack holds the object and the name. A getter of one argument keeps just the object; one
    // of none, such as a constant's, gets an empty stack.
    lua_settop(lua, getter->list.front().arguments);
    return getter->Call(lua);
}

// object.name = value and Module.name = value. Upvalues: "set", "get", the module's name.
int WriteMember(lua_State* lua) {
    if (const LuaOverloads* const setter = FindMember(lua, 1)) {
        // Object, name, value becomes object, value. A setter of one argument has no object, so it
        // gets the value alone.
        lua_remove(lua, 2);
        if (setter->list.front().arguments == 1)
            lua_remove(lua, 1);
        return setter->Call(lua);
    }
    // Scripts may add functions to a module, to mend it for example.
    if (!lua_istable(lua, 1) || FindMember(lua, 2)) {
        // Reached by a value that has a getter but no setter, and by an unknown name on an object,
        // which is no table that could store it.
        throw std::runtime_error(LuaType<std::string>::Get(lua, lua_upvalueindex(3)) + "." +
                                 LuaType<std::string>::Get(lua, 2) + " can't be written");
    }
    // Raw, since a plain assignment would call __newindex and end up here again.
    lua_rawset(lua, 1);
    return 0;
}

// Leaves the metatable of the module's table that lies on the stack; makes it when there is none.
void PushMembers(lua_State* lua, const std::string& name) {
    if (lua_getmetatable(lua, -1))
        return;
    lua_newtable(lua);
    for (const char* const part : {"get", "set"}) {
        lua_newtable(lua);
        lua_setfield(lua, -2, part);
    }
    // The closures hold these very tables as upvalues, so rows that are added later are found
    // without making new closures.
    lua_getfield(lua, -1, "get");
    lua_pushcclosure(lua, &LuaGuarded<&ReadMember>, 1);
    lua_setfield(lua, -2, "__index");
    lua_getfield(lua, -1, "set");
    lua_getfield(lua, -2, "get");
    LuaPush(lua, name);
    lua_pushcclosure(lua, &LuaGuarded<&WriteMember>, 3);
    lua_setfield(lua, -2, "__newindex");
    lua_pushvalue(lua, -1);
    lua_setmetatable(lua, -3);
}

// table[name] = the value on top of the stack; the table lies under it.
void SetRaw(lua_State* lua, const std::string& name) {
    // lua_rawset wants the name under the value, hence the swap. Being raw, it doesn't run
    // WriteMember on a module's table.
    LuaPush(lua, name);
    lua_insert(lua, -2);
    lua_rawset(lua, -3);
}

std::string KindsOfArguments(lua_State* lua) {
    std::vector<std::string> kinds;
    for (int i = 1; i <= lua_gettop(lua); ++i)
        kinds.push_back(detail::Describe(lua, i));
    return engine::Join(kinds, ", ");
}

// Counts leave out the object. A method of 4 arguments with 1 default that is given 5 "takes 2 to
// 3 arguments, not 4".
std::string WrongCount(const LuaCallable& callable, int given) {
    if (callable.isMethod && given == 0)
        return "has to be called on an object, with a colon";
    const int self = callable.isMethod ? 1 : 0;
    const int most = callable.arguments - self;
    const int least = most - static_cast<int>(callable.defaults.size());
    return "takes " + (least < most ? std::to_string(least) + " to " : "") + std::to_string(most) +
           (most == 1 ? " argument" : " arguments") + ", not " + std::to_string(given - self);
}

// The mismatch counts places on the stack, where a method's object is place 1: place 3 is the
// script's argument 2.
std::string WrongKind(const LuaCallable& callable, const LuaMismatch& mismatch) {
    if (callable.isMethod && mismatch.index == 1)
        return "has to be called on " + mismatch.wanted + ", with a colon, not on " + mismatch.given;
    return "argument " + std::to_string(mismatch.index - (callable.isMethod ? 1 : 0)) + " has to be " +
           mismatch.wanted + ", not " + mismatch.given;
}

// Counts nested native calls over all coroutines of a context, so endless recursion becomes a
// script error before the native stack runs out.
constexpr int DeepestCall = 200;

// While native code runs, what it calls back runs on the coroutine that called it.
class NativeCall {
public:
    NativeCall(LuaContext& context, lua_State* lua)
        : m_context(context), m_caller(std::exchange(context.running, lua)) {
        ++m_context.depth;
    }
    NativeCall(const NativeCall&) = delete;
    NativeCall& operator=(const NativeCall&) = delete;
    ~NativeCall() {
        // Runs on an exception too, so a failed call leaves neither the depth nor the running
        // coroutine changed.
        --m_context.depth;
        m_context.running = m_caller;
    }

private:
    LuaContext& m_context;
    lua_State* m_caller;
};

}

const LuaCallable& LuaOverloads::Choose(lua_State* lua) const {
    const int count = lua_gettop(lua);
    if (list.size() == 1 && list.front().arguments == count)
        return list.front();

    // With 3 arguments and 1 default, counts of 2 and 3 are taken.
    const auto takesCount = [count](const LuaCallable& each) {
        return count <= each.arguments && count >= each.arguments - static_cast<int>(each.defaults.size());
    };
    // A form that alone takes this count is chosen without a look at the kinds. If one is wrong,
    // run throws a LuaMismatch and Call can name the argument.
    const bool isOnlyOne = std::ranges::count_if(list, takesCount) == 1;
    for (const LuaCallable& each : list) {
        if (!takesCount(each))
            continue;
        // Pushes the defaults of the missing arguments only. With 3 arguments, 3 defaults and 1
        // given, i starts at 3 - 2 = 1 and the last two are pushed. takesCount has made sure that
        // the subtraction can't go below zero.
        for (std::size_t i = each.defaults.size() - (each.arguments - count); i < each.defaults.size(); ++i)
            LuaPush(lua, each.defaults[i]);
        if (isOnlyOne || each.fits(lua))
            return each;
        // Takes this form's defaults off again, so that the next form sees just what the script
        // gave.
        lua_settop(lua, count);
    }
    const std::string reason =
        list.size() == 1 ? WrongCount(list.front(), count) : "no form of it takes (" + KindsOfArguments(lua) + ")";
    throw std::runtime_error("invalid arguments to method: " + name + ": " + reason);
}

int LuaOverloads::Call(lua_State* lua) const {
    if (context->depth >= DeepestCall)
        throw std::runtime_error("stack overflow: scripts and native code call each other without end");
    const LuaCallable& chosen = Choose(lua);
    const NativeCall inside(*context, lua);
    try {
        return chosen.run(lua, chosen.Function());
    } catch (const LuaMismatch& mismatch) {
        throw std::runtime_error("invalid arguments to method: " + name + ": " + WrongKind(chosen, mismatch));
    }
}

LuaRow::LuaRow(const char* rowName, LuaCallable function, engine::ValueList defaults)
    : name(rowName), call(std::move(function)) {
    call.defaults = std::move(defaults);
}

// The name stays empty, which tells Module and Add to put no prefix and dot before names.
LuaModule::LuaModule(LuaContext& context) : m_context(&context) {
    lua_pushvalue(context.main, LUA_GLOBALSINDEX);
    m_table = luaL_ref(context.main, LUA_REGISTRYINDEX);
}

LuaModule LuaModule::Module(std::string_view name) {
    lua_State* const lua = m_context->main;
    LuaModule made(*this);
    made.m_name = m_name.empty() ? std::string(name) : m_name + "." + std::string(name);
    lua_rawgeti(lua, LUA_REGISTRYINDEX, m_table);
    LuaPush(lua, name);
    lua_rawget(lua, -2);
    // A table that is there already is kept with its contents, so a module can be filled in
    // several steps. Anything else under that name is replaced.
    if (!lua_istable(lua, -1)) {
        lua_pop(lua, 1);
        lua_newtable(lua);
        LuaPush(lua, name);
        lua_pushvalue(lua, -2);
        lua_rawset(lua, -4);
    }
    made.m_table = luaL_ref(lua, LUA_REGISTRYINDEX);
    lua_pop(lua, 1);
    return made;
}

void LuaModule::Add(const LuaRows& rows) {
    lua_State* const lua = m_context->main;
    const int bottom = lua_gettop(lua);
    lua_rawgeti(lua, LUA_REGISTRYINDEX, m_table);
    const auto overloads = [&](const LuaRow& row, const LuaCallable& callable, const char* purpose) {
        const std::string name = m_name.empty() ? row.name : m_name + "." + row.name;
        // The prefix keeps a value's getter, its setter and a function of the same name apart. A
        // known key gives the old entry, so functions that are already in Lua gain the new
        // overload.
        LuaOverloads& found = m_context->overloads.try_emplace(purpose + name, m_context, name).first->second;
        found.list.push_back(callable);
        return &found;
    };
    for (const LuaRow& row : rows) {
        if (row.isValue) {
            PushMembers(lua, m_name);
            lua_getfield(lua, -1, "get");
            lua_pushlightuserdata(lua, overloads(row, row.call, "get "));
            SetRaw(lua, row.name);
            if (row.set.run) {
                lua_getfield(lua, -2, "set");
                lua_pushlightuserdata(lua, overloads(row, row.set, "set "));
                SetRaw(lua, row.name);
            }
        } else {
            // Lua looks for metamethods in the metatable of the objects, not in the class's table,
            // so that is where SetRaw has to put these.
            if (row.name.starts_with("__")) {
                PushMembers(lua, m_name);
                lua_getfield(lua, -1, "objects");
            }
            lua_pushlightuserdata(lua, overloads(row, row.call, ""));
            lua_pushcclosure(lua, &LuaGuarded<&CallFunction>, 1);
            SetRaw(lua, row.name);
        }
        // Keeps the module's table for the next row and drops whatever this one left above it.
        lua_settop(lua, bottom + 1);
    }
    lua_settop(lua, bottom);
}

void LuaModule::BindObjects(const std::type_info& type, bool (*isOne)(const engine::Mortal*),
                            bool (*areEqual)(const void*, const void*)) {
    // Binding a class again keeps its metatable; only the rows that Add brings are new.
    if (m_context->FindClass(type))
        return;
    lua_State* const lua = m_context->main;
    const int bottom = lua_gettop(lua);
    lua_rawgeti(lua, LUA_REGISTRYINDEX, m_table);
    PushMembers(lua, m_name);
    lua_newtable(lua);
    // The function in this slot gets the class's table and its reader, and returns the __index for
    // the objects.
    lua_rawgeti(lua, LUA_REGISTRYINDEX, LuaContext::MakeObjectIndex);
    lua_pushvalue(lua, bottom + 1);
    lua_getfield(lua, bottom + 2, "__index");
    lua_call(lua, 2, 1);
    lua_setfield(lua, -2, "__index");
    lua_getfield(lua, bottom + 2, "__newindex");
    lua_setfield(lua, -2, "__newindex");
    lua_rawgeti(lua, LUA_REGISTRYINDEX, LuaContext::PlainObject);
    // Copied one by one, because Lua looks for them in the object's own metatable only; without
    // __gc, Destroy wouldn't run.
    for (const char* const each : {"__gc", "__eq", "__tostring", "__metatable"}) {
        lua_getfield(lua, -1, each);
        lua_setfield(lua, -3, each);
    }
    lua_pop(lua, 1);
    lua_pushvalue(lua, -1);
    lua_setfield(lua, bottom + 2, "objects");
    m_context->classes.push_back({&type, luaL_ref(lua, LUA_REGISTRYINDEX), isOne, areEqual});
    // Types that were looked up earlier may have settled for PlainObject or another class, so they
    // have to be matched again.
    m_context->metatables.clear();
    lua_settop(lua, bottom);
}

}

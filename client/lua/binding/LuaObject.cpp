/*
 * Keeps native objects in Lua's memory as userdata and finds them again from a place on the stack.
 * Both forms of Push end in PushKnown, which looks the object up by a number and makes a new Block
 * only when scripts hold none. LuaObject::At is the way back, and the metamethods here use it too.
 * PrepareObjects has to run first, as it makes the shared metatable and the table of known
 * objects.
 */
#include "client/lua/binding/LuaObject.h"

#include "client/lua/binding/LuaContext.h"
#include "engine/base/Text.h"

namespace Ombrin {

namespace {

// Only its address matters, not its value.
constexpr char Mark = 0;

// How an object lies in Lua's memory. The mark tells it from what native libraries keep there.
struct Block {
    const void* mark;
    LuaObject object;
};

int Destroy(lua_State* lua) {
    if (LuaObject::At(lua, 1)) {
        auto* const block = static_cast<Block*>(lua_touserdata(lua, 1));
        // Lua frees the memory itself, so only the destructor is run here. Clearing the mark first
        // makes At answer none for this block from now on, even to code that the destructor sets
        // off.
        block->mark = nullptr;
        block->object.~LuaObject();
    }
    return 0;
}

int AreEqual(lua_State* lua) {
    const LuaObject* const a = LuaObject::At(lua, 1);
    const LuaObject* const b = LuaObject::At(lua, 2);
    bool isSame = a && b && a->thing == b->thing && a->record.object == b->record.object;
    // The types have to match before areEqual runs, since it casts both addresses to the class's
    // type. Things that can die carry no record type, so they are equal by identity alone.
    if (a && b && !isSame && a->record.type && b->record.type && *a->record.type == *b->record.type) {
        const LuaContext::ObjectClass* const found = LuaContext::Of(lua).FindClass(*a->record.type);
        isSame = found && found->areEqual && found->areEqual(a->record.object.get(), b->record.object.get());
    }
    lua_pushboolean(lua, isSame);
    return 1;
}

int DescribeObject(lua_State* lua) {
    const LuaObject* const object = LuaObject::At(lua, 1);
    LuaPush(lua, object && object->thing ? object->thing->Describe() : detail::Describe(lua, 1));
    return 1;
}

// The registry place of the metatable for that object.
int MetatableOf(LuaContext& context, const std::type_info& type, const engine::Mortal* thing) {
    // Remembered for each type; one that matches no bound class keeps PlainObject.
    const auto [place, isNew] = context.metatables.try_emplace(&type, LuaContext::PlainObject);
    if (isNew) {
        // The nearest class that is bound.
        for (const LuaContext::ObjectClass& each : context.classes) {
            // The loop goes on after a match, so the class bound last wins: with a base bound
            // before its derived class, an object of the latter gets the latter's metatable.
            if (*each.type == type || (thing && each.isOne && each.isOne(thing)))
                place->second = each.metatable;
        }
    }
    return place->second;
}

// Leaves the object on the stack, the one that scripts know already if they do.
void PushKnown(lua_State* lua, double key, const std::type_info& type, LuaObject object) {
    lua_rawgeti(lua, LUA_REGISTRYINDEX, LuaContext::KnownObjects);
    lua_pushnumber(lua, key);
    lua_rawget(lua, -2);
    LuaObject* const known = LuaObject::At(lua, -1);
    // While the scripts end, their finalizers still find objects that are finalized already.
    if (!known) {
        lua_pop(lua, 1);
        LuaContext& context = LuaContext::Of(lua);
        const int metatable = MetatableOf(context, type, object.thing.Get());
        // The block is complete before it gets its metatable, so __gc can't meet raw memory.
        new (lua_newuserdata(lua, sizeof(Block))) Block{&Mark, std::move(object)};
        lua_rawgeti(lua, LUA_REGISTRYINDEX, metatable);
        lua_setmetatable(lua, -2);
        lua_pushnumber(lua, key);
        lua_pushvalue(lua, -2);
        lua_rawset(lua, -4);
    } else if (object.record.object) {
        // The first time it may have come without its owner.
        known->record = std::move(object.record);
    }
    lua_remove(lua, -2);
}

}

// Matches the exact type only; a class derived from a bound one gives null.
const LuaContext::ObjectClass* LuaContext::FindClass(const std::type_info& type) const {
    const auto found = std::ranges::find_if(classes, [&type](const ObjectClass& each) { return *each.type == type; });
    return found == classes.end() ? nullptr : &*found;
}

// The size is compared first, so that the mark is never read from a block too small to hold one.
LuaObject* LuaObject::At(lua_State* lua, int index) {
    if (lua_type(lua, index) != LUA_TUSERDATA || lua_objlen(lua, index) != sizeof(Block))
        return nullptr;
    auto* const block = static_cast<Block*>(lua_touserdata(lua, index));
    return block->mark == &Mark ? &block->object : nullptr;
}

void LuaObject::Push(lua_State* lua, engine::Mortal* thing, std::shared_ptr<void> owner) {
    const engine::Ref<engine::Mortal> alive(thing);
    if (alive)
        PushKnown(lua, static_cast<double>(alive.Number()), typeid(*thing), {alive, {std::move(owner), nullptr}});
    else
        lua_pushnil(lua);
}

// A record at address 4096 gets the key -4096. The Lua value shares the ownership, so the address
// isn't freed for another object while scripts hold it.
void LuaObject::Push(lua_State* lua, engine::Value::Record record) {
    // Addresses count down, numbers of things up: the keys never meet.
    const double key = -static_cast<double>(reinterpret_cast<std::uintptr_t>(record.object.get()));
    const std::type_info* const type = record.type;
    if (record.object)
        PushKnown(lua, key, *type, {nullptr, std::move(record)});
    else
        lua_pushnil(lua);
}

std::string LuaObject::Describe() const {
    if (record.type)
        return "a " + engine::ReadableTypeName(*record.type);
    return thing ? "a " + engine::ReadableTypeName(typeid(*thing)) : "a destroyed object";
}

void detail::PrepareObjects(lua_State* lua) {
    lua_createtable(lua, 0, 4);
    lua_pushcfunction(lua, &Destroy);
    lua_setfield(lua, -2, "__gc");
    lua_pushcfunction(lua, &AreEqual);
    lua_setfield(lua, -2, "__eq");
    lua_pushcfunction(lua, &DescribeObject);
    lua_setfield(lua, -2, "__tostring");
    // Scripts get this text from getmetatable, and setmetatable refuses to replace the metatable.
    lua_pushliteral(lua, "object");
    lua_setfield(lua, -2, "__metatable");
    lua_rawseti(lua, LUA_REGISTRYINDEX, LuaContext::PlainObject);

    lua_newtable(lua);
    lua_createtable(lua, 0, 1);
    // Weak values: being known here doesn't keep an object from being collected.
    lua_pushliteral(lua, "v");
    lua_setfield(lua, -2, "__mode");
    lua_setmetatable(lua, -2);
    lua_rawseti(lua, LUA_REGISTRYINDEX, LuaContext::KnownObjects);
}

}

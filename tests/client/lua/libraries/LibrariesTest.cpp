/*
 * Opens the script libraries in one Lua state and checks with short expressions that require finds
 * them and that they work.
 */
#include <gtest/gtest.h>

#include "client/lua/libraries/LuaLibraries.h"

using namespace Ombrin;

TEST(LuaLibraries, AreThereForRequire) {
    LuaState lua;
    OpenLuaLibraries(lua);
    OpenLuaSocket(lua);
    // All sixteen digits have to survive; Lua's usual fourteen would give 1.2345678901235e+15.
    const std::pair<const char*, const char*> table[] = {
        {"require('cjson').encode({1, 'a'})", "[1,\"a\"]"},
        {"require('cjson').encode(1234567890123456)", "1234567890123456"},
        {"require('cjson.safe').encode(0.1)", "0.1"},
        {"tostring(require('cjson.safe').decode('{'))", "nil"},
        {"tostring(require('lpeg').match(require('lpeg').P('ab'), 'abc'))", "3"},
        {"tostring(require('bit').band(6, 3))", "2"},
        {"type(require('socket.core').tcp)", "function"},
        {"require('mime.core').b64('abc')", "YWJj"},
        {"type(require('protobuf_c').decode)", "function"},
    };
    // The parentheses cut an expression to its first value.
    for (const auto& [expression, wanted] : table)
        EXPECT_EQ(lua.Run<std::string>({"return (" + std::string(expression) + ")"}, "=test"), wanted) << expression;
}

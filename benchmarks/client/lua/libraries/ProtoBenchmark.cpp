/*
 * Times turning a player's message from bytes into a Lua table and back, through the pb library.
 * Scripts opens the library and loads the message descriptors, and PlayerBytes supplies the same
 * message to both benchmarks.
 */
#include <benchmark/benchmark.h>

#include <fstream>

#include "client/lua/libraries/LuaProto.h"
#include "schema/codec/Codec.h"
#include "schema/protocol/entity.pb.h"
#include "tests/support/folders/Folders.h"

using namespace Ombrin;

namespace {

// A player as the server announces one.
std::string PlayerBytes() {
    PBProto::PBEntityData player;
    player.set_entity_id(1073741910);
    player.set_speed(4.5f);
    player.mutable_pos()->set_x(1204.25f);
    player.mutable_role_main_data()->set_role_name("a name of the usual length");
    player.mutable_role_main_data()->set_role_power(1234567890123);
    // Six entries, so a repeated nested message is measured too.
    for (int part = 0; part < 6; ++part)
        player.mutable_fashion_view()->add_show_data()->set_id(50000 + part);
    return Encode(player);
}

struct Scripts {
    LuaState lua;

    Scripts() {
        OpenLuaProto(lua);
        std::ifstream file(BuildFolder() + "/generated/msg_desc.bin", std::ios::binary);
        // pb finds message types by name among the loaded descriptors, so this must come before
        // any decode or encode. The file is read whole, as bytes.
        lua.Find("pb.load").Call(std::string(std::istreambuf_iterator<char>(file), {}));
    }
};

void DecodeToTable(benchmark::State& state) {
    Scripts scripts;
    const LuaFunction decode = scripts.lua.Find("pb.decode");
    const std::string bytes = PlayerBytes();
    for (auto _ : state)
        decode.Call("PBProto.PBEntityData", bytes);
}
BENCHMARK(DecodeToTable);

void EncodeTable(benchmark::State& state) {
    Scripts scripts;
    // Works in two stages: the chunk returns a function that decodes the bytes once, and that one
    // returns a closure which keeps the table. The timed loop calls only the closure, so decoding
    // stays out of the figure.
    const auto encode =
        scripts.lua
            .Run<LuaFunction>(
                {"local bytes = ... return function(bytes) local player = pb.decode('PBProto.PBEntityData', bytes) "
                 "return function() return pb.encode('PBProto.PBEntityData', player) end end"},
                "=benchmark")
            .Invoke<LuaFunction>(PlayerBytes());
    for (auto _ : state)
        encode.Call();
}
BENCHMARK(EncodeTable);

}

/*
 * Measures the codec on one player message: writing it, reading it, and, to compare with, reading
 * the same bytes with the protobuf library. All three start from the message that Player builds,
 * and both readers get what Encode made of it, so their times can be set against each other.
 */
#include "schema/codec/Codec.h"
#include "schema/protocol/entity.pb.h"

#include <benchmark/benchmark.h>

using namespace Ombrin;

namespace {

// A player as the server announces one: about 200 bytes.
PBProto::PBEntityData Player() {
    PBProto::PBEntityData player;
    player.set_entity_id(1073741910);
    player.set_entity_type(1);
    player.set_sheet_id(10012);
    player.set_speed(4.5f);
    player.mutable_pos()->set_x(1204.25f);
    player.mutable_pos()->set_y(17.5f);
    player.mutable_pos()->set_z(833.75f);
    player.set_angle(270);
    // Needs more than 32 bits, as does the role's power below, so wide numbers are part of the
    // measurement.
    player.set_bangpai_id(104860140993);
    player.set_mount_id(301);
    player.set_in_safe_zone(true);
    player.set_wing_star(3);
    PBProto::PBRoleMainData& role = *player.mutable_role_main_data();
    role.set_role_name("a name of the usual length");
    role.set_role_id(1048601);
    role.set_role_lv(120);
    role.set_bangpai_name("the name of a guild");
    role.set_role_power(1234567890123);
    role.set_occup_type(2);
    for (int part = 0; part < 6; ++part)
        player.mutable_fashion_view()->add_show_data()->set_id(50000 + part);
    for (int buff = 0; buff < 4; ++buff)
        player.mutable_buff_list()->add_entity_buff()->set_buff_id(70000 + buff);
    return player;
}

void EncodePlayer(benchmark::State& state) {
    const PBProto::PBEntityData player = Player();
    std::string bytes;
    for (auto _ : state) {
        // AppendEncoded adds to what is there, so without this the string would grow with each
        // iteration. Clearing usually keeps the storage, which leaves little allocation in the
        // time.
        bytes.clear();
        AppendEncoded(player, bytes);
        benchmark::DoNotOptimize(bytes.data());
    }
    // After the loop the string holds exactly one message, so its size is that of a player.
    state.SetLabel("target: under 3 us; " + std::to_string(bytes.size()) + " bytes");
}
BENCHMARK(EncodePlayer);

void DecodePlayer(benchmark::State& state) {
    const std::string bytes = Encode(Player());
    for (auto _ : state) {
        // A new message in each iteration, as in ParsePlayer: making and freeing it is part of
        // both times, and the ratio between them stays fair.
        PBProto::PBEntityData player;
        benchmark::DoNotOptimize(Decode(bytes, player));
    }
    state.SetLabel("target: at most 1.43 times ParsePlayer");
}
BENCHMARK(DecodePlayer);

// The library's own parser, without the check of wire types.
void ParsePlayer(benchmark::State& state) {
    const std::string bytes = Encode(Player());
    for (auto _ : state) {
        PBProto::PBEntityData player;
        benchmark::DoNotOptimize(player.ParseFromString(bytes));
    }
}
BENCHMARK(ParsePlayer);

}

/*
 * Checks the protobuf library of the scripts against the native records. The fixture loads two
 * description sets into a Lua state. One test sends random records of the described types through
 * decode and encode and compares the bytes, the other pins down defaults, limits and error texts.
 */
#include <gmock/gmock.h>

#include <fstream>

#include <google/protobuf/descriptor.pb.h>

#include "client/lua/libraries/LuaProto.h"
#include "schema/codec/Codec.h"
#include "tests/support/RandomRecord.h"
#include "tests/support/folders/Folders.h"

using namespace Ombrin;
using namespace std::string_literals;

namespace {

// A file that cannot be opened gives an empty string, which parses as an empty set. The count of
// types at the end of the first test catches that.
std::string ReadDescription(const std::string& name) {
    std::ifstream file(BuildFolder() + "/generated/" + name, std::ios::binary);
    return std::string(std::istreambuf_iterator<char>(file), {});
}

class LuaProto : public testing::Test {
protected:
    LuaProto() {
        OpenLuaProto(lua);
        for (const char* const name : {"msg_desc.bin", "client_desc.bin"})
            lua.Find("pb.load").Call(ReadDescription(name));
    }

    // What a script's expression gives, or the first line of its error.
    std::string Show(const std::string& expression) {
        try {
            return lua.Run<std::string>({"return (" + expression + ")"}, "=test");
        } catch (const LuaError& error) {
            const std::string text = error.what();
            // The first line is enough, as a stack traceback may follow. Without a line break find
            // gives npos and the whole text stays.
            return text.substr(0, text.find('\n'));
        }
    }

    LuaState lua;
};

}

TEST_F(LuaProto, AgreesWithTheNativeRecords) {
    google::protobuf::FileDescriptorSet set;
    ASSERT_TRUE(set.ParseFromString(ReadDescription("msg_desc.bin")));
    google::protobuf::FileDescriptorSet config;
    ASSERT_TRUE(config.ParseFromString(ReadDescription("client_desc.bin")));
    set.MergeFrom(config);
    const LuaFunction again =
        lua.Run<LuaFunction>({"return function(name, bytes) return pb.encode(name, pb.decode(name, bytes)) end"}, "=t");
    // The fixed seed gives the same records in each run, so a failure can be repeated.
    std::mt19937 random(7);
    int types = 0;
    for (const auto& file : set.file()) {
        // The language's own records describe all others.
        if (file.package() == "google.protobuf")
            continue;
        // Only the outermost types are visited; nested ones are met as parts of these.
        for (const auto& type : file.message_type()) {
            const std::string name = file.package() + "." + type.name();
            const auto record = NewRecord(FindRecordType(name));
            ASSERT_TRUE(record) << name;
            FillAtRandom(*record, random);
            const std::string bytes = Encode(*record);
            // Comparing bytes also covers the order of the fields and which defaults are left out,
            // which a comparison of values would miss.
            ASSERT_EQ(again.Invoke<std::string>(name, bytes), bytes) << record->DebugString();
            ++types;
        }
    }
    EXPECT_GT(types, 1000);
}

TEST_F(LuaProto, ReadsAndWritesTables) {
    // In an encoded record, yuanbao = -1 is left out as the default, but cur_exp = 0 is written:
    // 0x28 is 5 * 8 + 0, field 5 as a varint. 3e9 exceeds 2147483647, while bnot(0) is -1 and
    // returns as 4294967295. Byte 8 opens field 1 without a value; 10 announces the same field
    // with a length. Among the newer fields, 192 62 means 64 + 62 * 128 = 8000, field 1000 of kind
    // 0; 193, 194 and 197 start kinds 1, 2 and 5. They are skipped, and 40 5 sets cur_exp to 5.
    const std::pair<const char*, std::string> table[] = {
        {"tostring(pb.decode('PBProto.PBPlayerNumericalData', '').yuanbao)", "-1"},
        {"tostring(pb.decode('PBProto.PBEntityData', '').role_main_data)", "nil"},
        {"pb.encode('PBProto.PBPlayerNumericalData', {yuanbao = -1, cur_exp = 0, own = {}})", "\x28\0"s},
        {"pb.encode('PBProto.PBPlayerNumericalData', {yuanbao = 'x'})",
         "test:1: PBProto.PBPlayerNumericalData.yuanbao has to be a number, not a string"},
        {"pb.encode('PBProto.PBPlayerNumericalData', {yuanbao = 3e9})",
         "test:1: PBProto.PBPlayerNumericalData.yuanbao has no room for 3000000000"},
        {"tostring(pb.decode('PBProto.PBMsgLoginDataRequest', pb.encode('PBProto.PBMsgLoginDataRequest', "
         "{gateway_id = bit.bnot(0)})).gateway_id)",
         "4294967295"},
        {"pb.encode('PBProto.PBNone', {})", "test:1: no description set has a record PBProto.PBNone"},
        {"pb.encode('PBProto.PBEntityData', 5)", "test:1: a PBProto.PBEntityData has to be a table, not a number"},
        {"pb.decode('PBProto.PBPlayerNumericalData', '\\8')",
         "test:1: these bytes are no PBProto.PBPlayerNumericalData"},
        {"pb.decode('PBProto.PBPlayerNumericalData', '\\10\\0')",
         "test:1: these bytes are no PBProto.PBPlayerNumericalData"},
        // Fields of a newer server, of all four kinds.
        {"tostring(pb.decode('PBProto.PBPlayerNumericalData', '\\192\\62\\1\\193\\62abcdefgh\\194\\62\\2ab"
         "\\197\\62abcd\\40\\5').cur_exp)",
         "5"},
        {"pb.decode('PBProto.PBPlayerNumericalData')",
         "test:1: invalid arguments to method: pb.decode: takes 2 arguments, not 1"},
        {"pb.load('\\255')", "test:1: these bytes are no description set"},
        {"tostring(require('pb') == require('protobuf_c'))", "true"},
    };
    for (const auto& [expression, wanted] : table)
        EXPECT_EQ(Show(expression), wanted) << expression;
}

/*
 * Checks the codec against exact bytes, against damaged input and against every record that the
 * schema files define. The byte tests spell out tags by hand, where a tag is the field number
 * times eight plus the wire type. The broad tests take their names from AllTypeNames, make records
 * through FindRecordType and NewRecord, and let FillAtRandom fill them.
 */
#include "schema/codec/Codec.h"

#include "schema/protocol/common.pb.h"
#include "schema/protocol/entity.pb.h"
#include "schema/protocol/player.pb.h"
#include "schema/protocol/robot.pb.h"
#include "tests/support/RandomRecord.h"
#include "tests/support/folders/Folders.h"

#include <google/protobuf/text_format.h>
#include <google/protobuf/util/message_differencer.h>
#include <google/protobuf/wrappers.pb.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

using namespace Ombrin;
using namespace std::string_literals;

namespace {

// The full name of every record that the schema files define.
std::vector<std::string> AllTypeNames() {
    std::vector<std::string> names;
    for (const char* folder : {"protocol", "config"}) {
        for (const auto& file : std::filesystem::directory_iterator(SourceFolder() + "/schema/"s + folder)) {
            std::ifstream text(file.path());
            std::string package;
            // Both keywords take eight characters with their space, so "package PBProto;" yields
            // the seven characters from there to the semicolon. The package has to stand before
            // the messages that get it as a prefix. Indented messages do not match, which leaves
            // nested ones out.
            for (std::string line; std::getline(text, line);) {
                if (line.starts_with("package "))
                    package = line.substr(8, line.find(';') - 8);
                else if (line.starts_with("message "))
                    names.push_back(package + "." + line.substr(8, line.find(' ', 8) - 8));
            }
        }
    }
    return names;
}

// Texts with control characters, made readable.
std::string Shown(const std::string& bytes) {
    return testing::PrintToString(bytes);
}

}

TEST(Codec, KeepsRoundNumbersOfEightBytes) {
    // As a double, 5 is 00 00 00 00 00 00 14 40 on the wire: six zero bytes that have to be kept.
    google::protobuf::DoubleValue written, read;
    written.set_value(5);
    ASSERT_TRUE(Decode(Encode(written), read));
    EXPECT_EQ(read.value(), 5);
}

TEST(Codec, WritesOnlyWhatDiffersFromTheDefault) {
    // What counts is the declared default, not zero: yuanbao is left out at -1 and written at 0. A
    // nested record is written even when empty, as 1a 00, and a repeated field keeps its zeros,
    // each element under its own tag. The suffix s is needed where the bytes contain a zero, which
    // would otherwise end the text.
    const struct {
        const char *type, *fields;
        std::string bytes;
    } cases[] = {
        {"PBProto.PBMsgActiveXPRequest", "", ""},
        {"PBProto.PBPlayerNumericalData", "cur_exp: -1 yuanbao: -1", ""},
        {"PBProto.PBPlayerNumericalData", "yuanbao: 0", "\x08\0"s},
        {"PBProto.CfgRobotRecord", "record_id: -1", "\x08\xff\xff\xff\xff\xff\xff\xff\xff\xff\x01"},
        {"PBProto.CfgRobotConfig", "conf_path: '../../../conf' host: '' port: 1", "\x28\x01"},
        {"PBProto.CfgRobotConfig", "record {} count: 100", "\x1a\0"s},
        {"PBProto.CfgRobotConfig", "record { face_id: 0 style: 2 } port: 3", "\x1a\x02\x30\x02\x28\x03"},
        {"Ombrin.Common.Config.CfgSceneSheet", "preload_cinema_id: [0, 5]", "\xa8\x01\0\xa8\x01\x05"s},
    };
    for (const auto& [type, fields, bytes] : cases) {
        const auto record = NewRecord(FindRecordType(type));
        ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(fields, record.get()));
        EXPECT_EQ(Shown(Encode(*record)), Shown(bytes)) << fields;
    }
}

TEST(Codec, RefusesWhatIsNoSoundRecord) {
    EXPECT_TRUE(Decode<PBProto::CfgRobotConfig>("\x1a\x02\x30\x02"));
    EXPECT_FALSE(Decode<PBProto::CfgRobotConfig>("\x1a\x03\x30\x02")) << "cut off";
    EXPECT_FALSE(Decode<PBProto::CfgRobotConfig>("\x0a\x01x")) << "text where a number is declared";
    // Field 6 is a varint, tag 30, but 35 announces four raw bytes. The literal is split because a
    // to d are hexadecimal digits and would be drawn into the escape.
    EXPECT_FALSE(Decode<PBProto::CfgRobotConfig>("\x1a\x05\x35"
                                                 "abcd"))
        << "the same inside a nested record";

    PBProto::CfgRobotConfig record;
    // Field 1 comes first as a sound 5 and then as text, so the refusal strikes when part of the
    // input has been read.
    EXPECT_FALSE(Decode("\x08\x05\x0a\x01x", record));
    EXPECT_EQ(record.count(), 100) << "nothing of a refused record stays";
}

TEST(Codec, KeepsFieldsThatTheRecordDoesNotDeclare) {
    // Field 15 as a number, 14 as a group, then the declared port.
    const std::string bytes = "\x78\x07\x73\x08\x01\x74\x28\x03"s;
    const auto record = Decode<PBProto::CfgRobotConfig>(bytes);
    ASSERT_TRUE(record);
    EXPECT_EQ(record->port(), 3);
    // The declared port moves to the front; the undeclared fields follow in the order in which
    // they came.
    EXPECT_EQ(Shown(Encode(*record)), Shown("\x28\x03\x78\x07\x73\x08\x01\x74"s));
}

TEST(Codec, KeepsNumbersThatTheEnumerationDoesNotList) {
    PBProto::PBEntityData entity;
    entity.set_fly_state(9);
    const auto read = Decode<PBProto::PBEntityData>(Encode(entity));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->fly_state(), 9);
    EXPECT_EQ(read->fight_mode(), PBProto::EFightMode_Peace);
}

TEST(Codec, EveryRecordIsFoundByItsName) {
    const std::vector<std::string> names = AllTypeNames();
    // Without this an empty list, say from a wrong folder, would let the loop pass with nothing
    // checked.
    ASSERT_GT(names.size(), 1000u);
    for (const std::string& name : names)
        EXPECT_TRUE(FindRecordType(name)) << name;
    EXPECT_FALSE(FindRecordType("Ombrin.Common.Config.CfgNobody"));
}

TEST(Codec, EveryRecordSurvivesTheWayThereAndBack) {
    // The seed is fixed, but all records share one generator, so which values a record gets also
    // depends on the order in which the folders list their files.
    std::mt19937 random(1);
    for (const std::string& name : AllTypeNames()) {
        const RecordType* type = FindRecordType(name);
        const auto record = NewRecord(type), read = NewRecord(type);
        FillAtRandom(*record, random);
        const std::string bytes = Encode(*record);
        ASSERT_TRUE(Decode(bytes, *read)) << name;
        // Equivalent takes an unset field for one that holds its default. That is needed here, as
        // FillAtRandom sets defaults and Encode leaves them out.
        EXPECT_TRUE(google::protobuf::util::MessageDifferencer::Equivalent(*record, *read)) << name;
        EXPECT_EQ(Encode(*read), bytes) << name;
    }
}

TEST(Codec, BrokenBytesNeverDoHarm) {
    std::mt19937 random(2);
    PBProto::PBEntityData entity, read;
    // Each entity serves 100 rounds, and each round damages a fresh encoding, so the damage does
    // not add up. Nothing is expected of the result: Decode may accept or refuse, as long as the
    // calls return.
    for (int round = 0; round < 3000; ++round) {
        if (round % 100 == 0) {
            entity.Clear();
            FillAtRandom(entity, random);
        }
        std::string bytes = Encode(entity);
        for (int i = 0; i < 3 && !bytes.empty(); ++i)
            bytes[random() % bytes.size()] = static_cast<char>(random());
        if (Decode(bytes, read))
            Encode(read);
    }
}

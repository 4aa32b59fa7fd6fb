/*
 * Turns protobuf text into pack files in a scratch folder and has the configuration managers load
 * them. The helpers parse and encode the records, write the pack under a fixed name and then call
 * OnInit, so a later call takes the place of the earlier pack.
 */
#pragma once

#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "engine/base/Service.h"
#include "schema/codec/Codec.h"
#include "tests/support/ScratchFolder.h"
#include "tools/config/PackWriter.h"

#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include <fstream>

namespace Ombrin {

// Opens packs that hold just what a test names.
class TestPacks : public testing::Test {
protected:
    // The body of a destructor runs before the members go, so the services end while the scratch
    // folder still exists.
    ~TestPacks() override { engine::EndServices(); }

    template <class T>
    static T Parsed(const std::string& fields) {
        T record;
        // EXPECT and not ASSERT, because ASSERT cannot be used in a function that returns a value.
        // The faulty text is reported and the test goes on with whatever was parsed.
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(fields, &record)) << fields;
        return record;
    }

    // Replaces all named configurations: name and record.
    template <class T>
    void OpenConfig(const std::string& name, const std::string& fields) {
        const std::vector<Tools::NamedConfig> configs{{name, T::descriptor()->full_name(), Encode(Parsed<T>(fields))}};
        Write("xml_config.dat", Tools::WriteXmlPack("xml_config.dat", configs));
        // A failed ASSERT leaves only this helper; the calling test carries on.
        ASSERT_TRUE(Common::XmlCfgManager::GetInstance().OnInit(m_folder.Path()));
    }

    // Replaces all records of the default sheet.
    template <class T>
    void OpenSheet(const std::vector<std::string>& records) {
        Tools::Sheet sheet{std::string(Common::Config::GameConfigConst::IntSheetNameStr), {}};
        for (const std::string& fields : records) {
            const T record = Parsed<T>(fields);
            // The 1 is the type number that the table in the OpenSheets call below maps to T's
            // full name; the two must agree.
            sheet.records.push_back({record.id(), 1, Encode(record)});
        }
        OpenSheets({"sheet_config.dat", {sheet}, {{1, T::descriptor()->full_name()}}});
    }

    void OpenSheets(const Tools::SheetPackContent& content) {
        Write("sheet_config.dat", Tools::WriteSheetPack(content));
        ASSERT_TRUE(Common::SheetCfgManager::GetInstance().OnInit(m_folder.Path()));
    }

    // Without the flush to the disk that the client's own writing does.
    void Write(const std::string& name, const std::string& bytes) {
        // The temporary stream closes at the end of the statement, so the bytes are written out
        // before a manager reads them.
        std::ofstream(m_folder / name, std::ios::binary) << bytes;
    }

    ScratchFolder m_folder;
};

}

#pragma once

#include <fstream>

#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "schema/codec/Codec.h"
#include "tests/support/ScratchFolder.h"
#include "tools/config/PackWriter.h"

#include <google/protobuf/text_format.h>

namespace Ombrin {

// The configuration as a test writes it down, in place of all other. After Open more can be added, and opened again.
// To be made before a world with packages, whose folders are to hold.
//
//     m_config.Named<CfgWingConfig>("wing_config", R"(stand_anim: "stand")");
//     m_config.Sheet<ConfEffect>(R"(id: 5 fx_name: "spark")");
//     m_config.Open();
class ConfigTexts {
public:
    template <class T>
    void Named(const std::string& name, const std::string& fields) {
        m_named.push_back({name, T::descriptor()->full_name(), Encode(Parsed<T>(fields))});
    }
    template <class T>
    void Sheet(const std::string& fields) {
        const std::string type = T::descriptor()->full_name();
        const auto key = static_cast<std::uint16_t>(m_types.try_emplace(type, m_types.size() + 1).first->second);
        const T record = Parsed<T>(fields);
        m_records.push_back({record.id(), key, Encode(record)});
    }
    void Open() {
        Tools::SheetPackContent sheets{"sheet_config.dat", {}, {}};
        sheets.sheets.push_back({std::string(Common::Config::GameConfigConst::IntSheetNameStr), m_records});
        for (const auto& [type, key] : m_types)
            sheets.types.emplace_back(static_cast<std::uint16_t>(key), type);
        std::ofstream(m_folder / "sheet_config.dat", std::ios::binary) << Tools::WriteSheetPack(sheets);
        std::ofstream(m_folder / "xml_config.dat", std::ios::binary) << Tools::WriteXmlPack("xml_config.dat", m_named);
        Common::SheetCfgManager::GetInstance().OnInit(m_folder.Path());
        Common::XmlCfgManager::GetInstance().OnInit(m_folder.Path());
    }

private:
    template <class T>
    static T Parsed(const std::string& fields) {
        T record;
        if (!google::protobuf::TextFormat::ParseFromString(fields, &record))
            throw std::runtime_error("is no record: " + fields);
        return record;
    }

    ScratchFolder m_folder;
    std::vector<Tools::NamedConfig> m_named;
    std::vector<Tools::SheetRecord> m_records;
    std::map<std::string, std::size_t> m_types;
};

}

#pragma once

namespace Ombrin::Common::Config::GameConfigConst {

// The sheet of the records that the client reads, and the one of the coded messages, which scripts read.
inline constexpr std::string_view IntSheetNameStr = "sheet_name_default_key_int";
inline constexpr std::string_view MsgCodeSheetNameStr = "sheet_name_message_code";

inline constexpr std::string_view XmlConfigFileName = "xml_config.dat";
inline constexpr std::string_view SheetConfigFileName = "sheet_config.dat";
inline constexpr std::string_view XmlConfigFileNameZip = "xml_config_dat.zip";
inline constexpr std::string_view SheetConfigFileNameZip = "sheet_config_dat.zip";

// Sheets with this bit in their entry count have no id table.
inline constexpr std::uint32_t NoIdTable = 0x80000000;
inline constexpr std::size_t LongestName = 1024;

}

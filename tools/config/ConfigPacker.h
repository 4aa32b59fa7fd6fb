#pragma once

#include "schema/codec/Records.h"

namespace Ombrin::Tools {

// Builds the configuration packs that a manifest lists, and the archives in which they are delivered, into a folder.
//
//   <ConfigGroups>
//     <XmlConfigGroup group="config_dat/xml_config.dat">
//       <XmlConfig xml_type="Ombrin.Common.Config.CfgXP" path="xml_config/xp_config.txt"/>
//     </XmlConfigGroup>
//     <SheetConfigGroup group="config_dat/sheet_config.dat">
//       <Sheet sheet_name="sheet_name_default_key_int">
//         <SheetConfig sheet_type_id="1" sheet_type="Ombrin.Common.Config.CfgSceneSheet"
//         path="sheet_config/scene.txt"/>
//       </Sheet>
//     </SheetConfigGroup>
//   </ConfigGroups>
//
// A configuration has the name of its file. Scripts find sheet records by `sheet_type_id`: never change one. With
// mul_id="true" an id may carry several records of the type.
//
// Throws a SourceError, which names the file and the line, and then leaves the folder as it was.
void PackConfiguration(const std::string& manifest, const std::string& folder);

// What a manifest lists: files of one record, and sheets of many.
struct ConfigSource {
    std::string file;
    const RecordType* type;
    bool isSheet;
};
std::vector<ConfigSource> ListSources(const std::string& manifest);

}

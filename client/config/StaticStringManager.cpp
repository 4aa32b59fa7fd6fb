#include "client/config/StaticStringManager.h"

#include "client/config/XmlCfgManager.h"
#include "schema/config/static_string.pb.h"

namespace Ombrin::Common {

using namespace Config;

std::string StaticStringManager::GetStaticString(std::int32_t type, std::string_view key) {
    if (key.empty())
        return {};
    // The enumeration's names are those of the configurations.
    const std::string table = EStaticStringType_IsValid(type)
                                  ? EStaticStringType_Name(static_cast<EStaticStringType>(type))
                                  : std::to_string(type);
    const auto* texts = XmlCfgManager::GetInstance().GetXmlConfigByName<CfgStaticString>(table);
    if (!texts)
        return {};
    const CfgStringInfo* text = FindFirst(texts->info(), &CfgStringInfo::key, key);
    return text ? text->value() : std::string(key);
}

}

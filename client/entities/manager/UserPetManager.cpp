#include "client/entities/manager/UserPetManager.h"

#include "client/config/XmlCfgManager.h"

namespace Ombrin {

using Common::Config::CfgPetConfig;

const CfgPetConfig& UserPetManager::petConfig() const {
    const auto* const config = Common::XmlCfgManager::GetInstance().GetXmlConfigByName<CfgPetConfig>("pet_config");
    return config ? *config : CfgPetConfig::default_instance();
}

}

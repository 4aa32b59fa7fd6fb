/*
 * Looks the pet configuration up by its name at each call.
 */
#include "client/entities/manager/UserPetManager.h"

#include "client/config/XmlCfgManager.h"

namespace Ombrin {

using Common::Config::CfgPetConfig;

const CfgPetConfig& UserPetManager::petConfig() const {
    return Common::Configuration<CfgPetConfig>("pet_config");
}

}

#include "client/entities/base/SceneForEntities.h"

#include "client/config/XmlCfgManager.h"
#include "schema/config/fly.pb.h"

namespace Ombrin {

const Common::Config::CfgFlyConfig* SceneForEntities::FlyConfig() {
    return Common::XmlCfgManager::GetInstance().GetXmlConfigByName<Common::Config::CfgFlyConfig>("fly_config");
}

}

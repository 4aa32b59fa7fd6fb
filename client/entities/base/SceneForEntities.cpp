/*
 * Looks up the flight configuration and makes the default AI controller, which owns a new
 * LedCharacter built around the given character.
 */
#include "client/entities/base/SceneForEntities.h"

#include "client/config/XmlCfgManager.h"
#include "client/entities/kinds/LedCharacter.h"
#include "schema/config/fly.pb.h"

namespace Ombrin {

const Common::Config::CfgFlyConfig* SceneForEntities::FlyConfig() {
    return Common::XmlCfgManager::GetInstance().GetXmlConfigByName<Common::Config::CfgFlyConfig>("fly_config");
}

std::unique_ptr<AIController> SceneForEntities::MakeController(CharacterEntity& entity) {
    return std::make_unique<AIController>(std::make_unique<LedCharacter>(entity));
}

}

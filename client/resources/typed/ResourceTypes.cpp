/*
 * Registers the effect components and the sprite atlas with the engine's type list.
 */
#include "client/resources/typed/ResourceTypes.h"

#include "client/resources/typed/FxSetting.h"
#include "client/resources/typed/SpriteAtlas.h"

namespace Ombrin {

void AddResourceTypes() {
    engine::Types::Add<Common::FxSetting, Common::FxVisable, Common::Resource::SpriteAtlas>();
}

}

#include "client/entities/kinds/UserEntity.h"

#include "client/core/utilities/LayerUtils.h"

namespace Ombrin {

int UserEntity::layerMask() const {
    return LayerUtils::UserLayer;
}

}

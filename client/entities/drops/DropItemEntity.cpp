#include "client/entities/drops/DropItemEntity.h"

#include "client/core/utilities/LayerUtils.h"

namespace Ombrin {

int DropItemEntity::layerMask() const {
    return LayerUtils::DefaultLayer;
}

}

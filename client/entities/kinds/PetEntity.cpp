#include "client/entities/kinds/PetEntity.h"

#include "client/core/utilities/LayerUtils.h"

namespace Ombrin {

int PetEntity::layerMask() const {
    return LayerUtils::PlayerLayer;
}

}

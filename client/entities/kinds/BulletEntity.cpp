#include "client/entities/kinds/BulletEntity.h"

#include "client/core/utilities/LayerUtils.h"

namespace Ombrin {

int BulletEntity::layerMask() const {
    return LayerUtils::MonsterLayer;
}

void BulletEntity::OnDestroy() {}

}

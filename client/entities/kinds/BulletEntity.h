#pragma once

#include "client/entities/kinds/CharacterEntity.h"

namespace Ombrin {

// Something that flies at a target. The server moves it.
class BulletEntity : public CharacterEntity {
public:
    EEntityType entityType() const override { return EEntityType::Bullet; }
    int layerMask() const override;
    // The server says that it has hit. It stays until it is removed.
    void OnDestroy();
};

}

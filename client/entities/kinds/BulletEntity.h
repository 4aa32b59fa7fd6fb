#pragma once

#include "client/entities/kinds/CharacterEntity.h"

namespace Ombrin {

namespace Common::Config {
class CfgBulletClientInfo;
}

// Something that flies at a target. The server moves it.
class BulletEntity : public CharacterEntity {
public:
    EEntityType entityType() const override { return EEntityType::Bullet; }
    int layerMask() const override;
    void OnUpdate(double time, float deltaTime) override;
    // The server says that it has hit. It stays until it is removed.
    void OnDestroy();

protected:
    bool BuildEntity() override;

private:
    // None without a record of how it looks.
    const Common::Config::CfgBulletClientInfo* Looks() const;
};

}

#pragma once

#include "client/characters/actors/ActorInstance.h"
#include "client/characters/shadows/SimpleShadow.h"
#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

// The round shadow under a character, or under the mount that carries it.
class ShadowModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    void OnUpdate(float deltaTime) override;
    void Clear() override;

private:
    // Whoever it lies under now; none where there is no shadow.
    engine::Ref<Common::ActorInstance> Thrower() const;

    engine::Ref<Common::ActorInstance> m_thrower;
    std::optional<SimpleShadow> m_projectorShadow;
};

}

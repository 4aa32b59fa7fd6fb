#pragma once

#include "client/characters/shadows/SimpleShadow.h"
#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

// The round shadow under a character.
class ShadowModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    // Under the body that it has now.
    void Init();
    void OnUpdate();
    void Dispose();

private:
    std::optional<SimpleShadow> m_ProjectorShadow;
};

}

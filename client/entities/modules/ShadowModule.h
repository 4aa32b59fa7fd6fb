#pragma once

#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

// The round shadow under a character.
class ShadowModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    void Init() {}
    void OnUpdate() {}
    void Dispose() {}
};

}

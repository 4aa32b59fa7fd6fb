#pragma once

#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

// The effect of how active a player is.
class HuoyueduModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    std::int32_t huoyueduID() const { return 0; }
    void ChangeHuoyueduFxID(std::int32_t /*huoyueduId*/, bool /*force*/) {}
};

// The effect of a player's sword spirit.
class JianpoModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    std::int32_t jianpoID() const { return 0; }
    void ChangeJianpoFxID(std::int32_t /*jianpoId*/) {}
};

}

#pragma once

#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

// The effect of how active a player is.
class HuoyueduModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    std::int32_t huoyueduID() const { return m_id; }
    // With `force` the effect begins anew.
    void ChangeHuoyueduFxID(std::int32_t huoyueduId);
    void Clear() override;

private:
    std::int32_t m_id = 0, m_fxID = 0;
};

// The effect of a player's sword spirit.
class JianpoModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    std::int32_t jianpoID() const { return m_id; }
    void ChangeJianpoFxID(std::int32_t jianpoId);
    void Clear() override;

private:
    std::int32_t m_id = 0, m_fxID = 0;
};

}

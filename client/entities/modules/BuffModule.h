#pragma once

#include "client/entities/modules/BaseEntityModule.h"
#include "engine/base/Setting.h"

namespace PBProto {
class PBBuffList;
}

namespace Ombrin {

// What lasts for a while on a character, and what it forbids.
class BuffModule : public BaseEntityModule {
public:
    static inline engine::Setting<int> s_stateBuffType{4};
    static inline engine::Setting<bool> s_CheckState{true};

    using BaseEntityModule::BaseEntityModule;

    void InitBuffByList(const PBProto::PBBuffList& /*buffs*/) {}
    // The server's list of the effects in force.
    void InitBuffEffects(const std::vector<std::int32_t>& /*effects*/) {}
    void OnUpdate() {}

    bool IsCanMove() const { return true; }
    bool IsCanRotation() const { return true; }
    bool IsCanAttacked() const { return true; }

    // The character's size, by its buffs.
    void ActionBuffScale() {}
    // Out of sight, and back.
    void ClearAllBuffAfx() {}
    void InitAllBuffAfx() {}
};

}

#pragma once

#include "client/core/base/BaseManager.h"
#include "schema/config/pet.pb.h"

namespace Ombrin {

// The player's pet.
class UserPetManager : public Singleton<UserPetManager> {
public:
    // 0 without one.
    std::int32_t m_UserPetEntityID = 0;

    // The configuration "pet_config"; all its numbers are 0 without one.
    const Common::Config::CfgPetConfig& petConfig() const;

    // 0 switches its behaviour off.
    int aiState() const { return m_aiState; }
    void SetAIState(int state) { m_aiState = state; }

    void Clear() override { m_UserPetEntityID = 0; }

private:
    int m_aiState = 1;
};

}

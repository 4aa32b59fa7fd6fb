#pragma once

#include "client/core/neighbours/CharacterServices.h"

namespace Ombrin {

// What the core and the resources ask of figures and effects.
class CharactersForCore : public CharacterServices {
public:
    void PreloadFx(const std::string& key, EFxResPreloadType type) override;
    void RemovePreloadFx() override;
    bool IsPreloadedFx(const std::string& key) override;
    std::optional<int> FxTemplateLevel() override;

    bool CreateRoleInstance(const RoleModelWish& wish) override;
    bool HasRoleInstance() override;
    void InitRoleAniFsm(int stateMachineId) override;
    void InitRoleDongbuAniFsm(int stateMachineId, const std::string& fileId) override;
};

}

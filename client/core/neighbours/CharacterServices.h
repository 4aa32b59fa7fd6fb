#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace PBProto {
class PBRoleFashionShow;
}

namespace Ombrin {

enum class EFxResPreloadType { EFxResPreload_Always, EFxResPreload_External, EFxResPreload_Default };

// The role on the creation and the selection screen.
struct RoleModelWish {
    std::int32_t weaponId = 0;
    int style = 0;
    int gender = 0;
    std::int32_t wingId = 0;
    const PBProto::PBRoleFashionShow* fashion = nullptr;
};

class CharacterServices : public Neighbour<CharacterServices> {
public:
    // Effects.
    virtual void PreloadFx(const std::string& /*key*/, EFxResPreloadType) {}
    virtual void RemovePreloadFx() {}
    virtual bool IsPreloadedFx(const std::string& /*key*/) { return false; }
    // What new effects show; none while each of them is told when it starts.
    virtual std::optional<int> FxTemplateLevel() { return {}; }

    // The model on the role screens.
    // False when no model can be made.
    virtual bool CreateRoleInstance(const RoleModelWish&) { return false; }
    virtual bool HasRoleInstance() { return false; }
    virtual void InitRoleAniFsm(int /*stateMachineId*/) {}
    // With a downloaded motion-capture file.
    virtual void InitRoleDongbuAniFsm(int /*stateMachineId*/, const std::string& /*fileId*/) {}
};

}

#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace PBProto {
class PBRoleFashionShow;
}

namespace Ombrin {

enum class EFxResPreloadType { EFxResPreload_Always, EFxResPreload_External, EFxResPreload_Default };

// What the device's level decides about the start.
struct AdapterFacts {
    std::string hardwareLevel;
    int specialId = 0;
    int defaultResolution = 0;
    int specialFxLevel = 0;
    bool preloadXml = false;
    bool preloadSheet = false;
    // None without a fixed adapter setting.
    std::optional<bool> stopLoginVideoInBackground;
};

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
    // Computes the device's level and applies its settings.
    virtual void InitAdapter() {}
    virtual AdapterFacts Adapter() { return {}; }
    virtual void ApplyFirstResolution() {}
    virtual void InitSystemSettings() {}
    virtual void ShowShadows(bool /*show*/) {}

    // Effects.
    virtual void UpdateDisabledFx() {}
    virtual void SetFxLevel(int /*level*/) {}
    virtual void PreloadFx(const std::string& /*key*/, EFxResPreloadType) {}
    virtual void RemovePreloadFx() {}
    virtual bool IsPreloadedFx(const std::string& /*key*/) { return false; }
    // What new effects show; none while each of them is told when it starts.
    virtual std::optional<int> FxTemplateLevel() { return {}; }

    // The model on the role screens.
    virtual void ClearCreateRole() {}
    virtual void ClearOldRoleInstance() {}
    // False when no model can be made.
    virtual bool CreateRoleInstance(const RoleModelWish&) { return false; }
    virtual bool HasRoleInstance() { return false; }
    virtual void InitRoleAniFsm(int /*stateMachineId*/) {}
    // With a downloaded motion-capture file.
    virtual void InitRoleDongbuAniFsm(int /*stateMachineId*/, const std::string& /*fileId*/) {}
    virtual void ClearWings() {}
};

}

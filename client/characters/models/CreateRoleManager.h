#pragma once

#include "client/characters/actors/CharacterInstance.h"
#include "client/core/base/SingleManager.h"
#include "schema/config/create_player.pb.h"
#include "schema/protocol/fashion.pb.h"

namespace Ombrin::Common {

struct RoleManner {
    bool canRotate = false;
    bool replacesOld = false;
    // On the selection's turntable.
    bool isSelected = false;
};

// The one model on the role screens: a style that can be chosen for a new role, or a role as it is.
class CreateRoleManager : public BaseSingle<CreateRoleManager> {
    using Model = engine::Ref<CharacterInstance>;

public:
    // Degrees for each unit that a finger moves.
    static constexpr float ROLE_ROTATION_SPEED = 0.6f;

    void OnInit() override { isInited = true; }
    // Ends what is shown around the model. The next CreateRoleInstance builds it anew.
    void Clear() override;
    void ClearOldInstance();

    // Absent when the configuration lacks something for it. Scripts hear that it was made, and of its end once the
    // style's time is over.
    Model CreateChuangjueInstance(std::int32_t occu, std::int32_t gender, std::int32_t style_id);
    // The present one stays when weapon and occupation are the same and no fashions are given.
    Model CreateRoleInstance(std::int32_t weaponId, std::int32_t style, const PBProto::PBRoleFashionShow* fashions,
                             RoleManner manner, std::vector<std::string>& miniResList);
    const Model& RoleInstance() const { return m_roleInstance; }

    void RotationRole(engine::Vector3 dir);
    void SetRoleActive(bool active);
    void ShowAnim(std::int32_t anim_id);
    void ClearSimpleAniFsm();

private:
    void CreatePanelRoleLoadedCallback(bool success);
    engine::Task EndAfter(float seconds);
    void LoadCameraEffect(const std::string& camera_name);
    void RemoveCameraEffect();

    std::int32_t m_weaponId = -1;
    std::int32_t m_style = -1;
    Model m_roleInstance;
    const Config::CfgCreatePlayerStyleInfo* m_cfgCreatePlayerStyleInfo = nullptr;
    engine::Ref<engine::Object> m_cameraEffectObj;
    engine::TaskHandle m_end;
};

}

#pragma once

#include "client/entities/kinds/PlayerCopies.h"
#include "client/ui/game/figures/ModelPlace.h"
#include "client/ui/game/figures/PanelFigure.h"
#include "client/world/camera/SimpleCamera.h"
#include "engine/render/Camera.h"

namespace Ombrin {

// Where the player tries on what he could wear: on a copy of himself, with a pet beside it if he likes. They stand on a
// stage of their own, "ui_root" with "player", "pet" and "Camera"; or in the game world in his place, and the camera
// "scene_root/SceneCamera" goes around them. At most one copy and one pet are there; whoever is not, ignores
// everything.
class UIWardrobeSceneBg : public engine::Component {
    template <class T>
    using Ref = engine::Ref<T>;
    using Vector3 = engine::Vector3;

public:
    struct Look {
        std::int32_t godWeapon = 0, fashion = 0;
        // Of these, 0 and less stand for none.
        std::int32_t wing = 0, fabao = 0, qihai = 0, jianpo = 0, lianpu = 0;
    };

    void InitScene(bool isRealScene);
    // Takes a light of the level with it, by its path there. Without one a light of its own shines.
    void InitLight(const std::string& path);
    // None outside the world.
    const Ref<SimpleCamera>& Orbit() const { return m_orbit; }

    // Of the player, or of somebody with another occupation.
    void CreatePlayerEntity(const Look& look);
    void CreatePlayerEntityByOcc(const Look& look, std::int32_t occ);
    void ReleasePlayerEntity();
    // It can be dressed and moved like any player.
    WardrobePlayerEntity* Copy() const { return m_copy.Get(); }
    void CreatePetInstance(std::int32_t petID, std::int32_t afxID);
    void ReleasePetInstance() { m_pet.Clear(); }
    const ModelPlace::Figure& Pet() const { return m_pet.Get(); }

    void OnWardrobeMountChange(std::int32_t mountID, bool silence);
    void SetPlayerActive(bool isActive);
    // From where it stands. Who rides goes and turns with his mount.
    void SetPlayerOffset(Vector3 offset);
    void SetPlayerForward(Vector3 angles);
    // Fingers turn them.
    void SetPlayerRotate(const PanelFigure::Bound& bound);
    void SetPetRotate(const PanelFigure::Bound& bound);
    // On the stage: how it is seen.
    void SetCameraParam(std::int32_t cameraID, std::int32_t occu);

    void Created() override;
    void Disabled() override;
    void Destroyed() override;

private:
    void Dress(BaseEntity* copy, const Look& look);
    void PlaceCopy();
    void PutOnStand();
    void TakeOverView();
    void ResetPivot();

    Ref<engine::Object> m_stage, m_world, m_ownLight, m_light, m_pivot;
    Ref<engine::Transform> m_playerStand, m_petStand;
    Ref<engine::Camera> m_camera;
    Ref<SimpleCamera> m_orbit;
    Ref<WardrobePlayerEntity> m_copy;
    ModelPlace m_pet;
    bool m_isRealScene = false;
};

}

#pragma once

#include "client/ui/framework/panels/UISceneBase.h"
#include "client/ui/framework/widgets/effects/UIFxController.h"
#include "client/ui/game/figures/ModelPlace.h"
#include "client/ui/game/scenes/SceneGuest.h"
#include "engine/render/Camera.h"

namespace Ombrin {

// A stage for one figure, which may ride there. It has these children, and does without those that it lacks: "instance"
// for the figure, with a mirror "mirror_1" below it, "Camera", and "effect" for what is played around it.
class UISceneBg final : public UISceneBase, public SceneGuest {
public:
    const Actor& GetEntityObj() const { return m_model.Get(); }
    void ShowActiveEffect(const std::string& effect);
    // Mount 0, or one without a record, is none.
    void SetPlayerMountId(std::int32_t mount_id, engine::Vector3 localPos, engine::Vector3 localEuler);
    void SetPlayerMountAni(const std::string& ani);

    void AttachParentNode(const Actor& figure, const Packages& miniResList) override;
    void SetInstancePos(const Common::Config::CfgUISceneCameraInfo& cameraParams) override;
    void DestroyEntityObj() override;
    void InstanceAnim(bool effectStatue, const std::string& anim) override;
    void PlayInstanceAnim(const std::string& anim) override;
    void SetWeaponGray(float gray) override;
    void SetMirrorStatus(bool showactive) override;
    void PlayAddFxByAnimationID4ActorByID(int fxID, bool play_audio) override;
    void PanelsClosed() override { DestroyEntityObj(); }
    void Destroyed() override { DestroyEntityObj(); }
    static void Fields(engine::FieldList& fields);

protected:
    void OnStart() override;

private:
    void ClearMount();

    // Where the stage moves by itself: it begins in its first pose.
    engine::Ref<engine::Animator> m_AnimatorUpdate;
    engine::Ref<engine::Transform> m_node, m_mirror;
    engine::Ref<engine::Camera> m_camera;
    engine::Ref<UIFxController> m_effect;
    ModelPlace m_model, m_mount;
};

// A stage for several figures: each object with "instance" in its name is a place, in the order of the tree.
class UIMultipleSceneBg final : public UISceneBase {
public:
    Actor GetEntityObj(int index) const { return m_places.At(index); }

    void AttachParentNodeByIndex(const Actor& figure, int index, const Packages& miniResList) override;
    // Moves the place that was filled last.
    void SetInstancePos(const Common::Config::CfgUISceneCameraInfo& cameraParams) override;
    void DestroyEntityObj() override { m_places.Clear(); }
    void DestroyEntityObjByIndex(int index) override { m_places.Clear(index); }
    void Destroyed() override { m_places.Clear(); }

protected:
    void OnStart() override;

private:
    void FindPlaces(engine::Transform& below);

    ModelPlaces m_places;
    int m_curIndex = -1;
};

}

#pragma once

#include "client/core/neighbours/Neighbour.h"
#include "client/world/camera/CameraShake.h"
#include "client/world/ways/AIController.h"

namespace Ombrin {

namespace Common::Config {
class CfgFlyConfig;
}

class BaseEntity;
class CharacterEntity;

// What a scene allows in a fight.
struct SceneFightRules {
    // An EHangupType: who fights by himself roams the whole scene, or keeps to the place where he began.
    int hangupType = 1;
    // A CfgTargetSortSetting.
    std::int32_t targetSortId = 0;
    bool forbidsSkills = false, forbidsPetSkills = false, forbidsXp = false, closesAutoFight = false;
    bool allowsGathering = true;
    // Who is attacked by another player turns on him by himself.
    bool enablesFightBack = false;
};

// All that entities ask of the scene around them, of its camera and of its rules. Without a scene each answer is that
// of an empty one.
class SceneForEntities : public Neighbour<SceneForEntities> {
    using Vector3 = engine::Vector3;

public:
    // The configuration "fly_config"; none without one.
    static const Common::Config::CfgFlyConfig* FlyConfig();

    virtual bool IsLoading() { return false; }
    virtual int SceneType() { return 1; }
    virtual int MapType() { return 0; }
    // Shown entities are nearer than the first; beyond both together they turn fake. 0 leaves it to the settings.
    virtual float ShowDistance() { return 0; }
    virtual float DeltaDistance() { return 0; }
    // Between these one may fly; a minimum of -1 is none.
    virtual float FlyHeightMax() { return 0; }
    virtual float FlyHeightMin() { return 0; }
    virtual bool IsSwimming() { return false; }

    virtual SceneFightRules FightRules() { return {}; }

    // For who may go on these areas of the navigation mesh.
    virtual bool IsBlock(Vector3 /*position*/, std::uint32_t /*areas*/) { return false; }
    // The nearest place where they may; the place itself where there is none.
    virtual Vector3 NearbyPassablePosition(Vector3 position, std::uint32_t /*areas*/) { return position; }
    // From there to a target that they can't reach: along the edge, as far as it goes.
    virtual Vector3 MoveEdge(std::uint32_t /*areas*/, Vector3 /*position*/, Vector3 target, Vector3 /*forward*/) {
        return target;
    }
    // A creature stands in the others' way.
    virtual void AddDynamicBlock(BaseEntity& /*creature*/) {}
    virtual void DelDynamicBlock(BaseEntity& /*creature*/) {}
    // The scene keeps the place of the player's character.
    virtual void SetUserPosition(Vector3 /*position*/) {}

    virtual void LoadScene(std::int32_t /*sceneId*/, Vector3 /*position*/, Vector3 /*lastPosition*/) {}
    virtual void SetCurrentLine(std::int32_t /*line*/) {}
    // The objects of the scene that have this name.
    virtual void DisableObjs(const std::string& /*name*/, bool /*disable*/) {}
    virtual void PlayCinemaNotice(std::int32_t /*id*/, const std::string& /*param*/) {}
    virtual void OnFlyDungeonStateChange(bool /*state*/) {}
    // The stick does not move the player's character here.
    virtual bool IsJoystickForbidden() { return false; }
    virtual bool IsCutscenePlaying() { return false; }
    // Who leads a character along its ways: the player's own, or his pet.
    virtual std::unique_ptr<AIController> MakeController(CharacterEntity& entity);

    // It follows this body, so high over its feet.
    virtual void FollowWithCamera(const engine::Ref<engine::Transform>& /*body*/, float /*height*/) {}
    virtual void BreakCameraFollow() {}
    virtual void ChangeFlyState(bool /*isFly*/, bool /*isSmooth*/) {}
    virtual bool IsCameraLocked() { return false; }
    // Where the settings allow it.
    virtual void BeginMotionBlur(float /*amount*/) {}
    virtual void StopMotionBlur() {}
    virtual void SetCameraState(const std::string& /*state*/, bool /*isForceMove*/) {}
    // None without a camera.
    virtual std::optional<Vector3> CameraForward() { return {}; }
    // Another camera in place of the game's, on the player's body, his mount or his feet.
    virtual void BeginXpTran(const std::string& /*camera*/, int /*attachType*/) {}
    virtual void EndXpTran() {}
    virtual void SetFixedViewDistance(float /*distance*/) {}
    // One for each axis, or none.
    virtual void ShakeCamera(const std::array<std::optional<CameraShakeData>, 3>& /*shakes*/) {}
    // Of the player's character: 0 and less for none, above it better.
    virtual void SetRuntimeShadow(int /*level*/) {}
    // The counter of blows on the screen begins anew.
    virtual void ClearAttackCount() {}
    // Where the head of an entity without such a bone is, over its feet.
    virtual float DefaultHeadHeight() { return 2; }
};

}

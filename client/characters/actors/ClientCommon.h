#pragma once

#include "client/characters/actors/ActorInstance.h"

namespace Ombrin {

// How an effect keeps to the body that it belongs to.
enum class EAttachModeType {
    // Once, at its feet.
    EAttachMode_Spawn,
    // Hangs on a bone.
    EAttachMode_UserBone,
    // Comes along with a bone, but does not turn with it.
    EAttachMode_Follow,
    // Hangs on one of the weapons' bones.
    EAttachMode_AttachWeapon,
    // Once, at a bone.
    EAttachMode_BoneUnFollow,
    EAttachMode_UserBone2,
    // Comes along with the entity's place by the rules of the game.
    EAttachMode_LogicSpawn,
    EAttachMode_None,
};

namespace Common {

// What effects and skills have in common.
class ClientCommon {
    using Vector3 = engine::Vector3;

public:
    static constexpr float C_CONTINUE_INTERVAL_TIME = 2;
    static constexpr int INVALID_SKILL_ID = 0;
    static constexpr int INVALID_SKILL_STAGE = -1;
    static constexpr float Default_FlySpeed = 15;
    static constexpr std::int64_t INVALID_ANIMATIONID = -1;

    // Puts an object where an effect of this mode belongs. The rotation is for those at its feet.
    static void Attach(const engine::Ref<ActorInstance>& actor, const engine::Ref<engine::Transform>& attachTran,
                       EAttachModeType attachMode, EBoneType bone, Vector3 offset,
                       engine::Quaternion rotation = engine::NoRotation);

    // The server counts in hundredths.
    static float ConvertServerPosToClient(std::int32_t x) { return static_cast<float>(x) * 0.01f; }
    static float GetDistance(Vector3 pos1, Vector3 pos2, bool is3D);
    // From one entity to the other over the ground; 0 when one is missing, or without a speed.
    static float ComputeFlyTime(std::int32_t srcID, std::int32_t targetID, float flySpeed = Default_FlySpeed);
};

}

}

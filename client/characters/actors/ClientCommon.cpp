/*
 * Places effect objects relative to an actor, and measures distances and flight times between
 * entities. Attach either sets a position once per call or hands the object to the actor, which
 * hangs it on a bone. Nothing is kept between calls, so in a mode that follows, the caller has to
 * come back whenever the bone has moved.
 */
#include "client/characters/actors/ClientCommon.h"

#include "client/characters/base/AnimatedEntity.h"

namespace Ombrin::Common {

using engine::Ref;
using engine::Transform;
using engine::Vector3;

namespace {

// The offset is added as it stands: the bone's rotation does not turn it, and the object keeps its
// own rotation.
void PutAt(const Transform& bone, Transform& object, Vector3 offset) {
    object.SetPosition(bone.Position() + offset);
}

}

void ClientCommon::Attach(const Ref<ActorInstance>& actor, const Ref<Transform>& attachTran, EAttachModeType attachMode,
                          EBoneType bone, Vector3 offset, engine::Quaternion rotation) {
    using enum EAttachModeType;
    if (!attachTran || !actor)
        return;
    const Vector3 knockedUp(0, actor->m_JiFeiHeight, 0);
    switch (attachMode) {
    case EAttachMode_Spawn:
        PutAt(actor->GetTransform(), *attachTran, offset);
        attachTran->SetRotation(rotation);
        break;
    case EAttachMode_Follow:
        // With the default bone the height is taken off again: at a height of 2 and an offset of
        // 0.5 upwards, the object ends 1.5 below the position it is measured from.
        PutAt(*actor->GetBoneOrSelf(bone), *attachTran, bone == EBoneType::Default ? offset - knockedUp : offset);
        break;
    case EAttachMode_BoneUnFollow:
        PutAt(*actor->GetBoneOrSelf(bone), *attachTran, offset);
        break;
    case EAttachMode_AttachWeapon:
        if (bone != EBoneType::LeftWeapon && bone != EBoneType::RightWeapon) {
            engine::LogWarning("boneError : {0}", CharacterBoneInfo::NameOf(bone));
            break;
        }
        [[fallthrough]];
    case EAttachMode_UserBone:
        actor->AttachObjcetByBoneIndex(attachTran, bone, offset);
        break;
    case EAttachMode_LogicSpawn:
        if (const Ref<AnimatedEntity> entity = AnimatedEntities::Get().Find(actor->m_EntityID))
            attachTran->SetPosition(entity->LogicPosition() + offset - knockedUp);
        break;
    case EAttachMode_UserBone2:
    case EAttachMode_None:
        break;
    }
}

float ClientCommon::GetDistance(Vector3 pos1, Vector3 pos2, bool is3D) {
    // The positions are copies, so the caller's heights stay. Without height, (0, 5, 0) and (3, 9,
    // 4) are 5 apart.
    if (!is3D)
        pos1.y = pos2.y = 0;
    return engine::Distance(pos1, pos2);
}

float ClientCommon::ComputeFlyTime(std::int32_t srcID, std::int32_t targetID, float flySpeed) {
    const Ref<AnimatedEntity> source = AnimatedEntities::Get().Find(srcID);
    const Ref<AnimatedEntity> target = AnimatedEntities::Get().Find(targetID);
    if (flySpeed <= 0 || !source || !target)
        return 0;
    return GetDistance(source->LogicPosition(), target->LogicPosition(), false) / flySpeed;
}

}

// What hangs on a body, and how it gets there.
#include "client/characters/actors/ActorManager.h"

#include "schema/codec/Records.h"

namespace Ombrin::Common {

using engine::Ref;
using engine::Transform;
using engine::Vector3;
using enum EActorResLoadType;

namespace {

// In the world's directions, or in the bone's own.
enum class OffsetIn { World, Bone };

// Both ways the object turns with the bone from now on; only the starting offset differs. With a
// bone turned by 90 degrees and an offset of (1, 0, 0), World puts the object one unit along the
// world's x axis, Bone one unit along the bone's turned x axis.
void HangOn(const Ref<Transform>& object, Transform& bone, Vector3 offset, OffsetIn space) {
    object->SetParent(&bone, engine::Keep::LocalPlace);
    object->SetLocalPlace(offset, engine::NoRotation);
    if (space == OffsetIn::World)
        object->SetPosition(bone.Position() + offset);
}

}

void ActorInstance::ClearActorAllFx() {
    // Dropped first, so effects that still wait for a fake body to become real never begin.
    becomesReal.Clear();
    losesEffects.Raise(*this);
    for (const Ref<ActorInstance>& attached : m_attachingInstanceList) {
        if (attached)
            attached->losesEffects.Raise(*attached);
    }
}

bool ActorInstance::AttachActorInstance(const Ref<ActorInstance>& attachInstance, const std::string& attachedBone,
                                        const ActorJoint& joint) {
    if (!attachInstance)
        return false;
    // Owned from here on, whatever is returned, so UnattachAll also removes a body whose wait has
    // not ended or whose carrier failed to load.
    m_attachingInstanceList.push_back(attachInstance);
    if (!joint.bone.empty())
        attachInstance->SelfOffsetByBoneName(joint.bone);
    if (m_actorResLoadType == EActorResLoad_Failed)
        return false;
    const Ref<Transform> attached = attachInstance->GetTransform();
    if (m_actorObj && m_actorResLoadType == EActorResLoad_Success) {
        HangOn(attached, *GetBoneByName(attachedBone), joint.offset, OffsetIn::Bone);
        return true;
    }
    m_waitAttachObjectList.push_back({attached, attachedBone, joint.offset});
    // Only a stopgap: the queued entry places it again, in the bone's axes, once
    // ProcessWaitAttachObject runs.
    if (joint.isImmediate)
        HangOn(attached, GetTransform(), joint.offset, OffsetIn::World);
    else
        HangOn(attached, ActorManager::GetInstance().attachCacheTran(), joint.offset, OffsetIn::Bone);
    return false;
}

bool ActorInstance::AttachObjcetByBoneIndex(const Ref<Transform>& attachTrans, EBoneType bone, Vector3 offset) {
    constexpr EBoneType Feet = EBoneType::Default;
    if (!attachTrans)
        return false;
    if (m_actorObj && m_actorResLoadType != EActorResLoad_None) {
        HangOn(attachTrans, *GetBoneOrSelf(bone), offset, OffsetIn::World);
        return true;
    }
    m_waitAttachObjectList.push_back({attachTrans, bone, offset});
    // What is at the feet is in sight meanwhile. A model that is about to go would leave it behind.
    if (bone == Feet)
        HangOn(attachTrans, GetTransform(), offset, OffsetIn::World);
    else
        HangOn(attachTrans, ActorManager::GetInstance().attachCacheTran(), Vector3(0), OffsetIn::Bone);
    return bone == Feet;
}

void ActorInstance::ProcessWaitAttachObject() {
    // Must come first: it turns the model, and offsets in the world's axes would be turned along
    // if the objects hung there already.
    StandOnAnchor();
    for (const auto& [object, bone, offset] : std::exchange(m_waitAttachObjectList, {})) {
        if (!object)
            continue;
        // The kind of key decides the axes: names come from AttachActorInstance, indices from
        // AttachObjcetByBoneIndex, and each must land as it would have with the model present.
        if (const auto* const name = std::get_if<std::string>(&bone))
            HangOn(object, *GetBoneByName(*name), offset, OffsetIn::Bone);
        else
            HangOn(object, *GetBoneOrSelf(std::get<EBoneType>(bone)), offset, OffsetIn::World);
    }
}

bool ActorInstance::RemoveWaitProcessObject(const Ref<Transform>& attachTrans) {
    const auto found = std::ranges::find(m_waitAttachObjectList, attachTrans, &WaitAttachObject::object);
    // A null argument could match an entry whose object has died, so it is refused whatever the
    // search found.
    if (!attachTrans || found == m_waitAttachObjectList.end())
        return false;
    m_waitAttachObjectList.erase(found);
    return true;
}

bool ActorInstance::UnattachInstance(const Ref<ActorInstance>& attachInstance) {
    if (!attachInstance)
        return false;
    const auto found = std::ranges::find(m_attachingInstanceList, attachInstance);
    if (found != m_attachingInstanceList.end())
        m_attachingInstanceList.erase(found);
    // Otherwise a model that comes later would pull the body back onto its bone.
    RemoveWaitProcessObject(attachInstance->GetTransform());
    // Before AddToRoot, which keeps the holder's scale as it finds it; here that is 1 again.
    attachInstance->Reset();
    ActorManager::GetInstance().AddToRoot(attachInstance);
    return true;
}

void ActorInstance::UnattachAll() {
    // The list is emptied before the first removal, so the loop runs over its own copy. Waiting
    // objects that are not bodies are merely forgotten below, not destroyed.
    for (const Ref<ActorInstance>& attached : std::exchange(m_attachingInstanceList, {}))
        ActorManager::GetInstance().RemoveActorInstance(attached);
    m_waitAttachObjectList.clear();
}

bool ActorInstance::IsInstanceAttach(const Ref<ActorInstance>& actor) const {
    return actor && Contains(m_attachingInstanceList, actor);
}

bool ActorInstance::SelfOffsetByBoneName(const std::string& boneName) {
    if (boneName.empty())
        return false;
    // Remembered even without a model; ProcessWaitAttachObject applies it when one is there.
    m_anchor = boneName;
    return StandOnAnchor();
}

bool ActorInstance::SelfOffsetByBoneIndex(EBoneType bone) {
    m_anchor = bone;
    return StandOnAnchor();
}

bool ActorInstance::StandOnAnchor() {
    if (!m_anchor || !m_actorObj)
        return false;
    const auto* const name = std::get_if<std::string>(&*m_anchor);
    const Ref<Transform> bone = name ? GetBoneByName(*name) : GetBoneOrSelf(std::get<EBoneType>(*m_anchor));
    Transform& model = m_actorObj->GetTransform();
    const Transform& holder = GetTransform();
    // The turn below holds only if the model starts out aligned with its holder, so an earlier
    // anchoring is undone first. The scale stays, as the bone's distance depends on it.
    model.SetLocalPlace(Vector3(0), engine::NoRotation, model.LocalScale());
    // With holder turn H and bone turn B = H * b, the model gets H * Inverse(B) * H, and the bone
    // ends at H * Inverse(B) * H * b = H.
    model.SetRotation(holder.Rotation() * engine::Inverse(bone->Rotation()) * holder.Rotation());
    // Read after the turn, which has moved the bone. A bone at (0, 1.5, 0) in the holder puts the
    // model at (0, -1.5, 0). If the holder stands in for a missing bone, the model stays straight
    // at the origin.
    model.SetLocalPosition(-holder.ToLocal(bone->Position()));
    return true;
}

}

// What hangs on a body, and how it gets there.
#include "client/characters/actors/ActorManager.h"

namespace Ombrin::Common {

using engine::Ref;
using engine::Transform;
using engine::Vector3;
using enum EActorResLoadType;

namespace {

// In the world's directions, or in the bone's own.
enum class OffsetIn { World, Bone };

void HangOn(const Ref<Transform>& object, Transform& bone, Vector3 offset, OffsetIn space) {
    object->SetParent(&bone, engine::Keep::LocalPlace);
    object->SetLocalPlace(offset, engine::NoRotation);
    if (space == OffsetIn::World)
        object->SetPosition(bone.Position() + offset);
}

void Put(const Ref<Transform>& object, Transform& bone, bool isFollow, Vector3 offset, bool localOffset) {
    if (isFollow)
        HangOn(object, bone, offset, localOffset ? OffsetIn::Bone : OffsetIn::World);
    else if (localOffset)
        object->SetLocalPosition(offset);
    else
        object->SetPosition(bone.Position() + offset);
}

}

void ActorInstance::ClearActorAllFx() {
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
    m_attachingInstanceList.push_back(attachInstance);
    if (!joint.bone.empty())
        attachInstance->SelfOffsetByBoneName(joint.bone);
    return AttachObjcetByBoneName(attachInstance->GetTransform(), attachedBone, true, joint.offset, joint.isImmediate,
                                  true);
}

bool ActorInstance::AttachObjcetByBoneName(const Ref<Transform>& attachTrans, const std::string& boneName,
                                           bool isFollow, Vector3 offset, bool immediately, bool localOffset) {
    if (!attachTrans || m_actorResLoadType == EActorResLoad_Failed)
        return false;
    if (m_actorObj && m_actorResLoadType == EActorResLoad_Success) {
        Put(attachTrans, *GetBoneByName(boneName), isFollow, offset, localOffset);
        return true;
    }
    m_waitAttachObjectList.push_back({attachTrans, boneName, -1, isFollow, offset, localOffset});
    if (immediately)
        HangOn(attachTrans, GetTransform(), offset, OffsetIn::World);
    else
        HangOn(attachTrans, ActorManager::GetInstance().attachCacheTran(), offset, OffsetIn::Bone);
    return false;
}

bool ActorInstance::AttachObjcetByBoneIndex(const Ref<Transform>& attachTrans, int boneIndex, bool isFollow,
                                            Vector3 offset) {
    if (!attachTrans)
        return false;
    constexpr int Feet = 0;
    if (!m_actorObj || m_actorResLoadType == EActorResLoad_None) {
        m_waitAttachObjectList.push_back({attachTrans, {}, boneIndex, isFollow, offset, false});
        // What is at the feet is in sight meanwhile. A model that is about to go would leave it behind.
        if (boneIndex == Feet)
            Put(attachTrans, GetTransform(), isFollow, offset, false);
        else
            HangOn(attachTrans, ActorManager::GetInstance().attachCacheTran(), Vector3(0), OffsetIn::Bone);
        return boneIndex == Feet;
    }
    Put(attachTrans, *GetBoneByIndex(boneIndex, true), isFollow, offset, false);
    return true;
}

void ActorInstance::ProcessWaitAttachObject() {
    StandOnAnchor();
    for (const WaitAttachObject& waiting : std::exchange(m_waitAttachObjectList, {})) {
        if (!waiting.object)
            continue;
        const Ref<Transform> bone =
            waiting.boneName.empty() ? GetBoneByIndex(waiting.boneIndex, true) : GetBoneByName(waiting.boneName);
        Put(waiting.object, *bone, waiting.isFollow, waiting.offset, waiting.localOffset);
    }
}

bool ActorInstance::RemoveWaitProcessObject(const Ref<Transform>& attachTrans) {
    const auto found = std::find_if(m_waitAttachObjectList.begin(), m_waitAttachObjectList.end(),
                                    [&](const WaitAttachObject& waiting) { return waiting.object == attachTrans; });
    if (!attachTrans || found == m_waitAttachObjectList.end())
        return false;
    m_waitAttachObjectList.erase(found);
    return true;
}

bool ActorInstance::UnattachInstance(const Ref<ActorInstance>& attachInstance) {
    if (!attachInstance)
        return false;
    const auto found = std::find(m_attachingInstanceList.begin(), m_attachingInstanceList.end(), attachInstance);
    if (found != m_attachingInstanceList.end())
        m_attachingInstanceList.erase(found);
    RemoveWaitProcessObject(attachInstance->GetTransform());
    attachInstance->Reset();
    ActorManager::GetInstance().AddToRoot(attachInstance);
    return true;
}

void ActorInstance::UnattachAll() {
    for (const Ref<ActorInstance>& attached : std::exchange(m_attachingInstanceList, {}))
        ActorManager::GetInstance().RemoveActorInstance(attached);
    m_waitAttachObjectList.clear();
}

bool ActorInstance::IsInstanceAttach(const Ref<ActorInstance>& actor) const {
    return actor && std::find(m_attachingInstanceList.begin(), m_attachingInstanceList.end(), actor) !=
                        m_attachingInstanceList.end();
}

bool ActorInstance::SelfOffsetByBoneName(const std::string& boneName) {
    return !boneName.empty() && StandOn({.boneName = boneName});
}

bool ActorInstance::SelfOffsetByBoneIndex(int index) {
    return StandOn({.boneIndex = index});
}

bool ActorInstance::StandOn(Anchor anchor) {
    m_anchor = std::move(anchor);
    return StandOnAnchor();
}

bool ActorInstance::StandOnAnchor() {
    if (!m_anchor || !m_actorObj)
        return false;
    const Ref<Transform> bone =
        m_anchor->boneName.empty() ? GetBoneByIndex(m_anchor->boneIndex, true) : GetBoneByName(m_anchor->boneName);
    Transform& model = m_actorObj->GetTransform();
    const Transform& holder = GetTransform();
    model.SetLocalPlace(Vector3(0), engine::NoRotation, model.LocalScale());
    model.SetRotation(holder.Rotation() * engine::Inverse(bone->Rotation()) * holder.Rotation());
    model.SetLocalPosition(-holder.ToLocal(bone->Position()));
    return true;
}

}

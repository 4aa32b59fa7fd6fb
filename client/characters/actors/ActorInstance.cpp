/*
 * Keeps a body usable whether or not its model is there: scale, anchor and callback are stored on
 * the component and bone lookups can fall back on the holder. PlaceModel takes in the result of a
 * load and settles the load state, which TellLoaded then reports. Clear puts the state back to
 * none and lets go of the model, effects and attached bodies.
 */
#include "client/characters/actors/ActorInstance.h"

#include "client/characters/actors/ActorManager.h"
#include "client/core/base/OmbrinGame.h"

namespace Ombrin::Common {

using engine::Object;
using engine::Ref;
using engine::Transform;
using engine::Vector3;

Ref<engine::Animator> ActorInstance::animator() const {
    return m_actorObj ? m_actorObj->GetComponent<engine::Animator>() : Ref<engine::Animator>();
}

Ref<engine::BoxCollider> ActorInstance::boxCollider() {
    const Ref<engine::BoxCollider> box = GetObject().GetOrAddComponent<engine::BoxCollider>();
    box->SetTrigger(true);
    return box;
}

// Replaces a callback that has not been called yet.
void ActorInstance::AddLoadedCallback(engine::Delegate<void(bool)> callback) {
    m_actorResLoadedComplete = std::move(callback);
    TellLoaded();
}

void ActorInstance::TellLoaded() {
    if (m_actorResLoadType != EActorResLoadType::EActorResLoad_None)
        std::exchange(m_actorResLoadedComplete,
                      nullptr)(m_actorResLoadType == EActorResLoadType::EActorResLoad_Success);
}

// Model and bone table change together, or lookups by index would return bones of the former
// model.
void ActorInstance::SetModel(const Ref<Object>& model) {
    m_actorObj = model;
    m_characterBoneInfo = model ? model->GetComponent<CharacterBoneInfo>() : nullptr;
}

void ActorInstance::PlaceModel(const Ref<Object>& model) {
    SetModel(model);
    m_actorResLoadType = model ? EActorResLoadType::EActorResLoad_Success : EActorResLoadType::EActorResLoad_Failed;
    if (!model)
        return;
    ++m_modelCount;
    model->GetTransform().SetParent(&GetTransform(), engine::Keep::LocalPlace);
    // Stands the model straight, without regard to an anchor; ProcessWaitAttachObject applies that
    // afterwards.
    model->GetTransform().SetLocalPlace(Vector3(0), engine::NoRotation, Vector3(m_Scale));
}

Ref<Transform> ActorInstance::GetBoneByIndex(EBoneType bone) const {
    return m_characterBoneInfo ? m_characterBoneInfo->GetBoneTrans(bone) : nullptr;
}

Ref<Transform> ActorInstance::GetBoneOrSelf(EBoneType bone) const {
    const Ref<Transform> found = GetBoneByIndex(bone);
    return found ? found : Ref<Transform>(GetTransform());
}

Ref<Transform> ActorInstance::GetBoneByName(std::string_view boneName) {
    const Ref<Transform> bone = GetBoneByNameEx(boneName);
    return bone ? bone : Ref<Transform>(GetTransform());
}

Ref<Transform> ActorInstance::GetBoneByNameEx(std::string_view boneName) {
    if (boneName.empty() || !m_actorObj)
        return {};
    // Walks the hierarchy on each call and takes the first exact match. What hangs on the bones is
    // below the model too, so its names can match as well.
    for (const Ref<Transform>& below : m_actorObj->GetComponentsInChildren<Transform>(engine::Search::WithInactive)) {
        if (below->GetObject().Name() == boneName)
            return below;
    }
    return {};
}

void ActorInstance::SetScale(float scale) {
    m_Scale = scale;
    if (!m_actorObj)
        return;
    m_actorObj->GetTransform().SetLocalScale(Vector3(scale));
    // The anchor's shift was worked out for the old size: a bone 1.5 up at scale 1 is 3 up at
    // scale 2.
    StandOnAnchor();
}

void ActorInstance::AngleRotation(engine::Quaternion rotation, float t) {
    Transform& holder = GetTransform();
    // The smaller t, the further it turns: from 0 degrees towards 80 with t = 0.25 it ends at 60.
    holder.SetRotation(t == 0 ? rotation : engine::Slerp(rotation, holder.Rotation(), t));
}

void ActorInstance::Reset() {
    // Forgotten first, or the next SetScale or model would apply it again.
    m_anchor.reset();
    if (m_actorObj)
        m_actorObj->GetTransform().SetLocalPlace(Vector3(0), engine::NoRotation,
                                                 m_actorObj->GetTransform().LocalScale());
    SetLogicScale(1);
}

engine::Collisions ActorInstance::ControllerMoveTo(Vector3 /*pos*/, Vector3& targetPos) {
    targetPos = GetTransform().Position();
    return {};
}

void ActorInstance::Clear() {
    m_actorResLoadType = EActorResLoadType::EActorResLoad_None;
    m_actorResLoadedComplete = nullptr;
    m_isFake = m_isAvatar = false;
    m_EntityID = 0;
    m_EntityType.reset();
    m_Scale = 1;
    // Before UnattachAll, because it reaches the attached bodies through the list that is emptied
    // there.
    ClearActorAllFx();
    UnattachAll();
    m_anchor.reset();
    SetModel(nullptr);
}

void ActorInstance::Destroyed() {
    if (OmbrinGame::is_playing)
        Clear();
}

}

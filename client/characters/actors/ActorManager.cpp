/*
 * Takes bodies from the component pool, puts them below one lasting root and starts the loading of
 * their models. Removal clears a body before its object is destroyed. The root and the hidden
 * places below it are made when first asked for. The caches for bones, meshes, prefabs and
 * animations are cleared together, also when ResourceManager asks through the delegate bound in
 * OnInit.
 */
#include "client/characters/actors/ActorManager.h"

#include "client/core/base/ComponentPoolManager.h"
#include "client/core/base/OmbrinGame.h"
#include "client/resources/loading/ResourceManager.h"

namespace Ombrin::Common {

using engine::Object;
using engine::Ref;
using enum EActorPriorityType;
using Resource::EAssetType;

namespace {

Ref<Object> MakePersistent(const char* name) {
    const Ref<Object> made = Object::Create(name);
    made->Persist();
    return made;
}

}

void ActorManager::OnInit() {
    ResourceManager::SetCacheOwner(ECacheOwner::Actors, engine::Bind<&ActorManager::ClearAllUselessRes>(this));
}

// Null when the pool has none to give, which the callers pass on without creating anything.
template <class T>
Ref<T> ActorManager::NewInstance() {
    const Ref<T> instance = ComponentPoolManager::GetInstance().GetVessor<T>();
    if (instance) {
        instance->GetTransform().SetParent(&rootTransform());
        instance->GetObject().SetActive(true);
    }
    return instance;
}

Ref<CharacterInstance> ActorManager::GetCharacterInstance(std::shared_ptr<const CharacterResInfo> characterResInfo,
                                                          bool isFake, EActorPriorityType priorityType) {
    const Ref<CharacterInstance> instance = NewInstance<CharacterInstance>();
    if (instance)
        instance->CreateCharacter(std::move(characterResInfo), isFake, priorityType);
    return instance;
}

Ref<CharacterInstance>
ActorManager::GetSimpleCharacterInstance(std::shared_ptr<const SimpleCharacterResInfo> simpleCharacterResInfo,
                                         engine::AnimatorCulling cullingMode, bool isFake,
                                         EActorPriorityType priorityType, bool useBatch) {
    const Ref<CharacterInstance> instance = NewInstance<CharacterInstance>();
    if (instance) {
        // Set ahead of CreateCharacter, so that it already holds whenever the model is made.
        instance->mAnimatorCullingMode = cullingMode;
        instance->CreateCharacter(std::move(simpleCharacterResInfo), isFake, priorityType, useBatch);
    }
    return instance;
}

Ref<ItemInstance> ActorManager::GetItemInstance(const std::string& itemPrefab) {
    const Ref<ItemInstance> instance = NewInstance<ItemInstance>();
    if (instance)
        instance->CreateItem(itemPrefab);
    return instance;
}

void ActorManager::RemoveActorInstance(const Ref<ActorInstance>& actorInstance) {
    if (!OmbrinGame::is_playing || !actorInstance)
        return;
    // Clear calls UnattachAll, which comes back here for each attached body, so a whole tree is
    // taken down from its ends while the holder still exists.
    actorInstance->Clear();
    actorInstance->GetObject().Destroy();
}

void ActorManager::AddToRoot(const Ref<ActorInstance>& actorInstance) {
    if (!actorInstance)
        return;
    engine::Transform& holder = actorInstance->GetTransform();
    holder.SetParent(&rootTransform());
    // Moves the body to the root's origin, unturned, but keeps its scale; whoever wants the plain
    // size calls Reset before, as UnattachInstance does.
    holder.SetLocalPlace(engine::Vector3(0), engine::NoRotation, holder.LocalScale());
}

EAssetType ActorManager::GetActorAssetType(EActorPriorityType priorityType) {
    switch (priorityType) {
    case EActorPriority_User:
    case EActorPriority_Story:
        return EAssetType::EAsset_User;
    case EActorPriority_UserOwn:
        return EAssetType::EAsset_UserOwn;
    case EActorPriority_Npc:
        return EAssetType::EAsset_Npc;
    case EActorPriority_Boss:
        return EAssetType::EAsset_Boss;
    case EActorPriority_Player:
        return EAssetType::EAsset_Player;
    case EActorPriority_Character:
        // Shares the result below with values that are not listed.
        break;
    }
    return EAssetType::EAsset_Actor;
}

engine::Transform& ActorManager::rootTransform() {
    if (!m_root)
        m_root = MakePersistent("Actor_Root");
    return m_root->GetTransform();
}

// The caller's field is filled on first use and reused afterwards. Being below the persistent
// root, the place lasts as long as that does.
engine::Transform& ActorManager::HiddenPlace(Ref<Object>& place, const char* name) {
    if (!place) {
        place = Object::Create(name, &rootTransform());
        // Being switched off, it hides what is put below it without touching the object's own
        // active flag, so HangOn need only change the parent to bring it into sight.
        place->SetActive(false);
    }
    return place->GetTransform();
}

// Passes returnLogin unchanged to each cache, which decides for itself what is no longer used.
void ActorManager::ClearAllUselessRes(bool returnLogin) {
    Resource::ActorBoneResManager::GetInstance().ClearAllUselessRes(returnLogin);
    Resource::ActorMeshResManager::GetInstance().ClearAllUselessRes(returnLogin);
    Resource::ActorPrefabResManager::GetInstance().ClearAllUselessRes(returnLogin);
    Resource::ActorAnimResManager::GetInstance().ClearAllUselessRes(returnLogin);
}

}

#pragma once

#include "client/characters/actors/CharacterInstance.h"
#include "client/characters/actors/ItemInstance.h"
#include "client/core/base/BaseManager.h"

namespace Ombrin::Common {

// Hands bodies out and takes them back. They come at once; their models follow.
class ActorManager : public Singleton<ActorManager> {
    template <class T>
    using Ref = engine::Ref<T>;

public:
    // A fake one loads nothing until ChangeShowState(false).
    Ref<CharacterInstance>
    GetCharacterInstance(std::shared_ptr<const CharacterResInfo> characterResInfo, bool isFake = false,
                         EActorPriorityType priorityType = EActorPriorityType::EActorPriority_Character);
    Ref<CharacterInstance>
    GetSimpleCharacterInstance(std::shared_ptr<const SimpleCharacterResInfo> simpleCharacterResInfo,
                               engine::AnimatorCulling cullingMode, bool isFake = false,
                               EActorPriorityType priorityType = EActorPriorityType::EActorPriority_Character,
                               bool useBatch = false);
    Ref<ItemInstance> GetItemInstance(const std::string& itemPrefab);
    // With its effects and all that hangs on it. Does nothing while the game ends.
    void RemoveActorInstance(const Ref<ActorInstance>& actorInstance);
    void AddToRoot(const Ref<ActorInstance>& actorInstance);

    static Resource::EAssetType GetActorAssetType(EActorPriorityType priorityType);

    // Where bodies stand that hang on nothing; and below it two hidden places, for what waits for a model and for
    // bodies that are put aside. They survive every scene.
    engine::Transform& rootTransform();
    engine::Transform& attachCacheTran() { return HiddenPlace(m_attachCache, "Attach_Cache"); }
    engine::Transform& displayCacheTran() { return HiddenPlace(m_displayCache, "Display_Cache"); }

    // Every cache of models and their parts lets go of what nobody uses.
    void ClearAllUselessRes(bool returnLogin);

protected:
    void OnInit() override;

private:
    template <class T>
    Ref<T> NewInstance();
    engine::Transform& HiddenPlace(Ref<engine::Object>& place, const char* name);

    Ref<engine::Object> m_root, m_attachCache, m_displayCache;
};

}

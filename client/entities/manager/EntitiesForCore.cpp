/*
 * Answers what other parts of the client ask about entities, by passing each question on to the
 * EntityManager, the AnimationFxManager or the MiniClientManager. InstallEntities puts the two
 * classes here, along with PlayerResCheck and EntitiesInWorld, behind the interfaces through which
 * others ask. The two classes hold no state of their own, so an answer is as fresh as the managers
 * behind it.
 */
#include "client/entities/manager/EntitiesForCore.h"

#include "client/entities/base/PlayerResCheck.h"
#include "client/entities/combat/AnimationFxManager.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntitiesInWorld.h"
#include "client/entities/manager/EntityManager.h"
#include "client/resources/partial/MiniClientManager.h"

namespace Ombrin {

namespace {

EntityManager& Entities() {
    return EntityManager::GetInstance();
}

}

std::optional<UserFacts> EntitiesForCore::User() {
    const UserEntity* const user = Entities().userEntity();
    if (!user)
        return {};
    // role_lv comes from the main record and is 0 as long as the player has none.
    return UserFacts{.roleId = user->roleID(),
                     .roleLevel = user->roleLevel(),
                     .role_lv = user->pbRoleMainData() ? user->pbRoleMainData()->role_lv() : 0,
                     .roleVipLevel = user->roleVipLevel(),
                     .occupation = user->Occupation(),
                     .weaponOccupation = user->weapon_occu()};
}

engine::Ref<Common::AnimatedEntity> EntitiesForCharacters::Find(std::int32_t entityId) {
    return engine::Ref<Common::AnimatedEntity>(Entities().GetEntity(entityId));
}

int EntitiesForCharacters::OtherPlayerCount() {
    return Entities().shown().allPlayers;
}

void EntitiesForCharacters::PlaySounds(std::int32_t entityId, const Common::Config::ConfAnimationFxSet& set) {
    AnimationFxManager::PlayAudioByAnimationID(entityId, set);
}

// An empty name counts as there. For the model "wolf" and the animation "run" it looks for
// "wolf/run"; if that is missing, its priority is raised and the answer is false, so the caller
// has to ask again later.
bool EntitiesForCharacters::HasAnimation(const std::string& model, const std::string& animation) {
    if (model.empty() || animation.empty())
        return true;
    MiniClientManager::Paths missing;
    if (MiniClientManager::GetInstance().CheckResExistByName(model + "/" + animation,
                                                             EBundleType::EBundle_CharacterAnim, missing))
        return true;
    MiniClientManager::GetInstance().RaiseResPriority(missing);
    return false;
}

void InstallEntities() {
    EntityServices::Install(std::make_unique<EntitiesForCore>());
    Common::AnimatedEntities::Install(std::make_unique<EntitiesForCharacters>());
    Common::PlayerResources::Install(std::make_unique<PlayerResCheck>());
    EntitiesForWorld::Install(std::make_unique<EntitiesInWorld>());
}

}

/*
 * Carries out what preloading asks for by passing it on to the managers of models, animations,
 * bones, creatures and cutscenes. It keeps no state: figures go back to the caller as Actor
 * handles, which RemoveActor takes again, and preloaded resources stay with the manager that
 * loaded them. Models and animations share one helper and differ in the cache and the kind of
 * preload.
 */
#include "client/app/FigurePreloads.h"

#include "client/characters/base/AnimatedEntity.h"
#include "client/characters/graphics/DevicesLevel.h"
#include "client/characters/models/PlayerInstanceUtils.h"
#include "client/entities/base/CompanionModels.h"
#include "client/entities/kinds/CreatureBody.h"
#include "client/world/cutscenes/CinemaManager.h"
#include "schema/config/create_player.pb.h"

namespace Ombrin {

using namespace Common::Resource;
using enum EActorResPreloadType;

namespace {

// Cache is the manager that keeps the resource. The asset type is the same for all callers.
template <class Cache>
void Preload(const std::string& key, EActorType actorType, EActorResPreloadType preloadType) {
    Cache::GetInstance().PreloadRes(key, actorType, preloadType, EAssetType::EAsset_Actor);
}

}

int FigurePreloads::DeviceLevel() {
    return static_cast<int>(DevicesLevel::level());
}

PreloadOwners::Actor FigurePreloads::CreateCreature(const Common::Config::CfgCreatureSheet& creature,
                                                    std::vector<std::string>& missing) {
    // A creature without art skips the check, so nothing is added to the missing list for it, but
    // its creation is still tried.
    if (const auto* const art = CreatureBody::ArtOf(&creature))
        CompanionModels::CheckActorElementDataRes(*CreatureBody::ModelOf(*art), missing);
    const auto body = CreatureBody::Create(&creature, {});
    // An empty Actor tells the caller that no body was made.
    return body ? Actor(body->GetObject()) : Actor();
}

PreloadOwners::Actor FigurePreloads::CreateRolePreview(int occupation,
                                                       const Common::Config::CfgCreatePlayerStyleInfo& style) {
    // The style's animation goes in by name as only_ani, next to weapon, occupation and fashion.
    const auto preview = Common::PlayerInstanceUtils::CreateInstance(style.weapon_id(), occupation, style.fashion_id(),
                                                                     {.only_ani = style.animation()});
    return preview ? Actor(preview->GetObject()) : Actor();
}

void FigurePreloads::RemoveActor(const Actor& actor) {
    // Accepts the empty Actor that a failed creation returns, so callers need not check.
    if (actor)
        Common::ActorManager::GetInstance().RemoveActorInstance(actor->GetComponent<Common::ActorInstance>());
}

void FigurePreloads::PreloadCutscene(int cutsceneId) {
    Common::CinemaManager::GetInstance().PreloadCutscene(cutsceneId);
}

void FigurePreloads::PreloadModel(const std::string& key) {
    Preload<ActorPrefabResManager>(key, EActorType::EActor_Character, EActorResPreload_Normal);
}

// Loaded as Character with the kind Normal, in contrast to KeepAnimation.
void FigurePreloads::PreloadAnimation(const std::string& key) {
    Preload<ActorAnimResManager>(key, EActorType::EActor_Character, EActorResPreload_Normal);
}

// Uses the kind Always and the actor type User. RemoveKeptAnimation takes the same key to undo it.
void FigurePreloads::KeepAnimation(const std::string& key) {
    Preload<ActorAnimResManager>(key, EActorType::EActor_User, EActorResPreload_Always);
}

void FigurePreloads::RemoveKeptAnimation(const std::string& key) {
    ActorAnimResManager::GetInstance().RemovePreloadRes(key);
}

bool FigurePreloads::HasAnimation(const std::string& model, const std::string& animation) {
    return Common::AnimatedEntities::Get().HasAnimation(model, animation);
}

void FigurePreloads::KeepModels(const std::vector<std::string>& keys) {
    ActorPrefabResManager::GetInstance().KeepTemplates(keys);
}

void FigurePreloads::KeepAllBones(bool keep) {
    ActorBoneResManager::GetInstance().KeepAllTemplates(keep);
}

}

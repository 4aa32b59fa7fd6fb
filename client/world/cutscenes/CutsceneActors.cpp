#include "client/world/cutscenes/CutsceneActors.h"

#include "client/characters/actors/ActorManager.h"
#include "client/core/base/OmbrinGame.h"
#include "client/world/base/EntitiesForWorld.h"
#include "client/world/cutscenes/CinemaManager.h"

namespace Ombrin::Common {

using engine::Ref;

bool CutsceneActor::isLoaded() const {
    return m_LoadResFail || !m_CharacterInstance ||
           m_CharacterInstance->actorResLoadType() != EActorResLoadType::EActorResLoad_None;
}

std::vector<Ref<engine::Animator>> CutsceneActor::Layers() const {
    return m_Animator ? m_Animator->GetObject().GetComponents<engine::Animator>()
                      : std::vector<Ref<engine::Animator>>();
}

void CutsceneActor::PlayAnimation(const std::string& animName, float crossFadeTime, float speed, bool restart,
                                  int layer) {
    if (m_CharacterInstance) {
        m_CharacterInstance->PauseAnimation(false);
        m_CharacterInstance->PlayAnimation(animName, {crossFadeTime, speed, restart});
        return;
    }
    int number = 0;
    for (const Ref<engine::Animator>& animator : Layers()) {
        animator->SetEnabled(true);
        if (number++ == layer)
            animator->Play(engine::AnimatorController::Hash(animName));
    }
}

void CutsceneActor::StopAnimation() {
    if (m_CharacterInstance) {
        m_CharacterInstance->PauseAnimation(true);
        return;
    }
    for (const Ref<engine::Animator>& animator : Layers())
        animator->SetEnabled(false);
}

bool CutsceneActor::Take(const Model& character) {
    m_LoadResFail = !character;
    if (!character)
        return false;
    m_CharacterInstance = character;
    character->GetObject().SetLayerOfTree(GetObject().Layer());
    character->GetTransform().SetParent(&GetTransform());
    character->GetTransform().SetLocalPlace(engine::Vector3(0), engine::NoRotation);
    return true;
}

bool CutsceneActor::TakeWithShadow(const Model& character) {
    if (!Take(character))
        return false;
    if (m_ShowShadow && !m_ProjectorShadow)
        m_ProjectorShadow.emplace().Init(character->GetTransform());
    return true;
}

void CutsceneActor::OnUpdate() const {
    if (m_ProjectorShadow && m_CharacterInstance && GetObject().IsActiveInScene())
        m_ProjectorShadow->OnUpdate(m_CharacterInstance->GetTransform().LocalRotation());
}

void CutsceneActor::Clear() {
    ActorManager::GetInstance().RemoveActorInstance(std::exchange(m_CharacterInstance, nullptr));
    m_ProjectorShadow.reset();
    m_LoadResFail = false;
}

void CutsceneActor::Destroyed() {
    if (OmbrinGame::is_playing)
        Clear();
}

void CutsceneActor::Fields(engine::FieldList& fields) {
    fields.Add("model", &CutsceneActor::m_ActorResName);
    fields.Add("animatorName", &CutsceneActor::m_ActorAnimatorName);
    fields.Add("hasShadow", &CutsceneActor::m_ShowShadow);
    fields.Add("animator", &CutsceneActor::m_Animator);
}

bool CutsceneNpc::CreateActorObj() {
    if (m_CharacterInstance)
        return true;
    const auto looks = std::make_shared<SimpleCharacterResInfo>(m_ActorResName, AnimatorName());
    return TakeWithShadow(ActorManager::GetInstance().GetSimpleCharacterInstance(
        looks, engine::AnimatorCulling::Always, false, EActorPriorityType::EActorPriority_Story));
}

void CutscenePlayer::PlayAnimation(const std::string& animName, float crossFadeTime, float speed, bool restart,
                                   int layer) {
    const bool isReal = m_Style > 0 && m_WeaponOccu > 0;
    const std::string& name =
        isReal ? CinemaManager::GetInstance().GetPlayerRealAnimRes(m_Style, m_WeaponOccu, animName) : animName;
    CutsceneActor::PlayAnimation(name, crossFadeTime, speed, restart, layer);
}

CutsceneActor::Model CutscenePlayer::Build() {
    if (m_IsReplaceUser) {
        const PlayerCopy user = EntitiesForWorld::Get().CopyOfUser(m_IsShowWeapon);
        if (user.figure) {
            m_Style = user.occupation;
            m_WeaponOccu = user.weaponOccupation;
            return user.figure;
        }
    }
    const auto looks = std::make_shared<CharacterResInfo>();
    looks->m_ActorBone = m_ActorResName + "_characterbase";
    looks->m_ActorAnimator = AnimatorName();
    looks->AddActorElementInfo(EActorElementType::EActorElement_Body, m_ActorMeshName);
    looks->AddActorElementInfo(EActorElementType::EActorElement_Weapon, m_WeaponMeshName);
    return ActorManager::GetInstance().GetCharacterInstance(looks, false, EActorPriorityType::EActorPriority_User);
}

bool CutscenePlayer::CreateActorObj() {
    return m_CharacterInstance || TakeWithShadow(Build());
}

bool CutscenePlayer::ReplaceActorObj(const Model& character, int style, int occu) {
    if (!character)
        return Take(character);
    Clear();
    m_Style = style;
    m_WeaponOccu = occu;
    return Take(character);
}

void CutscenePlayer::PlayVoice(const std::string& voiceTypeName, const Ref<engine::AudioSource>& audioSource) const {
    if (m_Style > 0)
        CinemaManager::GetInstance().PlayCinemaVoice(m_Style, voiceTypeName, audioSource);
}

void CutscenePlayer::Fields(engine::FieldList& fields) {
    CutsceneActor::Fields(fields);
    fields.Add("isUser", &CutscenePlayer::m_IsReplaceUser);
    fields.Add("showsWeapon", &CutscenePlayer::m_IsShowWeapon);
    fields.Add("body", &CutscenePlayer::m_ActorMeshName);
    fields.Add("weapon", &CutscenePlayer::m_WeaponMeshName);
}

std::vector<Ref<CutsceneActor>> CutsceneActorGroup::Actors() const {
    std::vector<Ref<CutsceneActor>> actors = m_CutscenePlayers;
    actors.insert(actors.end(), m_CutsceneNpcs.begin(), m_CutsceneNpcs.end());
    std::erase(actors, nullptr);
    return actors;
}

bool CutsceneActorGroup::isLoaded() const {
    return std::ranges::all_of(Actors(), [](const auto& actor) { return actor->isLoaded(); });
}

void CutsceneActorGroup::CreateAllActors() const {
    for (const auto& actor : Actors())
        actor->CreateActorObj();
}

void CutsceneActorGroup::ClearAllActors() const {
    for (const auto& actor : Actors())
        actor->Clear();
}

void CutsceneActorGroup::OnUpdate() const {
    for (const auto& actor : Actors())
        actor->OnUpdate();
}

Ref<CutscenePlayer> CutsceneActorGroup::Replaceable(int index) const {
    return index >= 0 && index < GetReplaceCount() ? m_ReplacePlayers[static_cast<std::size_t>(index)] : nullptr;
}

bool CutsceneActorGroup::IsShowWeapon(int index) const {
    const Ref<CutscenePlayer> player = Replaceable(index);
    return player && player->IsShowWeapon();
}

bool CutsceneActorGroup::ReplaceActor(int index, const Ref<CharacterInstance>& character, int style, int occu) const {
    const Ref<CutscenePlayer> player = Replaceable(index);
    return player && player->ReplaceActorObj(character, style, occu);
}

void CutsceneActorGroup::Fields(engine::FieldList& fields) {
    fields.Add("players", &CutsceneActorGroup::m_CutscenePlayers);
    fields.Add("npcs", &CutsceneActorGroup::m_CutsceneNpcs);
    fields.Add("replaceable", &CutsceneActorGroup::m_ReplacePlayers);
}

}

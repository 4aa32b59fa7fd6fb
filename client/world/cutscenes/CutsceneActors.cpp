/*
 * Fills the places of a cutscene with figures and moves them while it plays. The group passes each
 * call on to its players and npcs; a place gets its figure from ActorManager or EntitiesForWorld,
 * or is handed one from outside, and hangs it below its own transform. Clips go to that figure or,
 * when there is none, to the place's own animators. Clear gives the figure back to ActorManager
 * and must come before another figure is taken.
 */
#include "client/world/cutscenes/CutsceneActors.h"

#include "client/characters/actors/ActorManager.h"
#include "client/core/base/OmbrinGame.h"
#include "client/world/base/EntitiesForWorld.h"
#include "client/world/cutscenes/CinemaManager.h"

namespace Ombrin::Common {

using engine::Ref;

// Doesn't tell whether there is a figure: a place that failed, was cleared or was never filled
// answers true as well, so that it can't hold up the others.
bool CutsceneActor::isLoaded() const {
    return m_loadResFail || !m_characterInstance ||
           m_characterInstance->actorResLoadType() != EActorResLoadType::EActorResLoad_None;
}

std::vector<Ref<engine::Animator>> CutsceneActor::Layers() const {
    return m_animator ? m_animator->GetObject().GetComponents<engine::Animator>()
                      : std::vector<Ref<engine::Animator>>();
}

// Fade, speed and restart count only for a figure. Without one, all the place's animators are
// enabled, but just one gets the clip: of three animators, layer 1 means the second. A layer
// beyond the last enables them and plays nothing.
void CutsceneActor::PlayAnimation(const std::string& animName, float crossFadeTime, float speed, bool restart,
                                  int layer) {
    if (m_characterInstance) {
        // StopAnimation leaves the figure paused, so the pause has to be lifted before the next
        // clip.
        m_characterInstance->PauseAnimation(false);
        m_characterInstance->PlayAnimation(animName, {crossFadeTime, speed, restart});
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
    if (m_characterInstance) {
        m_characterInstance->PauseAnimation(true);
        return;
    }
    for (const Ref<engine::Animator>& animator : Layers())
        animator->SetEnabled(false);
}

// A null figure only marks the place as failed; a figure that is already here stays. Any other
// overwrites the member without giving the former one back, so callers make sure that the place is
// empty.
bool CutsceneActor::Take(const Model& character) {
    m_loadResFail = !character;
    if (!character)
        return false;
    m_characterInstance = character;
    // The figure takes on the place's layer and sits at its origin unrotated, so it is drawn and
    // moved as the place is.
    character->GetObject().SetLayerOfTree(GetObject().Layer());
    character->GetTransform().SetParent(&GetTransform());
    character->GetTransform().SetLocalPlace(engine::Vector3(0), engine::NoRotation);
    return true;
}

bool CutsceneActor::TakeWithShadow(const Model& character) {
    if (!Take(character))
        return false;
    // The shadow is tied to the transform of this one figure, which is why Clear drops the two
    // together.
    if (m_showShadow && !m_projectorShadow)
        m_projectorShadow.emplace().Init(character->GetTransform());
    return true;
}

void CutsceneActor::OnUpdate() const {
    if (m_projectorShadow && m_characterInstance && GetObject().IsActiveInScene())
        m_projectorShadow->OnUpdate(m_characterInstance->GetTransform().LocalRotation());
}

// The member is emptied before the manager gets the figure, so nothing here points to it any
// longer. The failure mark goes too, and CreateActorObj can try afresh.
void CutsceneActor::Clear() {
    ActorManager::GetInstance().RemoveActorInstance(std::exchange(m_characterInstance, nullptr));
    m_projectorShadow.reset();
    m_loadResFail = false;
}

void CutsceneActor::Destroyed() {
    if (OmbrinGame::is_playing)
        Clear();
}

void CutsceneActor::Fields(engine::FieldList& fields) {
    fields.Add("model", &CutsceneActor::m_actorResName);
    fields.Add("animatorName", &CutsceneActor::m_actorAnimatorName);
    fields.Add("hasShadow", &CutsceneActor::m_showShadow);
    fields.Add("animator", &CutsceneActor::m_animator);
}

bool CutsceneNpc::CreateActorObj() {
    // Keeps a figure that is already here, be it from an earlier call or from a replacement.
    if (m_characterInstance)
        return true;
    const auto looks = std::make_shared<SimpleCharacterResInfo>(m_actorResName, AnimatorName());
    return TakeWithShadow(ActorManager::GetInstance().GetSimpleCharacterInstance(
        looks, engine::AnimatorCulling::Always, false, EActorPriorityType::EActorPriority_Story));
}

void CutscenePlayer::PlayAnimation(const std::string& animName, float crossFadeTime, float speed, bool restart,
                                   int layer) {
    // Both numbers must be set, since the player's own clip is chosen by class and weapon
    // together. Otherwise the author's name is used as it stands.
    const bool isReal = m_style > 0 && m_weaponOccu > 0;
    // The first choice is a temporary string, so the whole expression is one too, with a copy of
    // `animName` in the other case. The reference keeps it alive to the end of the method.
    const std::string& name =
        isReal ? CinemaManager::GetInstance().GetPlayerRealAnimRes(m_style, m_weaponOccu, animName) : animName;
    CutsceneActor::PlayAnimation(name, crossFadeTime, speed, restart, layer);
}

// The copy of the watching player goes first and brings its class and weapon numbers along. If it
// can't be had, the author's figure is put together from parts: the model name "hero" gives the
// bone "hero_characterbase".
CutsceneActor::Model CutscenePlayer::Build() {
    if (m_isReplaceUser) {
        const PlayerCopy user = EntitiesForWorld::Get().CopyOfUser(m_isShowWeapon);
        if (user.figure) {
            m_style = user.occupation;
            m_weaponOccu = user.weaponOccupation;
            return user.figure;
        }
    }
    const auto looks = std::make_shared<CharacterResInfo>();
    looks->m_ActorBone = m_actorResName + "_characterbase";
    looks->m_ActorAnimator = AnimatorName();
    looks->AddActorElementInfo(EActorElementType::EActorElement_Body, m_actorMeshName);
    looks->AddActorElementInfo(EActorElementType::EActorElement_Weapon, m_weaponMeshName);
    return ActorManager::GetInstance().GetCharacterInstance(looks, false, EActorPriorityType::EActorPriority_User);
}

bool CutscenePlayer::CreateActorObj() {
    return m_characterInstance || TakeWithShadow(Build());
}

// A null figure is refused and the present one stays. Otherwise the old figure and its shadow go
// first, and the new one is taken without a projected shadow.
bool CutscenePlayer::ReplaceActorObj(const Model& character, int style, int occu) {
    if (!character)
        return Take(character);
    Clear();
    m_style = style;
    m_weaponOccu = occu;
    return Take(character);
}

void CutscenePlayer::PlayVoice(const std::string& voiceTypeName, const Ref<engine::AudioSource>& audioSource) const {
    if (m_style > 0)
        CinemaManager::GetInstance().PlayCinemaVoice(m_style, voiceTypeName, audioSource);
}

void CutscenePlayer::Fields(engine::FieldList& fields) {
    CutsceneActor::Fields(fields);
    fields.Add("isUser", &CutscenePlayer::m_isReplaceUser);
    fields.Add("showsWeapon", &CutscenePlayer::m_isShowWeapon);
    fields.Add("body", &CutscenePlayer::m_actorMeshName);
    fields.Add("weapon", &CutscenePlayer::m_weaponMeshName);
}

// Makes a new list at each call, players before npcs. Empty entries are left out, so the loops
// over it need no check for null.
std::vector<Ref<CutsceneActor>> CutsceneActorGroup::Actors() const {
    std::vector<Ref<CutsceneActor>> actors = m_cutscenePlayers;
    actors.insert(actors.end(), m_cutsceneNpcs.begin(), m_cutsceneNpcs.end());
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

// With two places, 0 and 1 are good, while -1 and 2 give null. The range is checked before the
// cast, which would turn -1 into a huge index. An entry may itself be null, so callers check the
// result.
Ref<CutscenePlayer> CutsceneActorGroup::Replaceable(int index) const {
    return index >= 0 && index < GetReplaceCount() ? m_replacePlayers[static_cast<std::size_t>(index)] : nullptr;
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
    fields.Add("players", &CutsceneActorGroup::m_cutscenePlayers);
    fields.Add("npcs", &CutsceneActorGroup::m_cutsceneNpcs);
    fields.Add("replaceable", &CutsceneActorGroup::m_replacePlayers);
}

}

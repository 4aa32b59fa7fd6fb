/*
 * Configured effects become cues in m_cues, and each cue waits for its time, fetches an instance
 * from FxManager, attaches it and at last gives it back. The calls that add, by number or by
 * configuration, for an entity or for a body, all end in AddFxByConfEffect4Actor, which gives out
 * the id. OnUpdate steps the cues that are due and removes those that have ended. Each removal
 * goes through Remove, which takes the cue off the list before Cue::End returns its instance.
 */
#include "client/characters/effects/AttachedFxManager.h"

#include "client/characters/base/AnimatedEntity.h"
#include "client/config/RecordViews.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/utilities/LayerUtils.h"
#include "engine/frame/Clock.h"
#include "engine/render/Camera.h"

namespace Ombrin::Common {

using Config::ConfAnimationFxSet;
using Config::ConfEffect;
using engine::Object;
using engine::Quaternion;
using engine::Ref;
using engine::Transform;
using engine::Vector3;
using enum EAttachModeType;
using enum EEffectType;
using enum EFxType;

namespace {

// Configured times are in milliseconds, while the clock and FxManager work in seconds: 1500 times
// this is 1.5, and dividing by it leads back.
constexpr float Milliseconds = 0.001f;

// As fits an entity with this body: where and how it is, and what it is.
FxManner MannerFor(const AnimatedEntity& entity, const ActorInstance& body, FxManner manner) {
    // EFx_Count stands for a type that was not given, and only then is the entity asked. Layer and
    // rotation are set here in any case, over what the caller put in.
    if (manner.type == EFx_Count)
        manner.type = entity.FxType(manner.cause);
    manner.layer = body.GetObject().Layer();
    manner.rotation = entity.Rotation();
    return manner;
}

// The layer of those whom an effect of this category belongs to.
int LayerOf(EFxType fxType) {
    switch (fxType) {
    case EFx_User:
    case EFx_UserSkill:
        return LayerUtils::UserLayer;
    case EFx_Player:
    case EFx_PlayerSkill:
        return LayerUtils::PlayerLayer;
    case EFx_UserPet:
    case EFx_PlayerPet:
    case EFx_Monster:
    case EFx_UserPetSkill:
    case EFx_PlayerPetSkill:
    case EFx_MonsterSkill:
        return LayerUtils::NpcLayer;
    // OwnLayer is -1 and stays as it is here; FxManager::GetFxInstance raises it to layer 0.
    default:
        return FxManner::OwnLayer;
    }
}

bool IsFixedType(int type) {
    return type >= static_cast<int>(EFx_User) && type <= static_cast<int>(EFx_Cinema);
}

}

AttachedFxManager::Cue::Cue(const ConfEffect& effect, const Ref<ActorInstance>& body, const FxManner& manner)
    : fxName(effect.fx_name()), place(static_cast<EEffectType>(effect.fx_type())),
      mode(static_cast<EAttachModeType>(effect.fx_stickmode())), bone(effect.fx_stickbone()),
      offset(Config::stickOffestPos(effect)), repeats(effect.fx_repeatmode() != 0), isStatic(effect.is_static()),
      duration(static_cast<float>(effect.fx_duration()) * Milliseconds), deleteDelay(effect.deletedelay()), actor(body),
      rotation(manner.rotation.value_or(body->GetTransform().Rotation())), fxType(manner.type), layer(manner.layer),
      lookTime(engine::Clock::Time() + manner.delay), playTime(lookTime + effect.fx_playdelay() * Milliseconds) {
    // The configured type wins over the manner's, but only on an entity and only within the range
    // of IsFixedType. In the other places the type follows from the place alone, whatever the
    // manner says.
    if (place == EEffect_Entity && IsFixedType(effect.fixed_type()))
        fxType = static_cast<EFxType>(effect.fixed_type());
    else if (place != EEffect_Entity)
        fxType = place == EEffect_World ? EFx_Static : place == EEffect_UI ? EFx_UI : EFx_Unknown;
}

void AttachedFxManager::Cue::Start() {
    // Set before the instance is fetched: when none is given, HasEnded is then true and OnUpdate
    // removes the cue, instead of trying again in every frame.
    isStarted = true;
    fx = FxManager::GetInstance().GetFxInstance(fxName, fxType, layer);
    if (!fx)
        return;
    Attach();
    // SetEfectActive may have been called while the cue still waited; its wish is carried out
    // here.
    fx->GetObject().SetActive(isShown);
    // Looping with a duration of 0 means endless, as IsEndless asks only that some duration is
    // set. With neither repetition nor a duration above 0, the instance goes by its particles.
    if (repeats)
        fx->SetDuration(true, 0);
    else if (duration > 0)
        fx->SetDuration(false, duration);
    fx->Play();
}

void AttachedFxManager::Cue::Attach() {
    Transform& holder = fx->GetTransform();
    // The parent comes first, so that the offset counts from it and not from the root under which
    // FxManager put the holder.
    const auto hangOn = [&](Transform& parent) {
        holder.SetParent(&parent, engine::Keep::LocalPlace);
        holder.SetLocalPlace(offset, engine::NoRotation);
    };
    switch (place) {
    case EEffect_Entity: {
        // Those that come along are put where they belong once, and follow from there.
        const bool comesAlong =
            mode == EAttachMode_Follow || mode == EAttachMode_UserBone2 || mode == EAttachMode_LogicSpawn;
        ClientCommon::Attach(actor, holder, comesAlong ? EAttachMode_BoneUnFollow : mode, static_cast<EBoneType>(bone),
                             offset, rotation);
        break;
    }
    case EEffect_World:
        holder.SetPosition(offset);
        break;
    // With bone 3 the object "UI Root/3" is looked up. If there is none, the effect stays under
    // FxManager's root; if there is, its layer replaces the one the cue asked for.
    case EEffect_UI:
        if (const Ref<Object> root = Object::Find(engine::Format("UI Root/{0}", bone))) {
            hangOn(root->GetTransform());
            fx->SetLayer(root->Layer());
        }
        break;
    case EEffect_MainCamera:
        if (const Ref<engine::Camera> camera = engine::Camera::Main())
            hangOn(camera->GetTransform());
        break;
    }
}

void AttachedFxManager::Cue::Follow() {
    // Modes other than these two keep the place that Attach gave them. An effect without an
    // instance or whose body is gone is left where it is.
    if (place == EEffect_Entity && fx && actor && (mode == EAttachMode_Follow || mode == EAttachMode_LogicSpawn))
        ClientCommon::Attach(actor, fx->GetTransform(), mode, static_cast<EBoneType>(bone), offset);
}

void AttachedFxManager::Cue::Step() {
    if (!isStarted && engine::Clock::Time() >= playTime)
        Start();
    if (isStarted)
        Follow();
}

// It goes on, where it is now, for so many milliseconds.
void AttachedFxManager::Cue::End(float delay) {
    // A cue that never started, or got no instance, has nothing to give back.
    if (!fx)
        return;
    fx->GetObject().SetActive(true);
    if (actor)
        actor->RemoveWaitProcessObject(fx->GetTransform());
    // Above 0 the instance leaves its parent and plays on for that time, 1500 being 1.5 seconds;
    // otherwise it goes back at once.
    FxManager::GetInstance().AddCache(fx, delay * Milliseconds);
}

void AttachedFxManager::OnUpdate(float /*frameTime*/) {
    // Going backwards, a removal shifts only cues that were already visited. Cues added during the
    // run stand at the end and get their turn in the next frame.
    for (std::size_t i = m_cues.size(); i-- > 0;) {
        // What runs here may remove others.
        if (i >= m_cues.size())
            continue;
        Cue& cue = m_cues[i];
        if (cue.lookTime > engine::Clock::Time())
            continue;
        cue.Step();
        if (cue.HasEnded())
            Remove(m_cues.begin() + static_cast<std::ptrdiff_t>(i), cue.deleteDelay);
    }
}

std::vector<AttachedFxManager::Cue>::iterator AttachedFxManager::Find(std::int32_t id) {
    return std::ranges::find(m_cues, id, &Cue::id);
}

void AttachedFxManager::Remove(std::vector<Cue>::iterator cue, float delay) {
    if (cue == m_cues.end())
        return;
    // Taken out of the list before End runs, so that m_cues is already in order for whatever End
    // sets off. Iterators into m_cues are invalid afterwards.
    Cue removed = std::move(*cue);
    m_cues.erase(cue);
    removed.End(delay);
}

std::int32_t AttachedFxManager::AddFxByConfEffect4Actor(const ConfEffect& effect, const Actor& actor,
                                                        const FxManner& manner) {
    // Cue casts this number to EEffectType without a check, so anything out of range has to be
    // turned away here.
    const bool isKnown = effect.fx_type() >= 0 && effect.fx_type() <= static_cast<int>(EEffect_MainCamera);
    if (!actor || actor->isFake() || !isKnown)
        return 0;
    // After 2147483647 comes 1, so the counter doesn't overflow and 0 stays free for failure.
    m_lastID = m_lastID == std::numeric_limits<std::int32_t>::max() ? 1 : m_lastID + 1;
    const std::int32_t id = m_lastID;
    Cue& cue = m_cues.emplace_back(effect, actor, manner);
    cue.id = id;
    const auto leave = engine::Bind<&AttachedFxManager::RemoveActorFx>(this);
    // One entry per body is enough, however many effects it has, because RemoveActorFx goes
    // through all cues of that body.
    if (!actor->losesEffects.Has(leave))
        actor->losesEffects.Add(leave);
    // A static effect whose playTime has been reached starts within this call rather than at the
    // next OnUpdate.
    if (cue.isStatic)
        cue.Step();
    return id;
}

std::int32_t AttachedFxManager::AddFxByEffectID4Actor(std::int32_t effectID, const Actor& actor,
                                                      const FxManner& manner) {
    const auto* const effect = FindSheet<ConfEffect>(effectID);
    return effect ? AddFxByConfEffect4Actor(*effect, actor, manner) : 0;
}

std::int32_t AttachedFxManager::AddFxByConfEffect4EntityByID(const ConfEffect& effect, std::int32_t entityID,
                                                             const FxManner& manner) {
    const Ref<AnimatedEntity> entity = AnimatedEntities::Get().Find(entityID);
    const Actor actor = entity ? entity->Actor() : nullptr;
    return actor ? AddFxByConfEffect4Actor(effect, actor, MannerFor(*entity, *actor, manner)) : 0;
}

std::int32_t AttachedFxManager::AddFxByEffectID4EntityByID(std::int32_t effectID, std::int32_t entityID,
                                                           const FxManner& manner) {
    const auto* const effect = FindSheet<ConfEffect>(effectID);
    return effect ? AddFxByConfEffect4EntityByID(*effect, entityID, manner) : 0;
}

AttachedFxManager::Ids AttachedFxManager::AddFxByAnimFxConf4Actor(const ConfAnimationFxSet& set, const Actor& actor,
                                                                  FxManner manner) {
    if (manner.hasSounds)
        AnimatedEntities::Get().PlaySounds(0, set);
    // Calls by entity arrive with the layer of the body already filled in, so this concerns
    // callers that left the layer open.
    if (manner.layer == FxManner::OwnLayer)
        manner.layer = LayerOf(manner.type);
    // An effect that could not be added leaves a 0 in its place, so positions still match the set:
    // numbered effects first, then those written out in it. Two numbers, the second unknown, and
    // one written out may give 2, 0, 3.
    Ids ids;
    for (const std::int32_t effectID : set.effectid_list())
        ids.push_back(AddFxByEffectID4Actor(effectID, actor, manner));
    for (const ConfEffect& effect : set.effect_list())
        ids.push_back(AddFxByConfEffect4Actor(effect, actor, manner));
    return ids;
}

AttachedFxManager::Ids AttachedFxManager::AddFxByAnimationID4ActorByID(std::int32_t setID, const Actor& actor,
                                                                       const FxManner& manner) {
    const auto* const set = FindSheet<ConfAnimationFxSet>(setID);
    return set ? AddFxByAnimFxConf4Actor(*set, actor, manner) : Ids();
}

AttachedFxManager::Ids AttachedFxManager::AddFxByAnimFxConf4EntityByID(const ConfAnimationFxSet& set,
                                                                       std::int32_t entityID, const FxManner& manner) {
    const Ref<AnimatedEntity> entity = AnimatedEntities::Get().Find(entityID);
    const Actor actor = entity ? entity->Actor() : nullptr;
    return actor ? AddFxByAnimFxConf4Actor(set, actor, MannerFor(*entity, *actor, manner)) : Ids();
}

AttachedFxManager::Ids AttachedFxManager::AddFxByAnimationID4EntityByID(std::int32_t setID, std::int32_t entityID,
                                                                        const FxManner& manner) {
    const auto* const set = FindSheet<ConfAnimationFxSet>(setID);
    if (!set)
        return {};
    // The sounds go by the entity's number and are started before it is known whether the entity
    // has a body; without one the result is empty.
    AnimatedEntities::Get().PlaySounds(entityID, *set);
    return AddFxByAnimFxConf4EntityByID(*set, entityID, manner);
}

void AttachedFxManager::RemoveActorFxByRuntimeID(std::int32_t id) {
    DestoryAttachedFx(id, 0);
}

void AttachedFxManager::DestoryAttachedFx(std::int32_t id, float delayTime) {
    const auto cue = Find(id);
    // A delay of 0 or less means the configured one, not an immediate end; for that there is
    // DestoryAttachedFxEx.
    if (cue != m_cues.end())
        Remove(cue, delayTime > 0 ? delayTime : cue->deleteDelay);
}

void AttachedFxManager::DestoryAttachedFxEx(std::int32_t id, bool removeImmediately) {
    const auto cue = Find(id);
    if (cue == m_cues.end())
        return;
    // The configured delay comes first, then what is left to play: 1.5 seconds become 1500. An
    // endless effect reports -1, which makes -1000 and so ends it at once.
    const float left = cue->deleteDelay > 0 || !cue->fx ? cue->deleteDelay : cue->fx->GetLeftTime() / Milliseconds;
    Remove(cue, removeImmediately ? 0 : left);
}

void AttachedFxManager::DestoryAttachedFxByName(std::int32_t id) {
    const auto cue = Find(id);
    if (cue == m_cues.end())
        return;
    // Copied first, as Remove erases the cue. Other cues with the same effect lose their instance
    // in ClearByName, and OnUpdate then finds them ended.
    const std::string name = cue->fx ? cue->fxName : std::string();
    Remove(cue, 0);
    if (!name.empty())
        FxManager::GetInstance().ClearByName(name, true);
}

void AttachedFxManager::RemoveActorFx(ActorInstance& actor) {
    for (std::size_t i = m_cues.size(); i-- > 0;) {
        // A static effect that repeats would have no end of its own, so it leaves together with
        // the body. Cues that still wait are removed too and never play.
        const bool outlivesIt = m_cues[i].isStatic && !m_cues[i].repeats;
        if (m_cues[i].actor.Get() == &actor && !outlivesIt)
            Remove(m_cues.begin() + static_cast<std::ptrdiff_t>(i), m_cues[i].deleteDelay);
    }
}

void AttachedFxManager::SetEfectActive(std::int32_t id, bool active) {
    const auto cue = Find(id);
    if (cue == m_cues.end())
        return;
    cue->isShown = active;
    if (cue->fx)
        cue->fx->GetObject().SetActive(active);
}

void AttachedFxManager::ChangeEffectByLogicType(std::int32_t entityID, ESpecialEffectLogicType type, bool show) {
    const Ref<AnimatedEntity> entity = AnimatedEntities::Get().Find(entityID);
    if (entity && type == ESpecialEffectLogicType::Weapon)
        entity->ShowWeaponEffects(show);
}

}

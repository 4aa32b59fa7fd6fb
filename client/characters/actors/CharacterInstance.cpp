/*
 * Carries a character's body from model to model: it orders one, swaps it in when it is ready and
 * puts back onto it what was asked for earlier. An order waits in m_coming until OnAssembleAction
 * moves it to m_worn, so the old model can stay meanwhile. Materials reach m_worn alone, which is
 * why the avatar flag, the colours and the forced bones are kept in fields and set again on each
 * new model. A fake body orders nothing until ChangeShowState makes it real.
 */
#include "client/characters/actors/CharacterInstance.h"

#include "client/characters/actors/ActorAssembleManager.h"
#include "client/characters/actors/ActorManager.h"
#include "client/characters/actors/AssembleKinds.h"
#include "client/core/base/XjClockMgr.h"
#include "client/core/utilities/LayerUtils.h"
#include "engine/frame/Clock.h"

namespace Ombrin::Common {

using engine::Colour;
using engine::Object;
using engine::Ref;
using engine::Vector3;
using Resource::EActorType;

namespace {

// What is added to the model's own colour.
constexpr Colour NoLight{0, 0, 0, 1};
// Full grey is reached after 1 / 2.5 = 0.4 seconds.
constexpr float GreyPerSecond = 2.5f;

}

// A missing description marks the load as failed and leaves the rest as it was. A fake body counts
// as created although nothing is ordered, and a story character's order is added with priority.
bool CharacterInstance::CreateCharacter(std::shared_ptr<const ActorResInfo> actorResInfo, bool isFake,
                                        EActorPriorityType priorityType, bool isInCrowd) {
    if (!actorResInfo) {
        m_actorResLoadType = EActorResLoadType::EActorResLoad_Failed;
        return false;
    }
    m_actorResInfo = std::move(actorResInfo);
    m_actorPriorityType = priorityType;
    m_isFake = isFake;
    useBatch = isInCrowd;
    m_characterAnimator.Rest(isFake);
    return isFake || OrderModel(priorityType == EActorPriorityType::EActorPriority_Story);
}

bool CharacterInstance::OrderModel(bool hasPriority) {
    const bool isUser = m_actorPriorityType == EActorPriorityType::EActorPriority_User;
    Resource::ActorAssemble::Order order{isUser ? EActorType::EActor_User : EActorType::EActor_Character,
                                         ActorManager::GetActorAssetType(m_actorPriorityType),
                                         engine::Bind<&CharacterInstance::OnAssembleAction>(this)};
    // Back to none for each order, so that the outcome of an earlier load does not linger.
    m_actorResLoadType = EActorResLoadType::EActorResLoad_None;
    const auto simple = std::dynamic_pointer_cast<const SimpleCharacterResInfo>(m_actorResInfo);
    // Crowds are drawn from bakes for simple characters alone; with any other description the
    // usual model is built even if useBatch is set.
    if (useBatch && simple)
        m_coming = std::make_unique<Resource::BatchAssemble>(simple->m_ActorPrefab, std::move(order));
    else
        m_coming = Resource::ActorAssemble::Create(m_actorResInfo, std::move(order));
    // m_coming is filled before this call, because OnAssembleAction does nothing while it is
    // empty.
    if (m_coming)
        Resource::ActorAssembleManager::GetInstance().Add(*m_coming, hasPriority);
    return m_coming != nullptr;
}

void CharacterInstance::TakeOff() {
    // The order counts: the animator lets go of the model first, then the body does, and the
    // assembly that owns it goes last.
    m_characterAnimator.Unbind();
    SetModel(nullptr);
    m_worn.reset();
}

bool CharacterInstance::ChangeActorRes(std::shared_ptr<const ActorResInfo> actorResInfo) {
    if (!actorResInfo)
        return false;
    m_characterAnimator.Forget();
    m_actorResInfo = std::move(actorResInfo);
    ClearActorAllFx();
    UnattachAll();
    // The old model is not taken off here; OnAssembleAction does that once the new one is ready.
    if (!m_isFake)
        return OrderModel(false);
    // A hidden body has nobody to keep up appearances for, so the pending order and the old model
    // both go. ChangeShowState orders the new one later.
    m_coming.reset();
    TakeOff();
    m_actorResLoadType = EActorResLoadType::EActorResLoad_None;
    return true;
}

void CharacterInstance::ChangeShowState(bool isFake) {
    const bool wasFake = std::exchange(m_isFake, isFake);
    // A model that is there is merely switched on or off and stays loaded. One is ordered only if
    // none is there, none is on its way and a description is known.
    if (actorObj())
        actorObj()->SetActive(!isFake);
    else if (!isFake && m_actorResInfo && !m_coming)
        OrderModel(false);
    m_characterAnimator.Rest(isFake);
    if (!wasFake || isFake)
        return;
    // Raised on the step from fake to real alone, and emptied afterwards, so that each listener
    // hears it once. The model itself may still be loading.
    becomesReal.Raise();
    becomesReal.Clear();
}

void CharacterInstance::OnAssembleAction() {
    if (!m_coming)
        return;
    // First, so that the next model may take over what this one was made of.
    TakeOff();
    m_worn = std::move(m_coming);
    const Ref<Object> model = m_worn->OnAssemble();
    if (!model) {
        // A failed load also ends in TellLoaded, so whoever waits gets an answer; the old model is
        // gone by then.
        m_worn.reset();
        PlaceModel(nullptr);
        TellLoaded();
        return;
    }
    m_worn->SetRendererLayer(GetObject().Layer());
    model->SetLayer(GetObject().Layer());
    if (CharacterBoneInfo::s_AutoCreateBone1 > 0)
        model->GetOrAddComponent<CharacterBoneInfo>();
    PlaceModel(model);
    EnableDynamicBones();
    // An order is not withdrawn when the body turns fake while it runs, so the model may arrive
    // hidden.
    model->SetActive(!m_isFake);

    m_characterAnimator.Bind(model, m_worn->kinetraControl(), mAnimatorCullingMode);
    if (const auto* const crowd = dynamic_cast<const Resource::BatchAssemble*>(m_worn.get()))
        m_characterAnimator.BindBaked(crowd->Bake());
    // Sets the remembered flag on the new model's materials, which know nothing of it yet.
    SetAvatar(m_isAvatar);
    ProcessWaitAttachObject();
    SetWeaponGray(0);
    TellLoaded();
    // Whoever heard of it may have removed it, or ordered other clothes.
    if (actorObj() != model)
        return;
    // The list moves into the parameter, which is taken by value, and from there back into the
    // field, so it survives.
    SetMaterialColorInfo(std::move(m_materialColorInfo));
    const std::vector<std::string>& animations = m_actorResInfo->m_ActorAnimationList;
    // The first clip of the list is the fallback, and an empty name stands for no clips.
    m_characterAnimator.Resume(animations.empty() ? std::string() : animations.front());
    for (const AttachBoneData& bone : m_attachBoneList)
        m_worn->ForceBone(bone);
}

void CharacterInstance::EnableDynamicBones() {
    const bool isUser = m_EntityType == EEntityType::User;
    // For all other kinds of entity the model's swinging is left as it came.
    if (!isUser && m_EntityType != EEntityType::Player && m_EntityType != EEntityType::Robot)
        return;
    // With the default settings the user's hair swings and another player's does not: true and
    // true and (false or false) is false.
    m_worn->SetSwinging(s_enableDynamicBone && m_enableDynamicBone && (isUser || s_enablePlayerDynamicBone));
}

void CharacterInstance::Clear() {
    // Comes while m_worn is still there, since SetMaterial does nothing without it.
    ClearAllSpecialEffect();
    m_simpleAniFsm.reset();
    m_coming.reset();
    // What hangs on the model goes before it.
    ActorInstance::Clear();
    m_characterAnimator.Clear();
    m_worn.reset();
    mAnimatorCullingMode = engine::AnimatorCulling::Always;
    mPlayerWeaponData = nullptr;
    m_actorPriorityType = EActorPriorityType::EActorPriority_Character;
    m_actorResInfo = nullptr;
    m_enableDynamicBone = true;
    m_materialColorInfo.clear();
    m_attachBoneList.clear();
}

void CharacterInstance::SetElementActive(EActorElementType elementType, bool active) {
    // The model on its way is told too, or the part would be back when it arrives. Orders made
    // later start with all parts shown.
    for (const auto* const model : {&m_worn, &m_coming}) {
        if (*model)
            (*model)->SetElementActive(elementType, active);
    }
}

void CharacterInstance::SetMaterial(engine::Property name, const engine::PropertyValue& value) {
    if (m_worn)
        m_worn->SetMaterial(name, value);
}

void CharacterInstance::SetMaterialColorInfo(std::vector<CharacterColorInfo> info) {
    m_materialColorInfo = std::move(info);
    for (const CharacterColorInfo& colour : m_materialColorInfo) {
        // Colours without a property name stay in the list but are not applied.
        if (!colour.propertyName.empty())
            SetMaterial(colour.propertyName, colour.color);
    }
}

void CharacterInstance::SetAttachBoneParam(const std::string& boneName, Vector3 pos, Vector3 rot, Vector3 scale) {
    if (boneName.empty())
        return;
    // One entry per bone: a second call for the same name overwrites the first, and so no two
    // entries compete for a bone.
    const auto known = std::ranges::find(m_attachBoneList, boneName, &AttachBoneData::boneName);
    AttachBoneData& bone = known == m_attachBoneList.end() ? m_attachBoneList.emplace_back() : *known;
    bone = {boneName, pos, rot, scale};
    if (m_worn)
        m_worn->ForceBone(bone);
}

Ref<engine::Transform> CharacterInstance::GetBoneByNameEx(std::string_view boneName) {
    return m_worn ? m_worn->GetBoneByName(boneName) : Ref<Transform>();
}

void CharacterInstance::SetAvatar(bool isAvatar) {
    m_isAvatar = isAvatar;
    SetMaterial("is_avatar", isAvatar ? 1.0f : 0.0f);
}

void CharacterInstance::PlayDieEffect(bool /*start*/, float elapsedTime) {
    // After 0.1 seconds the factor is 0.25; from 0.4 seconds on it stays at 1.
    SetMaterial("_GrayFactor", engine::Clamp01(elapsedTime * GreyPerSecond));
}

void CharacterInstance::SetHitEffectColor(Colour color) {
    if (s_enableHitEffect)
        SetMaterial("_AddColor", color);
}

void CharacterInstance::PlayHitBlinkEffect(Colour color, float time) {
    SetHitEffectColor(color);
    XjClockMgr::GetInstance().Add(time, engine::Bind(this, [this] { SetHitEffectColor(NoLight); }));
}

void CharacterInstance::ClearAllSpecialEffect() {
    // Set directly and not through SetHitEffectColor, so that the glow also goes when the setting
    // has been switched off.
    SetMaterial("_AddColor", NoLight);
    SetMaterial("_Alpha", 1.0f);
    ClearDieEffect();
}

void CharacterInstance::InitDongbuSimpleAniFsm(std::int32_t id, const std::string& fileId) {
    // The old one has to end before the new one starts on the same body; a plain assignment would
    // destroy it only afterwards.
    m_simpleAniFsm.reset();
    m_simpleAniFsm = SimpleAnimations::Get().Start(*this, id, fileId);
}

void CharacterInstance::SetBoxCollider(Vector3 center, Vector3 size) {
    const Ref<engine::BoxCollider> box = boxCollider();
    box->SetCentre(center);
    box->SetSize(size);
    box->SetEnabled(true);
}

void CharacterInstance::SetControllerBound(Vector3 center, float radius, float height, float skinWidth) {
    // Without a real size the controller stays as it is, switched on or off. A skin width of 0 or
    // less likewise keeps the present one.
    if (radius <= 0 || height <= 0)
        return;
    const Ref<engine::CharacterController> controller = GetObject().GetOrAddComponent<engine::CharacterController>();
    controller->SetCentre(center);
    controller->SetRadius(radius);
    controller->SetHeight(height);
    if (skinWidth > 0)
        controller->SetSkinWidth(skinWidth);
    controller->SetEnabled(true);
}

void CharacterInstance::DisableControllerBound() {
    // Takes in all colliders on the object, whatever their kind; SetBoxCollider and
    // SetControllerBound switch theirs on again.
    for (const Ref<engine::Collider>& collider : GetObject().GetComponents<engine::Collider>())
        collider->SetEnabled(false);
}

Vector3 CharacterInstance::MoveTo(Vector3 pos) {
    GetTransform().SetPosition(pos);
    return pos;
}

engine::Collisions CharacterInstance::ControllerMoveTo(Vector3 pos, Vector3& targetPos) {
    const Ref<engine::CharacterController> controller = GetObject().GetOrAddComponent<engine::CharacterController>();
    // Move wants a distance and not a place: from x = 1 to x = 4 it gets 3. If something stops the
    // body at x = 2, targetPos is 2, which is why the position is read again.
    const engine::Collisions collisions = controller->Move(pos - GetTransform().Position());
    targetPos = GetTransform().Position();
    return collisions;
}

void CharacterInstance::EachFrame() {
    if (m_simpleAniFsm)
        m_simpleAniFsm->OnUpdate();
    if (!useBatch)
        return;
    // When the animator has no frame to give, the three values keep what they had.
    if (const auto frame = m_characterAnimator.TickAnim(engine::Clock::FrameTime())) {
        curFrame = frame->curFrame;
        nextFrame = frame->nextFrame;
        framePassed = frame->framePassed;
    }
}

void CharacterInstance::TellTrigger(engine::Collider& other, const engine::Event<>& event) {
    // Anything on another layer passes through without an event.
    if (other.GetObject().Layer() == LayerUtils::UserLayer)
        event.Raise();
}

}

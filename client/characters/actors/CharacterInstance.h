/*
 * Offers a character's body as one lasting object whose model can be exchanged beneath it.
 * CreateCharacter or ChangeActorRes takes a description, and the model arrives later through a
 * callback; EachFrame then drives the simple animation and a crowd's frames. Animation calls go to
 * one animator that outlasts the single models, while material effects go to the model that is
 * worn and are lost without one. Clear drops the models and sets most choices back, after which
 * CreateCharacter can start anew.
 */
#pragma once

#include "client/characters/actors/ActorAssemble.h"
#include "client/characters/actors/ActorInstance.h"
#include "client/characters/actors/SimpleAnimation.h"
#include "client/characters/animation/CharacterAnimator.h"
#include "engine/base/Setting.h"

namespace Ombrin::Common {

struct PlayerWeaponData;

// The body of a character.
class CharacterInstance final : public ActorInstance {
public:
    // Hair and cloth that swing: at all, and for players other than the user.
    static inline engine::Setting<bool> s_enableDynamicBone{true};
    // Asked in addition to the setting above, which has to be on as well; the user's own body does
    // not depend on it.
    static inline engine::Setting<bool> s_enablePlayerDynamicBone{false};
    // Whoever is hit lights up.
    static inline engine::Setting<bool> s_enableHitEffect{true};

    // Handed to the animator when a model is bound, so a new value counts from the next model on.
    // Clear sets it back.
    engine::AnimatorCulling mAnimatorCullingMode = engine::AnimatorCulling::Always;
    // The weapon that came with a model for which nobody keeps a record.
    std::shared_ptr<PlayerWeaponData> mPlayerWeaponData;

    // False without a description. A fake one loads nothing until it is shown.
    bool CreateCharacter(std::shared_ptr<const ActorResInfo> actorResInfo, bool isFake, EActorPriorityType priorityType,
                         bool useBatch = false);
    // Dresses it anew. The present model stays until the other one is there; one that is not shown just goes.
    bool ChangeActorRes(std::shared_ptr<const ActorResInfo> actorResInfo);

    // Reaches the present model and the one on its way, but is not remembered for later orders.
    void SetElementActive(EActorElementType elementType, bool active);
    // Not remembered: each new model starts again with 0.
    void SetWeaponGray(float factor) { SetMaterial("_GrayWeaponFactor", factor); }
    // These three hold for all models to come.
    void SetMaterialColorInfo(std::vector<CharacterColorInfo> info);
    void SetAttachBoneParam(const std::string& boneName, Vector3 pos, Vector3 rot, Vector3 scale);
    // Just noted here. It is read when a model arrives, so the present one goes on as before.
    void SetDynamicBoneEnable(bool enable) { m_enableDynamicBone = enable; }
    // Neither hit, nor see-through, nor dying.
    void ClearAllSpecialEffect();

    bool IsAnimationPlayEnd() const { return m_characterAnimator.IsAnimationPlayEnd(); }
    std::string GetCurPlayAnimationName() const { return m_characterAnimator.GetCurPlayAnimationName(); }
    std::string GetCurPlayAnimationInfo() const { return m_characterAnimator.GetCurPlayAnimationInfo(); }
    void ClearQueueAnimation() { m_characterAnimator.ClearQueueAnimation(); }
    void ClearAnimationEvent() { m_characterAnimator.ClearAnimationEvent(); }

    // False as long as no model is worn, even if one is on its way.
    bool isVisible() const override { return m_worn && m_worn->isVisible(); }
    void Clear() override;
    bool PlayAnimation(const std::string& animName, const Playing& playing = {},
                       OnAnimationEnd onEnd = nullptr) override {
        return m_characterAnimator.PlayAnimation(animName, playing, std::move(onEnd));
    }
    bool PlayDongbuAnimation(const std::string& fileId) override {
        return m_characterAnimator.PlayDongbuAnimation(fileId);
    }
    void PauseAnimation(bool pause) override { m_characterAnimator.PauseAnimation(pause); }
    bool IsAnimationPlaying() const override { return m_characterAnimator.IsAnimationPlaying(); }
    bool IsAnimationPlaying(const std::string& animName, int loopTimes = 1) const override {
        return m_characterAnimator.IsAnimationPlaying(animName, loopTimes);
    }
    bool QueueAnimation(const std::string& animName, float crossFadeTime, float speed) override {
        return m_characterAnimator.QueueAnimation(animName, crossFadeTime, speed);
    }
    void SetAnimationEventNotify(engine::Delegate<void(const std::string&)> notify) override {
        m_characterAnimator.SetAnimationEventNotify(notify);
    }
    void RegisterAniEvent(const std::string& aniName, float startTime, float loopInterval) override {
        m_characterAnimator.RegisterAniEvent(aniName, startTime, loopInterval);
    }
    void SetAvatar(bool isAvatar) override;
    // Holds for the present model alone; after a change of clothes it has to be set again.
    void PlayAlphaEffect(float alpha) override { SetMaterial("_Alpha", alpha); }
    void PlayDieEffect(bool start, float elapsedTime) override;
    void ClearDieEffect() override { SetMaterial("_GrayFactor", 0.0f); }
    void PlayHitBlinkEffect(engine::Colour color, float time) override;
    void ChangeShowState(bool isFake) override;
    Ref<Transform> GetBoneByNameEx(std::string_view boneName) override;
    // The same as the call below with an empty file id.
    void InitSimpleAniFsm(std::int32_t id) override { InitDongbuSimpleAniFsm(id, {}); }
    void InitDongbuSimpleAniFsm(std::int32_t id, const std::string& fileId) override;
    void ClearSimpleAniFsm() override { m_simpleAniFsm.reset(); }
    void SetBoxCollider(Vector3 center, Vector3 size) override;
    void SetControllerBound(Vector3 center, float radius, float height, float skinWidth) override;
    void DisableControllerBound() override;
    Vector3 MoveTo(Vector3 pos) override;
    engine::Collisions ControllerMoveTo(Vector3 pos, Vector3& targetPos) override;

    void EachFrame() override;
    // Both events are passed on only for colliders on the user's layer.
    void TriggerEntered(engine::Collider& other) override { TellTrigger(other, onTriggerEnter); }
    void TriggerLeft(engine::Collider& other) override { TellTrigger(other, onTriggerExit); }

private:
    // False when no assembly could be made for the description; true says that it was ordered, not
    // that it is there.
    bool OrderModel(bool hasPriority);
    // Called through the order when the assembly is ready, and also when it yields no model.
    void OnAssembleAction();
    void TakeOff();
    // Goes to the worn model and is dropped without one. Whatever must outlast a model needs a
    // field of its own and a step in OnAssembleAction.
    void SetMaterial(engine::Property name, const engine::PropertyValue& value);
    void SetHitEffectColor(engine::Colour color);
    void EnableDynamicBones();
    static void TellTrigger(engine::Collider& other, const engine::Event<>& event);

    // Kept after loading, because a fake body orders its model from it later and each new model
    // takes its first animation from it.
    std::shared_ptr<const ActorResInfo> m_actorResInfo;
    EActorPriorityType m_actorPriorityType = EActorPriorityType::EActorPriority_Character;
    // The model that is there, and the one that is to take its place.
    std::unique_ptr<Resource::ActorAssemble> m_worn, m_coming;
    CharacterAnimator m_characterAnimator;
    // Declared after the animator and the models, so that it is destroyed before them; Clear ends
    // it ahead of them too.
    std::unique_ptr<SimpleAnimation> m_simpleAniFsm;
    bool m_enableDynamicBone = true;
    // Set again on each model that arrives, as is the list of bones below, which has one entry per
    // bone name.
    std::vector<CharacterColorInfo> m_materialColorInfo;
    std::vector<AttachBoneData> m_attachBoneList;
};

}

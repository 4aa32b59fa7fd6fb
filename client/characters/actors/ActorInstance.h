#pragma once

#include "client/characters/actors/CharacterBoneInfo.h"
#include "client/characters/animation/PlayAnimationParameter.h"
#include "client/characters/base/Playing.h"
#include "client/core/neighbours/EntityServices.h"
#include "engine/animation/Animator.h"
#include "engine/life/Event.h"
#include "engine/physics/CharacterController.h"

namespace Ombrin::Common {

// How a body hangs on a bone of another one.
struct ActorJoint {
    // Its own bone that comes to lie there.
    std::string bone;
    // In the axes of the other's.
    engine::Vector3 offset{0};
    // In sight also before the other one's model is there.
    bool isImmediate = false;
};

// The body of an entity, of an item, or of a figure in a panel. The component stands on a holder, which exists from the
// start and is what others move; the model comes below it once it is loaded. ActorManager hands bodies out and takes
// them back.
//
// All of this may be asked while the model loads or is not shown: what hangs on a bone waits for it, and the animation
// that was asked for last is played when the model comes.
class ActorInstance : public engine::Component {
protected:
    template <class T>
    using Ref = engine::Ref<T>;
    using Object = engine::Object;
    using Transform = engine::Transform;
    using Vector3 = engine::Vector3;
    using Quaternion = engine::Quaternion;

public:
    // Whose body it is; 0 and none without an entity.
    std::int32_t m_EntityID = 0;
    std::optional<EEntityType> m_EntityType;
    // Set by the entity in each frame: how far the body is off the ground because it was knocked up.
    float m_JiFeiHeight = 0;
    // It is drawn in a crowd, by the frames of a bake.
    bool useBatch = false;
    int curFrame = 0;
    int nextFrame = 0;
    float framePassed = 0;
    // The player came into its trigger volume, or left it.
    engine::Event<> onTriggerEnter, onTriggerExit;
    // All effects that hang on it are to go, but those that outlive it.
    engine::Event<ActorInstance&> losesEffects;
    // Once, when a fake one is to be shown after all: effects that were meant for it can begin.
    engine::Event<> becomesReal;

    // Absent while nothing is loaded.
    const Ref<Object>& actorObj() const { return m_actorObj; }
    // How many models it has had. The next one may stand on the same object.
    int modelCount() const { return m_modelCount; }
    EActorResLoadType actorResLoadType() const { return m_actorResLoadType; }
    // It stands in for one that is not worth a model now.
    bool isFake() const { return m_isFake; }
    Ref<engine::Animator> animator() const;
    // On the holder; made, as a trigger, when it is first asked for.
    Ref<engine::BoxCollider> boxCollider();

    // Called once, with success or without it; at once when the model has been loaded already, or has failed.
    void AddLoadedCallback(engine::Delegate<void(bool)> callback);

    Ref<Transform> GetBoneByIndex(EBoneType bone) const;
    // The holder stands in for one that is missing.
    Ref<Transform> GetBoneOrSelf(EBoneType bone) const;
    // The holder when there is no such bone, and none.
    Ref<Transform> GetBoneByName(std::string_view boneName);
    virtual Ref<Transform> GetBoneByNameEx(std::string_view boneName);
    Vector3 GetHitPos() { return GetBoneOrSelf(EBoneType::UI_Hit_Maozi)->Position(); }
    Vector3 GetHeadPos() { return GetBoneOrSelf(EBoneType::UI_HeadName)->Position(); }

    // The holder's size, and the model's in it.
    void SetLogicScale(float scale) { GetTransform().SetLocalScale(Vector3(scale)); }
    void SetScale(float scale);
    void SetRotation(Quaternion rotation) { GetTransform().SetRotation(rotation); }
    // From `rotation` towards the present one by `t`.
    void AngleRotation(Quaternion rotation, float t);
    // The model stands straight in its holder again, and the holder has its own size.
    void Reset();

    // Hangs another body on a bone of this one, which owns it from now on. True when it hangs already; otherwise it
    // waits for the model.
    bool AttachActorInstance(const Ref<ActorInstance>& attachInstance, const std::string& attachedBone,
                             const ActorJoint& joint = {});
    // Any other object, with the offset in the world's axes.
    bool AttachObjcetByBoneIndex(const Ref<Transform>& attachTrans, EBoneType bone, Vector3 offset);
    bool RemoveWaitProcessObject(const Ref<Transform>& attachTrans);
    // Gives it back to the actors' root, as it was.
    bool UnattachInstance(const Ref<ActorInstance>& attachInstance);
    // Removes them all.
    void UnattachAll();
    bool IsInstanceAttach(const Ref<ActorInstance>& actor) const;
    // Moves the model in its holder until this bone lies at the holder's own place, turned like it; so do all models to
    // come, until it is reset.
    bool SelfOffsetByBoneName(const std::string& boneName);
    bool SelfOffsetByBoneIndex(EBoneType bone);

    // Of this body and of all that hang on it.
    void ClearActorAllFx();

    // What follows is for bodies that can do it; an item can't.
    virtual bool isVisible() const { return true; }
    virtual void Clear();
    virtual bool PlayAnimation(const std::string& /*animName*/, const Playing& = {},
                               KinetraControlUtil::OnAnimationEnd = nullptr) {
        return false;
    }
    virtual bool PlayDongbuAnimation(const std::string& /*fileId*/) { return false; }
    virtual void PauseAnimation(bool /*pause*/) {}
    virtual bool IsAnimationPlaying() const { return false; }
    virtual bool IsAnimationPlaying(const std::string& /*animName*/, int /*loopTimes*/ = 1) const { return false; }
    // The cross-fade is in milliseconds.
    virtual bool QueueAnimation(const std::string& /*animName*/, float /*crossFadeTime*/, float /*speed*/) {
        return false;
    }
    virtual void SetAnimationEventNotify(engine::Delegate<void(const std::string&)>) {}
    virtual void RegisterAniEvent(const std::string& /*aniName*/, float /*startTime*/, float /*loopInterval*/) {}
    // It is shown in a panel.
    virtual void SetAvatar(bool isAvatar) { m_isAvatar = isAvatar; }
    virtual void PlayAlphaEffect(float /*alpha*/) {}
    // Grey after 0.4 seconds of death.
    virtual void PlayDieEffect(bool /*start*/, float /*elapsedTime*/) {}
    virtual void ClearDieEffect() {}
    virtual void PlayHitBlinkEffect(engine::Colour /*color*/, float /*time*/) {}
    virtual void ChangeShowState(bool isFake) { m_isFake = isFake; }
    void BecomeReal() { ChangeShowState(false); }
    virtual void InitSimpleAniFsm(std::int32_t /*id*/) {}
    virtual void InitDongbuSimpleAniFsm(std::int32_t /*id*/, const std::string& /*fileId*/) {}
    virtual void ClearSimpleAniFsm() {}
    virtual void SetBoxCollider(Vector3 /*center*/, Vector3 /*size*/) {}
    virtual void SetControllerBound(Vector3 /*center*/, float /*radius*/, float /*height*/, float /*skinWidth*/) {}
    virtual void DisableControllerBound() {}
    // Where it is afterwards.
    virtual Vector3 MoveTo(Vector3 pos) { return pos; }
    // Stops at what is solid, and tells where that was.
    virtual engine::Collisions ControllerMoveTo(Vector3 pos, Vector3& targetPos);

    void Destroyed() override;

protected:
    // With its bone table. None takes the present one out.
    void SetModel(const Ref<Object>& model);
    // What was loaded stands in the holder from now on; none when the load failed.
    void PlaceModel(const Ref<Object>& model);
    // Turns the model as it was asked for, and hangs on it what waits.
    void ProcessWaitAttachObject();
    void TellLoaded();

    EActorResLoadType m_actorResLoadType = EActorResLoadType::EActorResLoad_None;
    bool m_isFake = false;
    bool m_isAvatar = false;
    float m_Scale = 1;

private:
    using BoneKey = std::variant<EBoneType, std::string>;
    struct WaitAttachObject {
        Ref<Transform> object;
        BoneKey bone;
        Vector3 offset;
    };
    bool StandOnAnchor();

    Ref<Object> m_actorObj;
    int m_modelCount = 0;
    Ref<CharacterBoneInfo> m_characterBoneInfo;
    engine::Delegate<void(bool)> m_actorResLoadedComplete;
    std::vector<WaitAttachObject> m_waitAttachObjectList;
    std::vector<Ref<ActorInstance>> m_attachingInstanceList;
    // The bone on which the model stands.
    std::optional<BoneKey> m_anchor;
};

}

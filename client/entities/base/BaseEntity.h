#pragma once

#include "client/characters/base/AnimatedEntity.h"
#include "client/entities/base/EntityDisplay.h"
#include "client/entities/base/EntityTypes.h"
#include "engine/navigation/Navigation.h"

namespace Ombrin {

// Anything that the game world holds: a character, a bullet, something that was dropped. EntityManager lists it, and
// EntityPoolManager keeps the object between two lives.
//
// An entity lives from its record to its removal. A Ref to it, and whatever is put off for it (a task, a timer, a
// tween, a callback), belongs to that life and ends with it, although the object goes on for others.
class BaseEntity : public engine::Mortal, public Common::AnimatedEntity {
public:
    static constexpr float C_ROTATION_TIME = 0.2f; // seconds of a turn

    BaseEntity() : m_entityDisplay(*this) {}
    ~BaseEntity() override;

    // Begins a life. False when the record is not enough for one.
    bool CreateEntity(PBProto::PBEntityData record);
    // Ends it.
    virtual void Clear();

    std::int32_t entityID() const { return m_entityID; }
    // The entity's own copy of its record; none between two lives.
    PBProto::PBEntityData* pbEntityData() { return m_pbEntityData.get(); }
    const PBProto::PBEntityData* pbEntityData() const { return m_pbEntityData.get(); }
    std::int32_t ownerID() const { return m_pbEntityData ? m_pbEntityData->owner_id() : 0; }
    EEntityStateType entityStateType() const { return m_present.state; }
    EEntityShowState entityShowState() const { return m_present.showState; }
    EEntityLogicType entityLogicType() const { return m_present.logicType; }
    void SetEntityLogicType(EEntityLogicType type) { m_present.logicType = type; }
    EntityDisplay& entityDisplay() { return m_entityDisplay; }
    const EntityDisplay& entityDisplay() const { return m_entityDisplay; }

    // What it is. The kind that it reports may differ from the one under which its object is pooled.
    virtual EEntityType entityType() const = 0;
    virtual int layerMask() const = 0;
    virtual std::int32_t GetSheetID() const { return 0; }
    // The areas of the navigation mesh on which it may go.
    virtual engine::AreaMask pathLayer() const;

    bool IsUser() const override { return entityType() == EEntityType::User; }
    bool IsPlayer() const { return entityType() == EEntityType::Player || entityType() == EEntityType::Robot; }
    bool IsPlayerOrUser() const { return entityType() == EEntityType::Player || IsUser(); }
    // No robot: the server knows it as a player too.
    bool IsRealPlayer() const;
    bool IsRealPlayerOrUser() const { return IsRealPlayer() || IsUser(); }
    bool IsNpc() const { return entityType() == EEntityType::NPC; }
    // Another player's.
    bool IsPet() const { return entityType() == EEntityType::Pet; }
    bool IsUserPet() const { return entityType() == EEntityType::UserPet; }
    bool IsPetEntity() const { return IsPet() || IsUserPet(); }
    // Moves by its own input; all others move as the server says.
    bool IsMyEntity() const { return IsUser() || IsUserPet(); }
    bool IsDropItem() const { return entityType() == EEntityType::DropItem; }
    bool IsOperationNpc() const { return entityType() == EEntityType::Operation_Npc; }
    bool IsMonster() const;
    bool IsDead() const override { return m_present.state == EEntityStateType::EEntityState_Death; }

    // Once a frame, by EntityManager.
    virtual void OnUpdate(double time, float deltaTime);

    virtual void Show(EEntityShowState state) { m_present.showState = state; }
    // A fake one is shown without a model, and only remembers its effects.
    bool isUseFake() const { return m_present.isUseFake; }
    void OnChangeShowState(bool fake);
    // It stays fake until somebody wants to see it.
    virtual bool IsWanted() const { return true; }
    virtual void OnShowEntityObj() {}
    virtual void OnHideEntityObj() {}
    // Exempt from the limits on how many are shown.
    bool isAlwaysVisibility() const { return m_present.isAlwaysVisibility; }
    void SetAlwaysVisibility(bool always);
    // To the player, on the ground and roughly.
    float userDistance() const { return m_present.userDistance; }
    // Drawn together with all others of its sheet.
    bool useBatch() const { return m_present.useBatch; }
    void SetUseBatch(bool batch) { m_present.useBatch = batch; }

    // Place and turn. The logical place is where the server and the ground take it to be.
    engine::Vector3 position() const { return m_pos; }
    engine::Vector3 logicPosition() const { return m_logicPos; }
    virtual void SetPosition(engine::Vector3 pos) { OnlySetPosition(pos); }
    void OnlySetPosition(engine::Vector3 pos) { m_pos = m_logicPos = pos; }
    void SetShownPosition(engine::Vector3 pos) { m_pos = pos; }
    void SetLogicPosition(engine::Vector3 pos) { m_logicPos = pos; }
    void SetPositionY(float y) { m_pos.y = m_logicPos.y = y; }
    void SetLogicPositionY(float y) { m_logicPos.y = y; }
    engine::Quaternion rotation() const { return m_entityRot; }
    void SetRotation(engine::Quaternion rotation);
    engine::Vector3 forward() const { return m_entityRot * engine::Forward; }
    void SetForward(engine::Vector3 direction);
    // On the ground.
    void LookAt(engine::Vector3 target);
    virtual float GetRotationTime() const { return C_ROTATION_TIME; }
    void SetLocalScale(engine::Vector3 scale);
    virtual engine::Vector3 GetHeadPosition();

    // What the server says of its moves; a character follows them.
    virtual void InitEntity3DInfo(engine::Vector3 /*position*/, engine::Vector3 /*forward*/) {}
    virtual void SetServerMoveData(engine::Vector3 /*position*/, float /*angle*/, float /*speed*/,
                                   engine::Vector3 /*flyDirection*/) {}
    virtual void SetServerForceMovingData(engine::Vector3 /*position*/, float /*angle*/, float /*speed*/) {}

    // Sets of effects that hang on it, by their ids.
    void AddAttachFx(std::int32_t fxId, Common::EFxType type = Common::EFxType::EFx_Count);
    void RemoveAttachFxByID(std::int32_t fxId);
    // Together with all others that look the same.
    void RemoveAttachFxByIDName(std::int32_t fxId);
    // Those of its clothes.
    void AddBodyFxList(const std::vector<std::int32_t>& fxIds);
    void RemoveBodyFxList();
    // That of a task; 0 for none.
    void AddTaskFx(std::int32_t fxId);
    void RemoveTaskFx() { AddTaskFx(0); }
    void RemoveAllAttachFx();

    // Pets and others that it owns, in the order of their coming. The function may remove any of them.
    void AllHoldersDoFunc(const std::function<void(BaseEntity&)>& function);

    // For Common::AnimatedEntity.
    std::int32_t EntityID() const override { return m_entityID; }
    engine::Vector3 LogicPosition() const override { return m_logicPos; }
    engine::Quaternion Rotation() const override { return m_entityRot; }
    engine::Ref<Common::ActorInstance> Actor() const override { return m_entityDisplay.ActorInstance(); }
    Common::EFxType FxType(Common::FxCause cause = Common::FxCause::Itself) const override;
    bool IsHeard() const override { return IsMyEntity(); }
    std::string Describe() const override;

    bool m_IsNewBie = false;

protected:
    // Fills the entity from its record.
    virtual bool BuildEntity() = 0;
    // In the first step after that.
    virtual bool BuildEntityEnd() { return true; }

    void SetStateType(EEntityStateType state) { m_present.state = state; }
    void SetUseFake(bool fake) { m_present.isUseFake = fake; }
    void SetUserDistance(float distance) { m_present.userDistance = distance; }
    float DefaultHeadHeight() const;
    // A fake entity only remembers its effects.
    void RecordAllAttachFx();
    void RevertAllAttachFxFromCache();
    // Those that wait now do so until the entity has its own form again.
    void KeepEffectsUnderForm() { m_effects.underForm.merge(m_effects.waiting); }
    void ForgetForm() { m_effects.waiting.merge(m_effects.underForm); }

    // Seconds that are left of the present turn.
    float m_angleStaTime = 0;
    // The next turn is shown at once.
    bool m_hasInitAngle = true;

private:
    friend class EntityPoolManager;

    // What is known of the present life. Clear replaces it as a whole.
    struct Present {
        EEntityStateType state = EEntityStateType::EEntityState_Normal;
        EEntityShowState showState = EEntityShowState::ShowFull;
        EEntityLogicType logicType = EEntityLogicType::EEntityLogic_None;
        bool isBuilt = false;
        bool isUseFake = false;
        bool isAlwaysVisibility = false;
        bool useBatch = false;
        float userDistance = 0;
        // Which of EntityManager's counters it has raised.
        bool isCounted = false, isCountedReal = false;
    };
    struct AttachedEffects {
        // Those that wait while the entity is fake, or has another form.
        std::set<std::int32_t> waiting, underForm;
        // The effects that each set has made.
        std::map<std::int32_t, std::vector<std::int32_t>> shown;
        std::map<std::int32_t, Common::EFxType> types;
        std::vector<std::int32_t> body;
        std::int32_t task = 0;
    };

    void LoadEntity3DData();
    void Count(bool exists);
    void Attach(std::int32_t fxId);
    template <class Remove>
    void Detach(std::int32_t fxId, Remove remove);

    // Under which the pool keeps the object.
    EEntityType m_createEntityType = EEntityType::NPC;
    std::int32_t m_entityID = 0;
    std::unique_ptr<PBProto::PBEntityData> m_pbEntityData;
    EntityDisplay m_entityDisplay;
    Present m_present;
    AttachedEffects m_effects;
    engine::Vector3 m_pos{0}, m_logicPos{0};
    engine::Quaternion m_entityRot{1, 0, 0, 0};
};

}

#pragma once

#include "client/characters/base/AnimatedEntity.h"
#include "client/entities/base/EntityDisplay.h"
#include "client/entities/base/EntityTypes.h"

namespace Ombrin {

class BaseEntity;

// One life of an entity: from its record to its removal. Entities are pooled and live many lives, so whatever is put
// off for one (a task, a timer, a tween, a callback, an effect) hangs on its life and ends with it. Who wants to
// remember an entity holds a Ref to this.
class EntityLife : public engine::Mortal {
public:
    explicit EntityLife(BaseEntity& entity) : m_entity(entity) {}
    BaseEntity& Entity() const { return m_entity; }
    std::string Describe() const override;

private:
    BaseEntity& m_entity;
};

// Anything that the game world holds: a character, a bullet, something that was dropped. EntityManager lists it, and
// EntityPoolManager keeps the object between two lives.
class BaseEntity : public engine::Mortal, public Common::AnimatedEntity {
public:
    static constexpr float C_ROTATION_TIME = 0.2f; // seconds of a turn

    BaseEntity();
    ~BaseEntity() override;

    // Begins a life. False when the record is not enough for one.
    bool CreateEntity(const PBProto::PBEntityData& record);
    // Ends it: whatever hangs on the life dies first.
    virtual void Clear();
    // Absent between two lives.
    engine::Ref<EntityLife> life() const { return m_life.get(); }

    std::int32_t entityID() const { return m_EntityID; }
    // The entity's own copy of its record; none between two lives.
    PBProto::PBEntityData* pbEntityData() { return m_PBEntityData.get(); }
    const PBProto::PBEntityData* pbEntityData() const { return m_PBEntityData.get(); }
    std::int32_t ownerID() const { return m_PBEntityData ? m_PBEntityData->owner_id() : 0; }
    EEntityStateType entityStateType() const { return m_StateType; }
    EEntityShowState entityShowState() const { return m_EntityShowState; }
    EEntityLogicType entityLogicType() const { return m_CurEntityLogicType; }
    void SetEntityLogicType(EEntityLogicType type) { m_CurEntityLogicType = type; }
    virtual EntityDisplay& entityDisplay() { return m_EntityDisplay; }
    const EntityDisplay& entityDisplay() const { return m_EntityDisplay; }

    // What it is. The kind that it reports may differ from the one under which its object is pooled.
    virtual EEntityType entityType() const = 0;
    virtual int layerMask() const = 0;
    virtual std::int32_t GetSheetID() const { return 0; }
    // The areas of the navigation mesh on which it may go.
    virtual std::uint32_t pathLayer() const;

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
    bool IsDead() const override { return m_StateType == EEntityStateType::EEntityState_Death; }

    // Once a frame, by EntityManager.
    virtual void OnUpdate(double time, float deltaTime);

    // Shown. A fake one has no model, and keeps a list of its effects.
    virtual void Show(EEntityShowState state) { m_EntityShowState = state; }
    bool isUseFake() const { return m_IsUseFake; }
    void OnChangeShowState(bool fake);
    virtual void OnShowEntityObj() {}
    virtual void OnHideEntityObj() {}
    virtual void SetObjShowState(bool useFake);
    // Exempt from the limits on how many are shown.
    bool isAlwaysVisibility() const { return m_IsAlwaysVisibility; }
    void SetAlwaysVisibility(bool always);
    // To the player, on the ground and roughly.
    float userDistance() const { return m_UserDistance; }
    bool useBatch = false;

    // Place and turn. The logical place is where the server and the ground take it to be.
    engine::Vector3 position() const { return m_Pos; }
    engine::Vector3 logicPosition() const { return m_LogicPos; }
    virtual void SetPosition(engine::Vector3 pos, bool markLogicPos = true) { OnlySetPosition(pos, markLogicPos); }
    void OnlySetPosition(engine::Vector3 pos, bool markLogicPos = true);
    void SetLogicPosition(engine::Vector3 pos) { m_LogicPos = pos; }
    void SetPositionY(float y, bool markLogicY = true);
    void SetLogicPositionY(float y) { m_LogicPos.y = y; }
    engine::Quaternion rotation() const { return m_EntityRot; }
    void SetRotation(engine::Quaternion rotation);
    engine::Vector3 forward() const;
    void SetForward(engine::Vector3 direction);
    void LookAt(engine::Vector3 target);
    virtual float GetRotationTime() const { return C_ROTATION_TIME; }
    void SetLocalScale(engine::Vector3 scale);
    virtual engine::Vector3 GetHeadPosition();

    // What the server says of its moves; a character follows them.
    virtual void InitEntity3DInfo(engine::Vector3 /*position*/, engine::Vector3 /*forward*/) {}
    virtual void SetServerMoveData(engine::Vector3 /*position*/, float /*angle*/, float /*speed*/,
                                   engine::Vector3 /*flyDirection*/) {}
    virtual void SetServerForceMovingData(engine::Vector3 /*position*/, float /*angle*/, float /*speed*/) {}

    // Effect sets that hang on it, by their ids.
    void AddAttachFx(std::int32_t fxId, Common::EFxType type = Common::EFxType::EFx_Count);
    void RemoveAttachFxByID(std::int32_t fxId);
    void RemoveAttachFxByIDName(std::int32_t fxId);
    void AddBodyFxList(const std::vector<std::int32_t>& fxIds);
    void RemoveBodyFxList();
    void AddTaskFx(std::int32_t fxId);
    void RemoveTaskFx() { AddTaskFx(0); }
    void RemoveAllAttachFx();

    // Pets and others that it owns, in the order of their coming. The function may remove any of them.
    void AllHoldersDoFunc(const std::function<void(BaseEntity&)>& function);

    // For Common::AnimatedEntity.
    std::int32_t EntityID() const override { return m_EntityID; }
    engine::Vector3 LogicPosition() const override { return m_LogicPos; }
    engine::Quaternion Rotation() const override { return m_EntityRot; }
    engine::Ref<Common::ActorInstance> Actor() const override { return m_EntityDisplay.ActorInstance(); }
    Common::EFxType FxType(bool isSkill, bool isHit) const override;
    bool IsHeard() const override { return IsMyEntity(); }
    std::string Describe() const override;

    bool m_IsNewBie = false;

protected:
    // Fills the entity from its record.
    virtual bool BuildEntity() = 0;
    // In the first step after that.
    virtual bool BuildEntityEnd() { return true; }
    virtual void DebugFunc() {}

    void SetStateType(EEntityStateType state) { m_StateType = state; }
    // A fake entity only remembers its effects.
    void RecordAllAttachFx();
    void RevertAllAttachFxFromCache();

    float m_UserDistance = 0;
    // Seconds that are left of the present turn.
    float m_AngleStaTime = 0;
    // The next turn is shown at once.
    bool m_HasInitAngle = true;

private:
    friend class EntityPoolManager;
    friend class EntityHoldManager;

    // What is remembered of effect sets. Cleared as a whole.
    struct AttachedEffects {
        // Those that wait while the entity is fake.
        std::vector<std::int32_t> waiting;
        // The effects that each set has made.
        std::map<std::int32_t, std::vector<std::int32_t>> shown;
        std::map<std::int32_t, Common::EFxType> types;
        std::vector<std::int32_t> body;
        std::int32_t task = 0;
    };

    void LoadEntity3DData();

    std::unique_ptr<EntityLife> m_life;
    std::int32_t m_EntityID = 0;
    std::unique_ptr<PBProto::PBEntityData> m_PBEntityData;
    EEntityStateType m_StateType = EEntityStateType::EEntityState_Normal;
    EEntityShowState m_EntityShowState = EEntityShowState::ShowFull;
    EntityDisplay m_EntityDisplay;
    EEntityLogicType m_CurEntityLogicType = EEntityLogicType::EEntityLogic_None;
    AttachedEffects m_effects;
    bool mInited = false;
    bool m_IsUseFake = false;
    bool m_IsAlwaysVisibility = false;

    engine::Vector3 m_Pos{0}, m_LogicPos{0};
    engine::Quaternion m_EntityRot{1, 0, 0, 0};

    // Under which kind the pool files the object, and whether it waits there.
    std::int32_t m_CreateEntityType = 0;
    bool m_IsInPool = false;
};

}

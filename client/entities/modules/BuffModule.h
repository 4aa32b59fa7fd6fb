#pragma once

#include "client/entities/combat/AnimationFxManager.h"
#include "client/entities/modules/BaseEntityModule.h"
#include "engine/base/Setting.h"
#include "schema/config/buff.pb.h"

namespace PBProto {
class PBBuffList;
}

namespace Ombrin {

// A state that lasts for a while. Times are milliseconds; the end is by the tick of NativeTime.
struct EntityBuffInfo {
    std::int32_t m_BuffID = 0;
    const Common::Config::CfgBuffSheet* m_CfgBuffSheet = nullptr;
    std::int64_t m_BuffEndTime = 0;
    std::int32_t m_AllTimes = 0;
    std::int32_t m_BuffCnt = 0;
    bool m_IsPermanent = false;
    bool m_IsActive = false;
    // Of what is seen of it.
    Common::EFxType m_FxType = Common::EFxType::EFx_Count;
    // It began before the character took another form, and is seen again after that.
    bool m_isUnderForm = false;

    // The part of its time that has passed.
    float GetCurPercent() const;
};

// What lasts for a while on a character, and what it forbids.
class BuffModule : public BaseEntityModule {
    using Sheet = Common::Config::CfgBuffSheet;

public:
    // The kind of buffs that carry an effect, such as a stun.
    static inline engine::Setting<int> s_stateBuffType{4};
    // The effects follow from the buffs; else the server tells them.
    static inline engine::Setting<bool> s_CheckState{true};

    using BaseEntityModule::BaseEntityModule;

    // What the server says of a buff. Times are milliseconds.
    struct Notice {
        std::int32_t buffID = 0, buffConfID = 0;
        // Who gave it; -1 where that is not told.
        std::int32_t actorID = -1;
        // -1 for ever.
        std::int32_t remainTime = 0, allTime = 0;
        std::int32_t count = 0;
        bool isActive = false;
        // Of a knock-up, or a knock-down.
        std::int32_t jifeiTime = 0, jifeiUpTime = 0;
        float jifeiHeight = 0, jifeiHeight2 = 0;
    };
    // One that is there already is refreshed.
    void AddBuff(const Notice& notice);
    void RemoveBuff(std::int32_t buffID);
    void InitBuffByList(const PBProto::PBBuffList& buffs);
    // The server's list of the effects in force.
    void InitBuffEffects(const std::vector<std::int32_t>& effects);
    void OnUpdate(float deltaTime) override;
    void Clear() override;

    bool IsCanMove() const;
    bool IsCanRotation() const;
    bool IsCanAttacked() const;
    // By the effects that must be there, and those that must not. With a reminder the player hears which.
    bool IsCanUseSkill(std::int32_t mustbe_mask, std::int32_t canntbe_mask, bool reminder) const;
    // By how much the newest buff widens it.
    float GetBuffModifyRange(std::int32_t skillID) const;

    // Those that the interface lists, in its order.
    std::vector<EntityBuffInfo> GetShowBuffList() const;

    // A buff that the player may cancel, or switch off and on; 0 for none.
    struct Choice {
        std::int32_t buff = 0;
        bool canCancel = false, canActivate = false, isActive = false;
    };
    const Choice& choice() const { return m_state.choice; }

    // The character's size, by its buffs.
    void ActionBuffScale();
    // Out of sight, and back.
    void ClearAllBuffAfx();
    void InitAllBuffAfx();
    void SetUnderForm(bool isUnderForm);

    static std::int32_t GetBuffShowID(const Sheet& sheet, std::int32_t count);

private:
    // What is seen of one effect, for all buffs that show it.
    struct BuffShowAfxInfo {
        std::int32_t m_afxID = 0;
        std::int32_t m_weight = 0;
        AnimationFxManager::AnimationFxSetData shown;
    };
    struct State {
        // The newest first.
        std::vector<EntityBuffInfo> buffs;
        // None before the first buff that carries one.
        std::optional<std::vector<std::int32_t>> effects;
        bool areEffectsOld = false, isTransformOld = false;
        Choice choice;
    };

    void Refresh(EntityBuffInfo& buff, const Sheet& sheet, const Notice& notice);
    void Add(const Sheet& sheet, const Notice& notice);
    // Gives the second at which its animation should begin.
    std::optional<float> KnockAbout(const Sheet& sheet, const Notice& notice);
    void DestoryBuff(const EntityBuffInfo& buff);
    void Choose(const Choice& choice);

    void CheckBuffEffects();
    void SyncUserBuffEffects2Lua() const;
    void CheckTransformBuff();
    bool HasEffect(std::initializer_list<std::int32_t> effects) const;
    // Whoever shows buffs hears of it.
    void SetShowBuffListDirty();

    AnimationFxManager::AnimationFxSetData ShowSet(std::int32_t afxId, Common::EFxType fxType) const;
    void AddBuffAfxID(const EntityBuffInfo& buff);
    // Unless another buff shows it.
    void RemoveBuffAfxID(std::int32_t afxId);

    State m_state;
    // So many are seen at once.
    std::vector<BuffShowAfxInfo> m_showAfxArr;
};

}

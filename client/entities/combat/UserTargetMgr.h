#pragma once

#include "client/core/base/BaseManager.h"
#include "engine/base/Setting.h"

namespace Ombrin {

namespace Common::Config {
class CfgSkillLogicSheet;
}

class BaseEntity;
class CharacterEntity;
class UserEntity;

// Whom the player aims at: chosen by a skill, by touch or by the player's button. A ring marks him, and the scripts
// hear of every change.
class UserTargetMgr : public Singleton<UserTargetMgr> {
    using Skill = Common::Config::CfgSkillLogicSheet;

public:
    using Ids = std::vector<std::int32_t>;

    // Seconds for which an earlier target is passed over, and how many are remembered.
    static inline engine::Setting<float> s_target_remove_time{60};
    static inline engine::Setting<int> s_max_old{20};
    // Seconds in which nobody new is fought back.
    static inline engine::Setting<float> s_FightBackLock{15};

    // 0 for nobody.
    std::int32_t GetTargetID() const { return m_targetId; }
    void SetTargetForUserEntity(std::int32_t entityId);
    void OnEntityDie(std::int32_t entityId);
    void OnLookChanged(std::int32_t entityId);
    // The player wants another one.
    void ChangeTarget();

    // Above 0 only creatures of this sheet are targets.
    std::int32_t task_npc_id() const { return m_taskNpcId; }
    void SetTaskNpcId(std::int32_t sheetId) { m_taskNpcId = sheetId; }
    // The head of a new target shows what is known of it.
    bool IsCanPickTarget = true;

    // 0 for nobody.
    std::int32_t GetTargetBySkill(std::int32_t sourceId, const Skill& skill) const;
    bool IsValidTarget(const CharacterEntity& source, const Skill& skill, std::int32_t targetId) const;
    // `isBlocked`, where it is given, becomes true when only the rider's place forbids it.
    static bool IsValidRange(std::int32_t sourceId, const Skill& skill, std::int32_t targetId,
                             bool* isBlocked = nullptr);
    static float GetCanAttackRange(const Skill& skill, const CharacterEntity& source, const CharacterEntity& target);

    // Those that the skill may have, the best first; and what can be gathered after them.
    static Ids MaskEntityListBySkillAndSort(const Ids& entities, const Skill& skill, const UserEntity& user);
    static Ids GetTargetEntityList(const Ids& entities, const Skill& skill, const UserEntity& user);
    // By the player's usual attack.
    static Ids GetTargetEntityList(const Ids& entities);

    // Players who have attacked the player, while the scene wants them fought back.
    bool enable_fight_back() const { return m_enableFightBack; }
    void SetFightBack(bool enable);
    void AddFightBackPlayer(const CharacterEntity& attacker);
    void ClearFightBackPlayer(int clear_code, bool cd_cooling = true);
    void CheckUserFightBack();
    // The target, after a change to one of them where that is due.
    std::int32_t CheckFightBackID();

    void OnUpdate(float frameTime) override;
    void OnReConnect() override { SetTargetForUserEntity(0); }
    void Clear() override { SetTargetForUserEntity(0); }

protected:
    void OnInit() override;

private:
    // When it may be chosen again, by the clock of the device.
    struct OldTarget {
        std::int32_t entity_id;
        double remove_time;
    };

    void ShowCircle();
    void AddOldTarget(std::int32_t entityId);
    bool IsOldTarget(std::int32_t entityId) const;

    std::int32_t m_targetId = 0;
    std::int32_t attachEffectRuntimeID = 0;
    std::int32_t m_taskNpcId = 0;
    std::vector<OldTarget> m_oldList;
    double m_oldRefreshTime = 0;
    bool m_enableFightBack = false;
    Ids m_fightBackList;
    double m_fightTimeLock = 0;
};

}

#pragma once

#include "client/characters/states/StateManager.h"

namespace Ombrin {

class CharacterEntity;
class DropItemEntity;
class UserEntity;

// Walks while the character moves, and stands when it does not, unless it has something better to do.
class LogicMoveState final : public LogicState {
public:
    // The owner holds it, and so outlives it.
    explicit LogicMoveState(CharacterEntity& owner) : m_owner(owner) {}
    void OnUpdate() override;

private:
    CharacterEntity& m_owner;
};

// The player fights by himself: he uses his skills on whom he finds, picks up what lies around, gathers, and goes back
// to where he began. Once nothing is left to do, his task goes on.
class LogicUserAutoFightState final : public LogicState {
public:
    // A skill that waits may end the one that is being cast.
    static inline engine::Setting<bool> sEnableSkillBreakSkill{true};
    // He uses his XP skill, too.
    static inline engine::Setting<bool> s_autoXp{true};

    explicit LogicUserAutoFightState(UserEntity& user) : m_user(user) {}
    void OnUpdate() override;
    void Clear() override { m_checkAutoTaskTrackTime = xp_auto_time = std::nullopt; }

    // What the player is doing or waiting for, and his target: for reports.
    static std::string GetAutoStateInfo();

private:
    // What keeps him from fighting.
    enum class Hindrance { None, NotFighting, Helpless, NoManualOperation, Gathering, Moving, FindingPath, Casting };
    static Hindrance HindranceOf(const UserEntity& user);
    static std::string DescribeHindrance(const UserEntity& user, Hindrance hindrance);
    static std::string DescribeSkill(const UserEntity& user);

    // These say whether he is busy.
    bool UpdateAutoFight();
    bool UpdateSkill();
    bool UpdateXP();
    bool UpdatePickup();
    bool CheckOtherCondition();

    bool CanReturnHangupPos();
    bool CanUseXp();
    bool HasTargetsAround() const;
    static DropItemEntity* ItemToPick(const UserEntity& user, bool isFight);

    UserEntity& m_user;
    // By the clock of the game: the last time that he was busy, and the first at which an XP skill may be used.
    std::optional<double> m_checkAutoTaskTrackTime, xp_auto_time;
};

}

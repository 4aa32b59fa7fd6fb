#pragma once

#include "client/characters/base/AnimatedEntity.h"
#include "client/characters/states/AniStateTypes.h"
#include "client/characters/states/StateCommand.h"
#include "client/config/ConfFSMUtils.h"

namespace Ombrin {

// Shows what a character does, by its state table: the table says which animation, sound and effects a state has, who
// may break it off and what follows. A request that is refused waits until the present state is over.
class AnimatorStateManager {
public:
    // Both outlive it.
    AnimatorStateManager(Common::AnimatedEntity& entity, const StateCommand& command)
        : m_entity(entity), m_stateCommand(command) {}
    AnimatorStateManager(const AnimatorStateManager&) = delete;

    // The present state goes on as the new table has it. Without a table the present one stays, and the state is
    // forgotten.
    void InitStateInfo(Common::StateMachinePtr info);
    // Forgets the table, too.
    void Clear();

    struct Request {
        EAniStateType state = EAniStateType::None;
        // Breaks off most others, whatever the table says of their levels.
        bool force = false;
        EAllowMoveType allowMove = EAllowMoveType::None;
        // Seconds until the state ends; else it does with its animation.
        float duration = 0;
        // Also when it is in that state already.
        bool needRePlay = false;
        float speed = 1;
        float beginTime = 0;
    };
    void SetState(Request request);
    void SetState(EAniStateType state) { SetState(Request{state}); }
    void ForceState(EAniStateType state) { SetState(Request{state, true}); }
    void ReplayAni();
    void OnUpdate();

    // None before the first request.
    EAniStateType curStateID() const;
    EAnimatorStateLayer curStateLayer() const { return m_curStateLayer; }
    void ResetCurStateLayer() { m_curStateLayer = EAnimatorStateLayer::None; }
    bool IfHasState(EAniStateType state) const { return Find(state) != nullptr; }
    // All but the player's own character always may.
    bool CanMove(EMoveStateType moveType) const;
    // Whether standing would interrupt what follows the present state.
    bool canBeBreakByStand() const;

private:
    using StateInfo = Common::Config::ConfFSMStateInfo;

    const StateInfo* Find(EAniStateType state) const;
    // Who flies stands in the air.
    EAniStateType Standing(EAniStateType state) const;
    // What would bring it into the state that it is in, for the time that is left.
    Request Present() const;
    void Enter(Request request);
    void Leave();
    void RemoveEffects();
    void PlayAnimation(float speed, float beginTime);
    void PlaySound() const;
    bool MayBreak(EAniStateType next, bool force) const;
    bool MayBreakByLevel(EAniStateType next) const;
    bool IsOver() const;
    EAniStateType NextState() const;

    Common::AnimatedEntity& m_entity;
    const StateCommand& m_stateCommand;
    Common::StateMachinePtr m_table;

    const StateInfo* m_stateInfo = nullptr;
    EAnimatorStateLayer m_curStateLayer = EAnimatorStateLayer::None;
    EAllowMoveType m_allowMoveType = EAllowMoveType::Allow_All;
    std::optional<double> m_endTime;
    // While it is in the air, hits do not show before this.
    double m_jifeiLockTime = 0;
    int loopTimes = 0;
    bool m_isNew = false;
    std::string m_curAni;
    std::vector<std::int32_t> m_effectList;
    // What was refused last.
    std::optional<Request> m_waiting;
};

}

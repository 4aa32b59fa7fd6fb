#pragma once

#include "schema/config/state_machine.pb.h"

namespace Ombrin::Common {

// An animation state machine together with the states that it inherits. Nobody changes one.
class StateMachine {
public:
    explicit StateMachine(Config::ConfFSMInfo info);
    StateMachine(const StateMachine&) = delete;
    StateMachine& operator=(const StateMachine&) = delete;

    const Config::ConfFSMInfo& Info() const { return m_info; }
    // By state type; of two states of one type the later.
    const std::map<std::int32_t, const Config::ConfFSMStateInfo*>& stateInfoMap() const { return m_stateInfoMap; }

private:
    Config::ConfFSMInfo m_info;
    std::map<std::int32_t, const Config::ConfFSMStateInfo*> m_stateInfoMap;
};
using StateMachinePtr = std::shared_ptr<const StateMachine>;

// Where characters get their state machines from.
class ConfFSMUtils {
public:
    // None when there is no state machine with this id.
    static StateMachinePtr GetConFsmInfo(std::int32_t id);

    // `source` with what the states of another machine say laid over its own, as for a player who swims. States that
    // `source` lacks are left out. `source` itself when there is no such machine.
    static StateMachinePtr MergeConfFSMInfo(const StateMachinePtr& source, std::int32_t merge_id);

    // The state to enter in place of this one, by the state map of a character.
    static std::int32_t GetModifyState(std::int32_t mapID, std::int32_t stateType);
};

}

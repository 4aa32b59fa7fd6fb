/*
 * Builds state machines from their records and shares them as read-only objects. A machine asked
 * for by id is completed with the states of its bases, which come through the same function, and
 * then kept for later callers. Merged machines are built anew on each call, so whoever merges
 * should hold on to the result.
 */
#include "client/config/ConfFSMUtils.h"

#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "engine/base/Service.h"
#include "schema/codec/Codec.h"

namespace Ombrin::Common {

using namespace Config;

namespace {

struct MergedMachines {
    std::unordered_map<std::int32_t, StateMachinePtr> byId;
};

// Adds the states of the base machines whose types are missing. Only machines with lower ids count as bases, so none
// inherits from itself.
ConfFSMInfo WithInheritedStates(ConfFSMInfo info, std::int32_t id) {
    // A machine 12 with the bases 3 and 20 takes states from 3 only. The growing list is searched
    // each time, so its own state wins over a base's and an earlier base over a later one.
    for (const std::int32_t baseId : info.basic_ids()) {
        const StateMachinePtr base = baseId > 0 && baseId < id ? ConfFSMUtils::GetConFsmInfo(baseId) : nullptr;
        if (!base)
            continue;
        for (const ConfFSMStateInfo& state : base->Info().statelist()) {
            if (!FindFirst(info.statelist(), &ConfFSMStateInfo::statetype, state.statetype()))
                *info.add_statelist() = state;
        }
    }
    return info;
}

// Replaces in `below` each field that is set in `above`. An overlay therefore can't bring a value
// back to its default: a 0 or false in it leaves the lower value standing.
void LayOver(const ConfFSMStateInfo& above, ConfFSMStateInfo& below) {
    // What equals its default counts as unset, and that is what encoding leaves out.
    const auto set = Decode<ConfFSMStateInfo>(Encode(above));
    std::vector<const google::protobuf::FieldDescriptor*> fields;
    set->GetReflection()->ListFields(*set, &fields);
    // MergeFrom appends to repeated fields and blends nested messages; clearing them first makes
    // the upper value replace the lower one whole.
    for (const auto* field : fields)
        below.GetReflection()->ClearField(&below, field);
    below.MergeFrom(*set);
}

}

// The map points into m_info, so the list must not change afterwards, and a copied machine would
// point into the old one.
StateMachine::StateMachine(ConfFSMInfo info) : m_info(std::move(info)) {
    for (const ConfFSMStateInfo& state : m_info.statelist())
        m_stateInfoMap[state.statetype()] = &state;
}

StateMachinePtr ConfFSMUtils::GetConFsmInfo(std::int32_t id) {
    auto& machines = engine::Service<MergedMachines>::Get().byId;
    if (const auto known = machines.find(id); known != machines.end())
        return known->second;
    const auto* info = FindSheet<ConfFSMInfo>(id);
    // A missing id isn't remembered, so it is looked up again next time.
    if (!info)
        return nullptr;
    // Completing the machine may come back here for its bases; this ends because their ids are
    // positive and get smaller each time.
    return machines[id] = std::make_shared<StateMachine>(WithInheritedStates(*info, id));
}

StateMachinePtr ConfFSMUtils::MergeConfFSMInfo(const StateMachinePtr& source, std::int32_t merge_id) {
    const StateMachinePtr overlay = source ? GetConFsmInfo(merge_id) : nullptr;
    if (!overlay)
        return source;
    // Only the state list is carried over; the other fields of the source's record stay unset in
    // the merged one.
    ConfFSMInfo merged;
    *merged.mutable_statelist() = source->Info().statelist();
    for (const ConfFSMStateInfo& above : overlay->Info().statelist()) {
        auto& states = *merged.mutable_statelist();
        const auto below = std::ranges::find_if(
            states, [&](const ConfFSMStateInfo& state) { return state.statetype() == above.statetype(); });
        if (below != states.end())
            LayOver(above, *below);
    }
    return std::make_shared<StateMachine>(std::move(merged));
}

// Without such a map, or an entry for the state in it, the state stays as it is.
std::int32_t ConfFSMUtils::GetModifyState(std::int32_t mapID, std::int32_t stateType) {
    const auto& maps = Configuration<CfgStateMapConfig>("state_map_config").state_map();
    const auto* map = FindFirst(maps, &CfgStateMapList::id, mapID);
    const auto* item = map ? FindFirst(map->state(), &CfgStateMapItem::state_type, stateType) : nullptr;
    return item ? item->target_type() : stateType;
}

}

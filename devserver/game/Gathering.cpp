/*
 * Lets a player gather a thing by staying beside it until its time is up. Begin checks the wish
 * and notes start, end and place in the player; Pass then lets the hold go on, breaks it off or
 * ends it with a harvest. The hold state in the player's record links the two, and the line's
 * clock does the timing.
 */
#include "devserver/game/Gathering.h"

#include "devserver/game/Drops.h"
#include "schema/protocol/common.pb.h"
#include "schema/protocol/message_ids.pb.h"

using namespace PBProto;
using Ombrin::Common::Config::CfgGatherData;

namespace {

constexpr int HoldsNothing = 0, Gathers = 1;
constexpr double Withers = 0.8, GrowsAgain = 25;

void TellHold(const Line& line, Being& player, int state, std::int32_t thing) {
    player.record.set_hold_state(state);
    player.record.set_hold_target_entity_id(thing);
    PBMsgSceneHoldStateNotify notice;
    notice.set_holder_id(player.Id());
    notice.set_holder_state(state);
    notice.set_target_id(thing);
    line.Tell(MSGID_SCENE_HOLD_STATE_NOTIFY, notice);
}

// None for what can't be gathered, or not any more.
const CfgGatherData* HarvestOf(const Line& line, const Being* thing) {
    // Pick sets another state once somebody has finished, so others still holding the same thing
    // get null here and end with nothing.
    if (!thing || thing->record.state() != EEntityState_Normal)
        return nullptr;
    const auto* const kind = line.book().FindCreature(static_cast<std::int32_t>(thing->record.sheet_id()));
    return kind && kind->has_gather_data() ? &kind->gather_data() : nullptr;
}

void Pick(Line& line, Being& thing, std::int32_t drop, std::int32_t player) {
    Drops::Leave(line, thing, drop, player);
    // The copy is taken while the state is still normal, so what returns after 0.8 + 25 = 25.8
    // seconds can be gathered again.
    line.After(Withers + GrowsAgain, [&line, again = thing] { line.Add(again); });
    line.After(Withers, [&line, id = thing.Id()] { line.Remove(id); });
    thing.record.set_state(EEntityState_Death);
}

}

void Gathering::Begin(Line& line, Being& player, std::int32_t id) {
    constexpr float Reach = 4;
    const Being* const thing = line.Find(id);
    const CfgGatherData* const harvest = HarvestOf(line, thing);
    if (!harvest || !player.CanBeFought() || Distance(player.Place(), thing->Place()) > Reach)
        return;
    // The configured time is in milliseconds: 1500 begun at 10 ends at 11.5 on the line's clock.
    player.gathering = {line.Now(), line.Now() + harvest->gather_time() / 1000.0, player.Place()};
    TellHold(line, player, Gathers, id);
}

void Gathering::Pass(Line& line, Being& player) {
    constexpr float Sways = 0.5f;
    constexpr double Settles = 0.4;
    if (player.record.hold_state() != Gathers)
        return;
    Being* const thing = line.Find(player.record.hold_target_entity_id());
    const CfgGatherData* const harvest = HarvestOf(line, thing);
    auto& [begin, end, place] = player.gathering;
    // His last steps may be told after his wish.
    if (line.Now() < begin + Settles)
        place = player.Place();
    const bool isDone = line.Now() >= end;
    if (harvest && !isDone && player.lastBlow < begin && Distance(player.Place(), place) < Sways)
        return;
    TellHold(line, player, HoldsNothing, 0);
    // A harvest is found only for a thing that exists, so the pointer isn't null here.
    if (harvest && isDone)
        Pick(line, *thing, harvest->drop_id(), player.Id());
}

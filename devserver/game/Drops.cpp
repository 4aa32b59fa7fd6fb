/*
 * Lays what a creature or plant yields beside it, and decides who may pick it up. Leave gives each
 * thing the role of its finder as loot right and sets two timers, one that frees it for everybody
 * and one that removes it. PickUp reads that same right from the record, and takes the thing out
 * of the line at once.
 */
#include "devserver/game/Drops.h"

#include "schema/codec/Records.h"
#include "schema/protocol/message_ids.pb.h"

using namespace PBProto;

namespace {

// Seconds, both counted from the drop: a thing is free for everybody during the last 45 of its 60.
constexpr double OnlyTheFinders = 15, Lies = 60;
constexpr std::int32_t Anybodys = 0;

void TellOwner(Line& line, Being& thing, std::int32_t role) {
    thing.record.mutable_item_entity()->set_loot_right(role);
    PBMsgSceneLootRightChangeNotify notice;
    notice.set_entity_id(thing.Id());
    notice.set_loot_right(role);
    line.Tell(MSGID_SCENE_LOOT_RIGHT_CHANGE_NOTIFY, notice);
}

}

// An unknown drop, or a finder who has left the line, leaves nothing behind.
void Drops::Leave(Line& line, const Being& creature, std::int32_t drop, std::int32_t finder) {
    // Towards the finder, beside the body: where he stands one can walk, and behind the beast there may be water.
    constexpr float Near = 0.3f, Far = 1.2f, Aside = 0.5f;
    const DevServer::Drop* const list = Ombrin::FindFirst(line.world().drop(), &DevServer::Drop::id, drop);
    const Being* const player = line.Find(finder);
    if (!list || !player)
        return;
    const float towards = AngleTo(creature.Place(), player->Place());
    PBMsgSceneCreatureDropNotify notice;
    notice.set_creature_id(creature.Id());
    std::vector<Being> things;
    // Every entry is drawn on its own, so one creature may leave several things or none.
    for (const DevServer::Drop::Thing& each : list->thing()) {
        if (!line.Happens(each.chance()))
            continue;
        Being& thing = things.emplace_back();
        thing.record.set_entity_id(line.NewId());
        thing.record.set_entity_type(static_cast<std::uint32_t>(BeingKind::Thing));
        // The distance counts from the middle of the body: with a radius of 2 a thing lies 2.3 to
        // 3.2 away.
        thing.Place() = line.Walk(player->Place(), MovedBy(creature.Place(), towards + line.Between(-Aside, Aside),
                                                           creature.radius + line.Between(Near, Far)));
        PBItemEntity& item = *thing.record.mutable_item_entity();
        item.mutable_item_info()->set_tpl_id(each.sheet());
        item.mutable_item_info()->set_item_num(1);
        // The right is a role's id, while the finder came as the id of an entity; PickUp compares
        // roles too.
        item.set_loot_right(player->record.role_main_data().role_id());
        item.set_see_by_all(true);
        *notice.add_item_list() = thing.record;
    }
    if (things.empty())
        return;
    // Those who see it fall don't need to be told that it is there. From a plant nothing falls.
    const bool falls = creature.fullLife > 0;
    if (falls)
        line.Tell(MSGID_SCENE_CREATURE_DROP_NOTIFY, notice);
    for (Being& thing : things) {
        // Taken before the move, since the timers need it afterwards.
        const std::int32_t id = thing.Id();
        if (falls)
            line.Put(std::move(thing));
        else
            line.Add(std::move(thing));
        // The thing may have been picked up by then, so the timer keeps its id and looks for it
        // again.
        line.After(OnlyTheFinders, [&line, id] {
            if (Being* const left = line.Find(id))
                TellOwner(line, *left, Anybodys);
        });
        line.After(Lies, [&line, id] { line.Remove(id); });
    }
}

// The refusals come before any change, so a refused attempt leaves the thing and its right as they
// were.
Drops::Refusal Drops::PickUp(Line& line, const Being& player, std::int32_t id) {
    constexpr float Reach = 6;
    const Being* const thing = line.Find(id);
    const std::int32_t role = player.record.role_main_data().role_id();
    // The id may be that of a player or a beast, which can't be picked up either.
    if (!thing || thing->Kind() != BeingKind::Thing)
        return Gone;
    const std::int32_t owner = thing->record.item_entity().loot_right();
    if (owner != Anybodys && owner != role)
        return Others;
    if (Distance(player.Place(), thing->Place()) > Reach)
        return TooFar;
    PBMsgScenePickItemNotify notice;
    notice.set_role_id(role);
    notice.set_entity_id(id);
    line.Tell(MSGID_SCENE_PICKUP_ITEM_NOTIFY, notice);
    // It flies into the hand of who took it; nobody has to be told that it is gone.
    line.Take(id);
    return Accepted;
}

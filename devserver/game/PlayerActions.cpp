/*
 * Carries out what clients ask of their players. The handlers fetch the being behind the guest and
 * cope with its absence; otherwise they change it, directly or through Fights, Outfits and Drops,
 * and let Line::Tell spread the news, while the reply is for the asker. OnWish is a second way in:
 * a word and a number, most of them looked up in a table of functions with one common signature.
 */
#include "devserver/game/Drops.h"
#include "devserver/game/Fights.h"
#include "devserver/game/GameWorld.h"
#include "devserver/game/Gathering.h"
#include "devserver/game/Outfits.h"
#include "schema/codec/Records.h"
#include "schema/protocol/common.pb.h"

using namespace PBProto;

void GameWorld::OnMove(Guest& guest, const PBMsgSceneEntityMoveReport& report) {
    // Nobody gets that far between two reports, but for who just came out of a leap; and who is held takes no step more
    // than he had taken when he heard of it.
    constexpr float Farthest = 20, LastStep = 2;
    constexpr std::int32_t TooFast = -5020;
    // An entity_id of 0 means the player himself. Another id has to be his own or that of a being
    // he owns, or the report is dropped.
    Being* const player = guest.being();
    // His pet moves by his client, too. Recorded players don't know who they are.
    Being* const being = player && report.entity_id() ? guest.line->Find(report.entity_id()) : player;
    if (!being || (being != player && being->record.owner_id() != guest.entityId))
        return;
    // Clients know this notice as one for the player himself; his pet leaps after him when it is left behind.
    const bool isHeld = being == player && Fights::IsHeld(*guest.line, *player);
    // A step of 25 is refused and his client told the place the server has. A held player's step
    // of 1.5 gets no such answer, but isn't taken over either: his place stays, so small steps
    // can't add up past LastStep.
    if (being == player && Distance(being->Place(), report.pos()) > (isHeld ? LastStep : Farthest)) {
        PBMsgSceneEntityPositionSetNotify notice;
        notice.set_return_code(TooFast);
        notice.set_entity_id(being->Id());
        *notice.mutable_pos() = being->Place();
        guest.tell(MSGID_SCENE_ENTITY_POSITION_SET_NOTIFY, notice);
        return;
    }
    if (isHeld)
        return;
    being->Place() = report.pos();
    being->record.set_angle(report.angle());
    being->record.set_speed(report.speed());
    PBMsgSceneEntityPosUpdateNotify notice;
    notice.set_entity_id(being->Id());
    *notice.mutable_pos() = report.pos();
    notice.set_angle(report.angle());
    notice.set_speed(report.speed());
    if (report.has_fly_dir())
        *notice.mutable_fly_dir() = report.fly_dir();
    // The sender is left out, also when his pet moves, as his client has made the move already.
    guest.line->Tell(MSGID_SCENE_ENTITY_UPDATE_POS_NOTIFY, notice, guest.entityId);
    if (being == player)
        UsePortal(guest);
}

PBMsgUseSkillResponse GameWorld::OnUseSkill(Guest& guest, const PBMsgUseSkillRequest& request) {
    PBMsgUseSkillResponse reply;
    // Filled in before the checks, so that a refusal also names the skill it is about.
    reply.set_actor_id(request.actor_id());
    reply.set_target_id(request.target_id());
    reply.set_skill_id(request.skill_id());
    reply.set_skill_stage(request.skill_stage());
    const Rulebook::Skill* const skill = m_book.FindSkill(request.skill_id(), request.skill_stage());
    Being* const player = guest.being();
    if (!skill || !player) {
        reply.set_return_code(Fights::NoSuchSkill);
        return reply;
    }
    player->record.set_angle(request.angle());
    reply.set_return_code(Fights::Cast(*guest.line, *player, *skill, request.target_id()));
    return reply;
}

PBMsgScenePickItemResponse GameWorld::OnPickUp(Guest& guest, const PBMsgScenePickItemRequest& request) {
    PBMsgScenePickItemResponse reply;
    if (const Being* const player = guest.being())
        reply.set_retcode(Drops::PickUp(*guest.line, *player, request.entity_id()));
    return reply;
}

PBMsgSceneReviveResponse GameWorld::OnRevive(Guest& guest, const PBMsgSceneReviveRequest& request) {
    Being* const player = guest.being();
    if (!player || player->CanBeFought())
        return {};
    // The move comes before Revive, so he rises at the start; with other types he rises where he
    // fell.
    if (request.revive_type() == ERevive_Chushengdian)
        guest.line->Bring(*player, guest.line->FreePlace(guest.line->scene().start(), player->Id()));
    Fights::Revive(*guest.line, *player);
    return {};
}

PBMsgFlyChangeStateResponse GameWorld::OnFly(Guest& guest, const PBMsgFlyChangeStateRequest& request) {
    PBMsgFlyChangeStateResponse reply;
    Being* const player = guest.being();
    // Being held keeps him from taking off, but not from changing state in the air, such as
    // landing.
    if (player && player->record.fly_state() == EFlyState_Normal && Fights::IsHeld(*guest.line, *player)) {
        reply.set_return_code(Fights::Held);
        return reply;
    }
    if (player)
        Outfits::Fly(*guest.line, *player, request.fly_state());
    reply.set_fly_state(request.fly_state());
    return reply;
}

PBMsgSceneSwitchFightModeResponse GameWorld::OnFightMode(Guest& guest,
                                                         const PBMsgSceneSwitchFightModeRequest& request) {
    PBMsgSceneSwitchFightModeResponse reply;
    reply.set_fight_mode(request.fight_mode());
    if (Being* const player = guest.being()) {
        player->record.set_fight_mode(request.fight_mode());
        PBMsgSceneFightModeNotify notice;
        notice.set_entity_id(player->Id());
        notice.set_fight_mode(request.fight_mode());
        guest.line->Tell(MSGID_SCENE_FIGHT_MODE_NOTIFY, notice);
    }
    return reply;
}

PBMsgFashionDressResponse GameWorld::OnDress(Guest& guest, const PBMsgFashionDressRequest& request) {
    if (Being* const player = guest.being())
        Outfits::Dress(*guest.line, *player, request.fashion_id());
    PBMsgFashionDressResponse reply;
    reply.set_fashion_id(request.fashion_id());
    return reply;
}

PBMsgChatResponse GameWorld::OnChat(Guest& guest, const PBMsgChatRequest& request) {
    const Being* const player = guest.being();
    if (!player)
        return {};
    PBMsgChatBroadcast said;
    *said.mutable_chat_speaker()->mutable_speaker_maindata() = player->record.role_main_data();
    *said.mutable_chat_channel() = request.chat_channel();
    *said.mutable_chat_content() = request.chat_content();
    // lock gives null for a line that has ended and keeps the others alive while they are told.
    // Near chat reaches the speaker's own line, other channels every line in m_lines that still
    // lives.
    for (const std::weak_ptr<Line>& known : m_lines) {
        const std::shared_ptr<Line> line = known.lock();
        if (line && (line == guest.line || request.chat_channel().channel_type() != EChatChannel_Near))
            line->Tell(MSGID_CHAT_BROADCAST, said);
    }
    return {};
}

namespace {

struct Wish {
    std::string_view name;
    void (*grant)(Line& line, Being& player, std::int32_t number);
};

void BeHurt(Line& line, Being& player, std::int32_t percent) {
    // Multiplied first: 30 percent of a full life of 250 is 75, while 30 / 100 in whole numbers
    // would be 0.
    Fights::Lose(line, player, player.fullLife * percent / 100);
}

void BeHealed(Line& line, Being& player, std::int32_t percent) {
    Fights::Heal(line, player, static_cast<float>(percent) / 100);
}

void Turn(Line& line, Being& player, std::int32_t state) {
    constexpr double Seconds = 20;
    Fights::GiveState(line, player, state, Seconds, player.Id());
}

void Learn(Line& line, Being& player, std::int32_t experience) {
    Fights::GiveExperience(line, player, experience);
}

void PlayElsewhere(Line&, Being& player, std::int32_t isAway) {
    player.isAway = isAway != 0;
}

// What the number means depends on the row: a mount for ride, a percentage for hurt, another
// player's id for join. A new row needs a function with the signature of grant, and a word of its
// own, as the first match wins.
constexpr Wish Wishes[] = {
    {"ride", &Outfits::Ride},
    {"wings", &Outfits::Wear},
    {"pet", &Outfits::Lead},
    {"weapon", &Outfits::Arm},
    {"magic", &Outfits::Hold},
    {"hurt", &BeHurt},
    {"state", &Turn},
    {"learn", &Learn},
    {"gather", &Gathering::Begin},
    {"join", &Outfits::RideAlong},
    {"heal", &BeHealed},
    {"portrait", &Outfits::Portray},
    {"away", &PlayElsewhere},
};

}

void GameWorld::Buy(Guest& guest, std::int32_t sheet) {
    const Rulebook::Thing* const thing = Ombrin::FindFirst(m_book.things, &Rulebook::Thing::id, sheet);
    // A thing that isn't in the book gets 0 and is turned down like one without a price. The price
    // has to be above 0, since it is handed on negated below.
    const std::int32_t price = thing ? thing->item_basics().sell_price() : 0;
    if (!guest.being() || price <= 0)
        return;
    const std::int32_t role = guest.being()->record.role_main_data().role_id();
    // With 500 and a price of 300 this passes on -300; with 299 nothing happens.
    if (m_progress[role].yuanbao() >= price)
        GiveIngots(role, -price, &guest);
}

bool GameWorld::OnWish(Guest& guest, std::string_view wish, std::int32_t number) {
    // go and buy need the guest and not just his being, so they stand outside the table. They
    // count as granted even when nothing comes of them.
    if (wish == "go") {
        PBMsgSceneSwitchSceneReqReport travel;
        travel.set_scene_id(number);
        OnSwitchScene(guest, travel);
        return true;
    }
    if (wish == "buy") {
        Buy(guest, number);
        return true;
    }
    const auto found = std::ranges::find(Wishes, wish, &Wish::name);
    Being* const player = guest.being();
    // False means an unknown word or a guest without a being; whether the wish had an effect isn't
    // reported.
    if (found == std::end(Wishes) || !player)
        return false;
    found->grant(*guest.line, *player, number);
    return true;
}

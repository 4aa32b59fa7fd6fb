/*
 * Keeps the beings of one line of a scene by id, and tells its players what changes among them.
 * Step moves the line's own clock and runs the calls that After has put off. Add and Remove change
 * who is there and announce it through Tell, which reaches only beings with a guest. The free
 * functions at the end do the geometry on the x and z axes.
 */
#include "devserver/game/Line.h"

#include <cmath>

#include "devserver/game/Guest.h"
#include "schema/protocol/message_ids.pb.h"

using namespace PBProto;

Line::Line(const DevServer::World& world, const DevServer::Scene& scene, const Rulebook& book, std::int32_t number)
    : m_world(world), m_scene(scene), m_book(book), m_number(number) {}

void Line::Step(double seconds) {
    m_now += seconds;
    // Due calls are moved out before any runs, because a call may use After and so change m_later
    // during the loop. What it adds waits for a later Step, even with no delay. Calls due in the
    // same Step run in the order they were put off, not by their time.
    std::vector<Later> due;
    for (Later& later : m_later) {
        if (later.due <= m_now)
            due.push_back(std::move(later));
    }
    std::erase_if(m_later, [this](const Later& later) { return later.due <= m_now; });
    for (const Later& later : due)
        later.what();
}

void Line::After(double seconds, std::function<void()> what) {
    m_later.push_back({m_now + seconds, std::move(what)});
}

// Replaces whoever had this id and tells nobody; Add is the one that announces.
Being& Line::Put(Being being) {
    const std::int32_t id = being.Id();
    return m_beings[id] = std::move(being);
}

Being& Line::Add(Being being) {
    Being& added = Put(std::move(being));
    PBMsgSceneEntityInEyeshotNotify notice;
    *notice.add_entity_list() = RecordOf(added);
    Tell(MSGID_SCENE_ENTITY_IN_EYESHOT_NOTIFY, notice, added.Id());
    return added;
}

void Line::Remove(std::int32_t id) {
    // An unknown id is no error and sends no notice, so a delayed removal may come after the being
    // has gone.
    if (m_beings.erase(id) == 0)
        return;
    PBMsgSceneEntityOutEyeshotNotify notice;
    notice.add_entity_id(id);
    Tell(MSGID_SCENE_ENTITY_OUT_EYESHOT_NOTIFY, notice);
}

Being* Line::Find(std::int32_t id) {
    const auto found = m_beings.find(id);
    return found == m_beings.end() ? nullptr : &found->second;
}

void Line::ForEach(const std::function<void(Being&)>& call) {
    // The ids are copied and each is looked up again, so the call may add or remove beings:
    // removed ones are skipped, new ones are not visited.
    std::vector<std::int32_t> ids;
    for (const auto& [id, being] : m_beings)
        ids.push_back(id);
    for (const std::int32_t id : ids) {
        if (Being* const being = Find(id))
            call(*being);
    }
}

std::vector<Being*> Line::Around(const PBPosition& place, float distance) {
    std::vector<Being*> near;
    for (auto& [id, being] : m_beings) {
        // Measured to the edge of the body: a being of radius 1 whose centre is 4.5 away counts as
        // 3.5 away.
        if (Distance(place, being.Place()) - being.radius <= distance)
            near.push_back(&being);
    }
    return near;
}

PBPosition Line::Walk(const PBPosition& from, const PBPosition& to) const {
    const auto ground = m_book.grounds.find(m_scene.id());
    const auto end = ground == m_book.grounds.end()
                         ? std::nullopt
                         : ground->second->Walk({from.x(), from.y(), from.z()}, {to.x(), to.y(), to.z()}, "Walkable");
    // Without a ground for this scene, or without a result from it, the wanted place is taken as
    // it is.
    if (!end)
        return to;
    PBPosition place;
    place.set_x(end->x);
    place.set_y(end->y);
    place.set_z(end->z);
    return place;
}

PBPosition Line::FreePlace(const PBPosition& place, std::int32_t whose) {
    constexpr float Body = 0.6f, Beside = 1.4f, Turn = 0.9f;
    constexpr int Farthest = 14;
    const auto isFree = [&](const PBPosition& each) {
        return std::ranges::all_of(Around(each, Body), [&](const Being* other) {
            return other->Id() == whose || other->record.owner_id() == whose;
        });
    };
    // Tries the place itself, then two rings around it: seven turns of 0.9 radians, about a full
    // circle, at 1.4 units, then seven at 2.8. The being itself and those it owns don't block. If
    // no try proves free, the last is returned anyway.
    PBPosition free = place;
    for (int i = 0; i < Farthest && !isFree(free); ++i)
        free = Walk(place, MovedBy(place, Turn * static_cast<float>(i), Beside * (i < Farthest / 2 ? 1 : 2)));
    return free;
}

int Line::PlayerCount() const {
    return static_cast<int>(
        std::count_if(m_beings.begin(), m_beings.end(), [](const auto& each) { return each.second.guest != nullptr; }));
}

void Line::Tell(std::int32_t messageId, const google::protobuf::Message& notice, std::int32_t except) const {
    for (const auto& [id, being] : m_beings) {
        if (id != except)
            TellOne(being, messageId, notice);
    }
}

void Line::TellPlace(const Being& being) const {
    PBMsgSceneEntityPosUpdateNotify notice;
    notice.set_entity_id(being.Id());
    *notice.mutable_pos() = being.Place();
    notice.set_angle(being.record.angle());
    notice.set_speed(being.record.speed());
    Tell(MSGID_SCENE_ENTITY_UPDATE_POS_NOTIFY, notice);
}

// The new place is stored before the notice goes out, so records sent later agree with it.
void Line::Bring(Being& being, const PBPosition& place) const {
    being.Place() = place;
    PBMsgSceneEntityPositionResetNotify notice;
    notice.set_entity_id(being.Id());
    *notice.mutable_position() = place;
    notice.set_angle(being.record.angle());
    Tell(MSGID_SCENE_RESET_POSITION_NOTIFY, notice);
}

void Line::TellMoment(const Being& creature, bool isEnd) const {
    constexpr float InSight = 30;
    for (const DevServer::Moment& moment : m_scene.moment()) {
        if (moment.entity_id() != creature.Id() || moment.is_end() != isEnd)
            continue;
        for (const auto& [id, being] : m_beings) {
            for (const PBMsgSceneCinemaPlayNotify& shown : moment.shown()) {
                // Nearness is measured from the creature, so it must still have its place when
                // this is called.
                if (Distance(being.Place(), creature.Place()) < InSight)
                    TellOne(being, MSGID_SCENE_CINEMA_PLAY_NOTIFY, shown);
            }
        }
    }
}

void Line::TellOne(const Being& player, std::int32_t messageId, const google::protobuf::Message& notice) {
    if (player.guest)
        player.guest->tell(messageId, notice);
}

// What a newcomer has to be shown, as Add tells the others only about him.
google::protobuf::RepeatedPtrField<PBEntityData> Line::SeenBy(std::int32_t id) const {
    google::protobuf::RepeatedPtrField<PBEntityData> seen;
    for (const auto& [other, being] : m_beings) {
        if (other != id)
            *seen.Add() = RecordOf(being);
    }
    return seen;
}

PBEntityData Line::RecordOf(const Being& being) const {
    PBEntityData record = being.record;
    for (const Being::State& state : being.states) {
        // States end at a time on the line's clock, but clients get the milliseconds left: an end
        // of 12.5 at 10 becomes 2500. They go into a copy, so the stored record doesn't gather
        // them up.
        const auto left = static_cast<std::int32_t>(std::lround((state.end - m_now) * 1000));
        PBEntityBuff& shown = *record.mutable_buff_list()->add_entity_buff();
        shown.set_identify_id(state.id);
        shown.set_buff_id(state.sheet);
        shown.set_end_time(left);
        shown.set_all_time(left);
        shown.set_buff_num(1);
        shown.set_active_flag(true);
    }
    return record;
}

float Line::Between(float least, float most) {
    return std::uniform_real_distribution<float>(least, most)(m_chance);
}

Being* Guest::being() const {
    // Looked up anew each time, so a being that was removed gives null and not a stale pointer.
    return line ? line->Find(entityId) : nullptr;
}

float Distance(const PBPosition& a, const PBPosition& b) {
    // Height is left out: points above one another are at distance 0.
    return std::hypot(a.x() - b.x(), a.z() - b.z());
}

float AngleTo(const PBPosition& from, const PBPosition& to) {
    // In radians from the x axis towards z, as MovedBy expects, so the two can be combined to step
    // towards a place.
    return std::atan2(to.z() - from.z(), to.x() - from.x());
}

PBPosition MovedBy(PBPosition place, float angle, float distance) {
    place.set_x(place.x() + std::cos(angle) * distance);
    place.set_z(place.z() + std::sin(angle) * distance);
    return place;
}

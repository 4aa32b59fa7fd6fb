/*
 * Takes guests from scene to scene, from line to line and from place to place. Each handler looks
 * up its target and leaves the move to Travel, which takes the guest out of his line and puts a
 * copy of his being into the next. A place in the scene where he is already goes to Teleport
 * instead, which keeps his line. Portals, and the way out of a dungeon, pass through GoThrough,
 * which picks the arrival and the angle before it calls Travel.
 */
#include <cmath>

#include "devserver/game/Fights.h"
#include "devserver/game/GameWorld.h"
#include "schema/codec/Records.h"

using namespace PBProto;
using Ombrin::FindFirst;
using Ombrin::Common::Config::CfgPortal;
using Ombrin::Common::Config::CfgScenePortalInfo;

namespace {

constexpr std::int32_t NoSuchLine = -5030, LineIsFull = -5031, NoWay = -5032;

// Who flies over a portal goes on.
bool StandsIn(const PBPosition& place, const CfgPortal& portal) {
    // An upright cylinder around the portal: the distance is measured flat, the height apart from
    // it. Who is 2 away and 1 above stands in it, who is 2 away and 5 above does not.
    constexpr float Radius = 2.2f, Height = 4;
    return std::hypot(place.x() - portal.posx(), place.z() - portal.posz()) < Radius &&
           std::abs(place.y() - portal.posy()) < Height;
}

}

const DevServer::Scene* GameWorld::FindScene(std::int32_t id) const {
    return FindFirst(m_world.scene(), &DevServer::Scene::id, id);
}

// Needs a guest who has both a line and a being. A null place leaves the choice to EnterScene.
void GameWorld::Travel(Guest& guest, const DevServer::Scene& scene, const PBPosition* place, std::int32_t line) {
    // His client would show them on, and nobody else's.
    Fights::EndStates(*guest.line, *guest.being());
    // A copy, as the being is handed to EnterScene after its old line has been left.
    const Being traveller = *guest.being();
    // This has to be read before LeaveScene, while the guest's line is still the old one.
    const double then = guest.line->Now();
    LeaveScene(guest);
    EnterScene(guest, traveller, scene, place, line);
    // Each line has a time of its own.
    Being& arrived = *guest.being();
    // Moves the being's times by the difference of the two clocks. If the old line shows 100 and
    // the new one 40, this is -60: a blow struck at 95 becomes one at 35, still 5 ago, and a wait
    // until 110 ends at 50, with 10 still to go.
    const double later = guest.line->Now() - then;
    arrived.lastBlow += later;
    for (auto& [id, end] : arrived.waits)
        end += later;
    Arrive(guest);
}

void GameWorld::OnSwitchScene(Guest& guest, const PBMsgSceneSwitchSceneReqReport& report) {
    const DevServer::Scene* const scene = FindScene(report.scene_id());
    if (!scene || !guest.being())
        return;
    const PBPosition* const place = report.has_pos() ? &report.pos() : nullptr;
    // Scenes are compared by address. Without a place, even the scene where he is gets left and
    // entered anew.
    if (place && scene == &guest.line->scene())
        Teleport(guest, *place);
    else
        Travel(guest, *scene, place);
}

void GameWorld::OnStay(Guest& guest, const PBMsgSceneTeleportLastPositionReport& report) {
    const DevServer::Scene* const scene = FindScene(report.last_scene_id());
    // Does nothing for who is in that scene already, whatever line and position he reports.
    if (scene && guest.being() && scene != &guest.line->scene())
        Travel(guest, *scene, &report.last_pos(), report.last_line_id());
}

PBMsgSceneSwitchLineResponse GameWorld::OnSwitchLine(Guest& guest, const PBMsgSceneSwitchLineRequest& request) {
    PBMsgSceneSwitchLineResponse reply;
    const Being* const player = guest.being();
    if (!player)
        return reply;
    const DevServer::Scene& scene = guest.line->scene();
    // Lines count from 1, so in a scene of three both 0 and 4 are refused. His own line is not
    // looked up: he may enter it again even if it has no room for another.
    if (request.line_id() < 1 || request.line_id() > scene.lines())
        reply.set_return_code(NoSuchLine);
    else if (request.line_id() != guest.line->number() && !FindLine(scene, request.line_id()))
        reply.set_return_code(LineIsFull);
    if (reply.return_code() == 0) {
        // A copy, because Travel still reads the place after the being has left its line.
        const PBPosition place = player->Place();
        Travel(guest, scene, &place, request.line_id());
    }
    return reply;
}

void GameWorld::OnEnterDungeon(Guest& guest, const PBMsgDungeonEnterRequest& request) {
    const DevServer::Scene* const scene = FindScene(request.scene_id());
    if (scene && guest.being())
        Travel(guest, *scene, nullptr);
}

void GameWorld::OnLeaveDungeon(Guest& guest, const PBMsgDungeonLeaveRequest&) {
    const CfgScenePortalInfo* const here =
        guest.line ? FindFirst(m_book.portals.scene(), &CfgScenePortalInfo::scene_id, guest.line->scene().id())
                   : nullptr;
    // The first portal recorded for the dungeon serves as its exit, wherever in it the guest
    // stands.
    if (here && !here->portal().empty())
        GoThrough(guest, here->portal(0));
}

PBMsgSceneHelpFindPathResponse GameWorld::OnHelpFindPath(Guest& guest, const PBMsgSceneHelpFindPathRequest& request) {
    PBMsgSceneHelpFindPathResponse reply;
    const Being* const player = guest.being();
    if (!player)
        return reply;
    const auto farness = [&](const PBPosition& place) { return Distance(place, request.mark_position()); };
    const auto& known = guest.line->scene().way();
    const auto nearest = std::ranges::min_element(known, {}, farness);
    // One known place is the whole answer: the nearest to the mark, if it is nearer than the
    // player himself. If he is 50 away and the places are 30 and 10 away, he gets the last; if he
    // is 5 away, he gets NoWay, as he does when the scene has no places.
    if (nearest != known.end() && farness(*nearest) < farness(player->Place()))
        *reply.mutable_mark_position() = *nearest;
    else
        reply.set_return_code(NoWay);
    return reply;
}

void GameWorld::Teleport(const Guest& guest, const PBPosition& place) {
    Being* const player = guest.being();
    if (!player)
        return;
    // The line may choose another place than the one asked for, so the notice below carries what
    // was stored.
    player->Place() = guest.line->FreePlace(place, player->Id());
    PBMsgSceneEntitySameSceneTeleportNotify notice;
    notice.set_entity_id(player->Id());
    *notice.mutable_position() = player->Place();
    notice.set_angle(player->record.angle());
    guest.line->Tell(MSGID_SCENE_SAME_SCENE_TELEPORT_NOTIFY, notice);
}

void GameWorld::UsePortal(Guest& guest) {
    const auto* const here = FindFirst(m_book.portals.scene(), &CfgScenePortalInfo::scene_id, guest.line->scene().id());
    if (!here)
        return;
    // Where portals overlap, the first in the record wins.
    const auto portal = std::ranges::find_if(
        here->portal(), [&](const CfgPortal& each) { return StandsIn(guest.being()->Place(), each); });
    if (portal != here->portal().end())
        GoThrough(guest, *portal);
}

void GameWorld::GoThrough(Guest& guest, const CfgPortal& portal) {
    const DevServer::Scene* const scene = FindScene(portal.scene_id());
    if (!scene)
        return;
    // Where he arrives depends on the scene he comes from, so this is looked up while his line is
    // still the old one.
    const DevServer::Arrival* const arrival =
        FindFirst(scene->arrival(), &DevServer::Arrival::from, guest.line->scene().id());
    // Set on the old being: Travel copies it, and the angle goes along.
    if (arrival)
        guest.being()->record.set_angle(arrival->angle());
    Travel(guest, *scene, arrival ? &arrival->place() : nullptr);
}

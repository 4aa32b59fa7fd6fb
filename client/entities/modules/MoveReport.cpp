/*
 * Keeps count of how far and how fast a character has gone since the last report, and tells
 * whether the next one is due. Moved and Stopped change the count, the two IsDue methods compare
 * it with what Sent stored, and Send builds the message and calls Sent itself.
 */
#include "client/entities/modules/MoveReport.h"

#include "client/core/utilities/Utils.h"
#include "client/entities/kinds/CharacterEntity.h"
#include "client/entities/modules/MoveModule.h"
#include "client/net/manager/NetManager.h"
#include "schema/protocol/message_ids.pb.h"
#include "schema/protocol/scene.pb.h"

namespace Ombrin {

void MoveReport::Moved(float distance, float speed) {
    m_distance += distance;
    m_speed = speed;
}

bool MoveReport::Stopped() {
    // The speed is 0 afterwards, so asking again gives false; before the first move it is -1,
    // which gives false as well.
    return std::exchange(m_speed, 0.0f) > 0;
}

bool MoveReport::IsDue(float angle) const {
    constexpr float Far = 2, Turned = 0.1f;
    return m_distance >= Far || !Utils::floatEqual(m_lastSpeed, m_speed) || std::abs(m_lastAngle - angle) >= Turned;
}

bool MoveReport::IsDueInFlight() const {
    // After a stop from speed 6 the speeds 0 and 6 differ, so one report is due; Sent makes both
    // 0, and silence follows.
    return m_speed != 0 || !Utils::floatEqual(m_lastSpeed, m_speed);
}

bool MoveReport::IsLastPlace(engine::Vector3 position) const {
    return Utils::Vector3Equal(position, m_lastPosition);
}

void MoveReport::Sent(engine::Vector3 position, float angle) {
    m_lastPosition = position;
    m_lastAngle = angle;
    m_lastSpeed = m_speed;
    m_distance = 0;
}

void MoveReport::Send(const CharacterEntity& entity) {
    const engine::Vector3 position = entity.position();
    const float angle = Utils::Vector3ToAngle(entity.forward());
    PBProto::PBMsgSceneEntityMoveReport report;
    report.set_entity_id(entity.entityID());
    report.mutable_pos()->set_x(position.x);
    report.mutable_pos()->set_y(position.y);
    report.mutable_pos()->set_z(position.z);
    report.set_angle(angle);
    report.set_speed(m_speed);
    if (entity.isFlying())
        m_flyDirection = entity.moveModule().curClientMoveDir();
    if (m_flyDirection) {
        report.mutable_fly_dir()->set_x(m_flyDirection->x);
        report.mutable_fly_dir()->set_y(m_flyDirection->y);
        report.mutable_fly_dir()->set_z(m_flyDirection->z);
    }
    NetManager::GetInstance().Send(PBProto::MSGID_SCENE_ENTITY_MOVE_REPORT, report);
    Sent(position, angle);
}

}

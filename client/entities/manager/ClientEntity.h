#pragma once

#include "client/characters/states/AniStateTypes.h"
#include "client/entities/base/EntityTypes.h"
#include "engine/base/Math.h"

namespace Ombrin {

class UserEntity;

// Somebody who lives on the client only: a companion who follows the player, or an NPC that a task puts into a scene.
// Whoever is near enough is shown by an entity like any other, made from GetPBEntityData.
class ClientEntity {
    using Vector3 = engine::Vector3;

public:
    ClientEntity(std::int32_t id, std::int32_t sheetId, std::int32_t sceneId, Vector3 place, float facing);

    std::int32_t entityID;
    std::int32_t sheetID;
    std::int32_t bornSceneID;
    Vector3 position;
    float angle;
    bool isFollow = false;
    // It belongs to the present scene; and is shown there.
    bool valid = false;
    bool visible = false;
    // Shown at any distance, as its creature says. Only those who may follow are asked.
    bool alwaysVisible = false;
    // Stays where it is put.
    bool m_IsDebugMoving = false;

    float curSpeed() const { return m_now.speed; }
    // The scenes where it may follow.
    bool IsInScene(std::int32_t sceneID) const;
    bool BelongsTo(std::int32_t sceneID) const;

    // Followers keep behind one another: four distances, again and again.
    void SetFollowOrder(int order);
    // Beside the player.
    void SetFollowPosition();
    // After the player. True when the others have to hear of it.
    bool UpdatePosition(float deltaTime);
    void UpdateNoBlockPos();

    PBProto::PBEntityData GetPBEntityData();

private:
    struct Seen {
        EAniStateType state = EAniStateType::XiuXian;
        float speed = 0, angle = 0;
        Vector3 position{0};

        bool operator==(const Seen&) const = default;
    };

    void Follow(const UserEntity& user, float deltaTime);

    std::vector<std::int32_t> m_sceneIDList;
    // It begins to run beyond the second distance, until it is within the first. Beyond the last it is put there.
    float m_minFollowDistance = 1.5f, m_midFollowDistance = 4.5f, m_maxFollowDistance = 6.5f;
    Seen m_now;
    std::optional<Seen> m_told;
};

}

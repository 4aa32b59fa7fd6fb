#pragma once

#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

class UserEntity;

// What the player's character does as soon as it can: a skill that was asked for too early, or its change for an XP
// skill.
class SkillAutoUseModule : public BaseEntityModule {
public:
    explicit SkillAutoUseModule(UserEntity& user);

    // Only with `force` in place of another one.
    void SetTargetUseSkillID(std::int32_t id, bool force);
    void ClearTargetSkill(std::int32_t id);
    // The XP skill as soon as it can be; or now or never.
    void SetRequestXPChange() { m_wishes.xp = true; }
    void TryXPChange();
    // Puts on what belongs to the XP status.
    void SetFsmChange() { m_wishes.look = true; }
    bool HasTargetSkill() const { return m_wishes.look || m_wishes.xp || m_wishes.skill != 0; }

    void OnUpdate(float deltaTime) override;
    void Clear() override { m_wishes = {}; }

private:
    struct Wishes {
        std::int32_t skill = 0;
        bool xp = false;
        bool look = false;
    };

    void CastXpSkill();

    UserEntity& m_user;
    Wishes m_wishes;
};

}

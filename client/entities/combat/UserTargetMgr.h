#pragma once

#include "client/core/base/BaseManager.h"

namespace Ombrin {

// Whom the player aims at.
class UserTargetMgr : public Singleton<UserTargetMgr> {
public:
    // 0 for nobody.
    std::int32_t GetTargetID() const { return mTargetId; }
    void SetTargetForUserEntity(std::int32_t entityId) { mTargetId = entityId; }
    void OnEntityDie(std::int32_t entityId) {
        if (mTargetId == entityId)
            SetTargetForUserEntity(0);
    }

private:
    std::int32_t mTargetId = 0;
};

}

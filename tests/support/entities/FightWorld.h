#pragma once

#include "client/core/neighbours/FightDisplay.h"
#include "client/entities/manager/EntitiesForCore.h"
#include "tests/support/entities/EntityWorld.h"

#include <gmock/gmock.h>

namespace Ombrin {

// A player among wolves, who are his enemies, and what the interface shows of their fight.
class FightWorld : public testing::Test {
protected:
    struct Display : FightDisplay {
        void ShowHeadInfo(std::int32_t source, std::int32_t target, int type, std::int64_t hurt, std::int64_t,
                          const std::string& effect) override {
            shown.push_back(engine::Format("{0} to {1}: {2} by {3}{4}", source == EntityWorld::User ? "user" : "other",
                                           target == EntityWorld::User ? "user" : "other", type, hurt,
                                           effect.empty() ? effect : ", " + effect));
        }
        void AddAttackCount() override { ++blows; }
        void CloseAllXPUseless() override { isClosed = true; }
        void RestoreAllXPUseless() override { isClosed = false; }

        std::vector<std::string> shown;
        int blows = 0;
        bool isClosed = false;
    };

    FightWorld() {
        InstallEntities();
        display = &FightDisplay::Install(std::make_unique<Display>());
        world.lua().Run("CallMethodFromCS = {GetUserRelationType = function() return 2 end,"
                        " GetEntityMaxHp = function() return 1000 end}");
    }

    EntityWorld world;
    Display* display = nullptr;
};

}

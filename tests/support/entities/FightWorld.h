/*
 * A fixture that puts the entities in place, swaps the fight display for one that records, and
 * lets Lua answer the client's questions. Every relation asked for is 2 and every greatest health
 * 1000, whoever is meant.
 */
#pragma once

#include "client/core/neighbours/FightDisplay.h"
#include "client/entities/manager/EntitiesForCore.h"
#include "tests/support/entities/EntityWorld.h"

#include <gmock/gmock.h>

namespace Ombrin {

// A player among wolves, who are his enemies, and what the interface shows of their fight.
class FightWorld : public testing::Test {
protected:
    // A hit of type 1 for 50 from the player reads "user to other: 1 by 50", and a screen effect
    // follows after a comma.
    struct Display : FightDisplay {
        void ShowHeadInfo(const HitNumber& hit) override {
            const auto name = [](std::int32_t entity) { return entity == EntityWorld::User ? "user" : "other"; };
            shown.push_back(engine::Format("{0} to {1}: {2} by {3}{4}", name(hit.source), name(hit.target), hit.type,
                                           hit.hurt, hit.screenEffect.empty() ? "" : ", " + hit.screenEffect));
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
        // The installed display is owned elsewhere; this pointer only lets tests read what it
        // recorded.
        display = &FightDisplay::Install(std::make_unique<Display>());
        world.lua().Run("CallMethodFromCS = {GetUserRelationType = function() return 2 end,"
                        " GetEntityMaxHp = function() return 1000 end}");
    }

    // As a member it is complete before the constructor's body runs, which needs its Lua side.
    EntityWorld world;
    Display* display = nullptr;
};

}

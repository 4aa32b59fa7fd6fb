#pragma once

#include <map>
#include <vector>

#include "schema/protocol/entity.pb.h"

struct Guest;

// The kinds that clients know, by the numbers of their records.
enum class BeingKind { Player = 1, Creature = 2, Pet = 3, Bullet = 6, Thing = 7 };

// Somebody or something in a scene, and how it fares. Times are those of its line.
struct Being {
    // A state that it is in for a while.
    struct State {
        std::int32_t id, sheet;
        double end;
    };
    // Where somebody whom the server leads is going, and what for.
    struct Errand {
        PBProto::PBPosition home{}, goal{};
        // Until then it rests.
        double rest = 0;
        // It has given up a hunt, and minds nothing else.
        bool isGoingHome = false;
        // Units a second, and what clients were told last.
        float pace = 0, toldPace = 0, toldAngle = 0;
        double toldAt = 0;
        // Somebody who only visits leaves then.
        double leaves = 0;
    };

    // Since when, until when and where it gathers what its record holds.
    struct Harvest {
        double begin = 0, end = 0;
        PBProto::PBPosition place{};
    };

    // As clients know it.
    PBProto::PBEntityData record{};
    // Whose it is; none for those whom the server leads.
    Guest* guest = nullptr;

    int level = 1;
    // Since the last level.
    std::int64_t experience = 0;
    // Who has no full life can't be fought.
    std::int64_t life = 0, fullLife = 0;
    // Of a beast: from its middle to where its body ends.
    float radius = 0;
    // Grows with blows; great skills need it.
    std::int64_t power = 0;
    // Whom it fights, and when it last dealt or took a blow.
    std::int32_t foe = 0;
    double lastBlow = -1000;
    // Seconds of the present step of its recovery.
    double healing = 0;
    // When each wait for a skill ends, by its id.
    std::map<std::int32_t, double> waits{};
    std::vector<State> states{};
    Errand errand{};
    Harvest gathering{};
    // Whoever arrives looks around first: until then nobody attacks of his own accord.
    double noticedFrom = 0;
    // He plays something else meanwhile: nobody harms him, nor he them.
    bool isAway = false;
    // When a pet was last on its way, or with its master.
    double followed = 0;
    // Behind whom it sits.
    std::int32_t driver = 0;
    // From where it took off, while it flies.
    PBProto::PBPosition takeOff{};

    std::int32_t Id() const { return record.entity_id(); }
    BeingKind Kind() const { return static_cast<BeingKind>(record.entity_type()); }
    bool IsAlive() const { return fullLife == 0 || life > 0; }
    bool CanBeFought() const { return life > 0; }
    PBProto::PBPosition& Place() { return *record.mutable_pos(); }
    const PBProto::PBPosition& Place() const { return record.pos(); }
};

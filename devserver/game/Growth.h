#pragma once

#include <cmath>
#include <cstdint>

// What levels mean.
struct Growth {
    static constexpr int HighestLevel = 60;
    // Units a second.
    static constexpr float PlayersPace = 4.5f, PetsPace = 6.5f;

    static std::int64_t LifeOfPlayer(int level) { return 200 + 40 * level; }
    // Ordinary creatures, leaders of a pack, and lords.
    static std::int64_t LifeOfCreature(int level, int monsterType) {
        constexpr int Times[] = {1, 1, 3, 10};
        return (60 + 30 * level) * Times[monsterType & 3];
    }
    // Seconds until it comes again.
    static double RestOf(int monsterType) {
        constexpr double Rests[] = {12, 12, 180, 600};
        return Rests[monsterType & 3];
    }
    static float StrengthOf(int level) { return 12.0f + 4.0f * static_cast<float>(level); }

    // How strong a player is in one number, for all to see.
    static std::int64_t PowerOf(int level) { return LifeOfPlayer(level) + std::llround(20 * StrengthOf(level)); }

    static std::int64_t ExperienceOf(int level, int monsterType) { return LifeOfCreature(level, monsterType) / 4; }
    // From this level to the next.
    static std::int64_t ExperienceFor(int level) { return 60 * level * (level + 1) / 2; }
};

#include "client/core/utilities/CommonUtilities.h"

#include <cmath>

#include "client/core/neighbours/EntityServices.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

namespace {

constexpr int Enemy = 2;

// The entity kinds from 64 on fall on the first bits again: the player's own pet on that of a player.
bool HasBit(std::int64_t mask, int bit) {
    return (mask & static_cast<std::int64_t>(1ull << (bit & 63))) > 0;
}

bool IsPet(EEntityType type) {
    return type == EEntityType::Pet || type == EEntityType::UserPet;
}

std::optional<TargetFacts> TargetOf(std::int32_t entityID) {
    return EntityServices::Get().Target(entityID);
}

CommonUtilities::Ids Passing(const CommonUtilities::Ids& entities, auto passes) {
    CommonUtilities::Ids passing;
    std::ranges::copy_if(entities, std::back_inserter(passing), passes);
    return passing;
}

}

bool CommonUtilities::CheckRelationMask(std::int64_t mask, std::int32_t entityID) {
    const auto target = TargetOf(entityID);
    if (!target)
        return false;
    const int relation = EntityServices::Get().GetRelationType(entityID);
    return (relation != Enemy || target->canBeAttacked) && HasBit(mask, relation);
}

bool CommonUtilities::CheckStatusMask(std::int64_t mask, std::int32_t entityID) {
    const auto target = TargetOf(entityID);
    return target && HasBit(mask, target->isDead ? 0 : 1);
}

bool CommonUtilities::CheckEntityTypeMask(std::int64_t mask, std::int32_t entityID) {
    const auto target = TargetOf(entityID);
    if (!target)
        return false;
    const EEntityType type = target->type == EEntityType::Pet ? EEntityType::Player : target->type;
    return HasBit(mask, static_cast<int>(type));
}

bool CommonUtilities::CheckCreatureTypeMask(std::int64_t mask, std::int32_t entityID) {
    const auto target = TargetOf(entityID);
    if (!target)
        return false;
    if (target->type == EEntityType::Player || target->type == EEntityType::User || IsPet(target->type))
        return true;
    return target->creatureType && HasBit(mask, *target->creatureType);
}

CommonUtilities::Ids CommonUtilities::GetEntityByRelationMask(std::int64_t mask, const Ids& entities) {
    return Passing(entities, [mask](std::int32_t id) { return CheckRelationMask(mask, id); });
}

CommonUtilities::Ids CommonUtilities::GetEntityByStatusMask(std::int64_t mask, const Ids& entities) {
    return Passing(entities, [mask](std::int32_t id) { return CheckStatusMask(mask, id); });
}

CommonUtilities::Ids CommonUtilities::GetEntityByEntityTypeMask(std::int64_t mask, const Ids& entities) {
    return Passing(entities, [mask](std::int32_t id) { return CheckEntityTypeMask(mask, id); });
}

CommonUtilities::Ids CommonUtilities::GetEntityByCreatureTypeMask(std::int64_t mask, const Ids& entities) {
    return Passing(entities, [mask](std::int32_t id) { return CheckCreatureTypeMask(mask, id); });
}

CommonUtilities::Ids CommonUtilities::GetEntityByEntityType(const Ids& entities) {
    return Passing(entities, [](std::int32_t id) {
        const auto target = TargetOf(id);
        return target && !IsPet(target->type);
    });
}

std::vector<std::int32_t> CommonUtilities::Convert2Int(std::string_view text, char separator) {
    std::vector<std::int32_t> numbers;
    if (!text.empty()) {
        for (const std::string_view piece : engine::Split(text, separator))
            numbers.push_back(engine::ParseInteger32(piece).value_or(0));
    }
    return numbers;
}

std::string CommonUtilities::SizeConvert2Str(std::uint32_t size) {
    const auto rounded = [size](float unit) { return std::lround(static_cast<float>(size) / unit); };
    if (size < 1024)
        return engine::Format("{0}B", size);
    return size < 1048576 ? engine::Format("{0}KB", rounded(1024)) : engine::Format("{0}MB", rounded(1048576));
}

void CommonUtilities::LogDetailInfo(const std::string& text) {
    const std::tm now = engine::Clock::LocalDate();
    engine::LogInfo("{0},  frameCount = {1},  time = {2}/{3}/{4} {5:00}:{6:00}:{7:00}", text, engine::Clock::Frame(),
                    now.tm_year + 1900, now.tm_mon + 1, now.tm_mday, now.tm_hour, now.tm_min, now.tm_sec);
}

std::int64_t CommonUtilities::TimeStamp() {
    return engine::Clock::UnixMilliseconds();
}

std::int64_t CommonUtilities::GetCurTime() {
    return TimeStamp() / 1000;
}

float ExtensionMethods::Random01(std::mt19937* seed) {
    return seed ? std::uniform_real_distribution<float>(0, 1)(*seed) : engine::Random::Value();
}

int ExtensionMethods::RandomInt(int length, std::mt19937* seed) {
    if (length <= 1)
        return 0;
    return seed ? std::uniform_int_distribution<int>(0, length - 1)(*seed) : engine::Random::Range(0, length);
}

}

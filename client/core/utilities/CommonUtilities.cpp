/*
 * Turns separated text into numbers, byte counts into short labels and clock readings into log
 * lines and timestamps. It also draws random values, from a caller's generator when one is passed
 * and otherwise from the engine's shared source. Seconds are derived from the millisecond clock,
 * so both timestamps share one base.
 */
#include "client/core/utilities/CommonUtilities.h"

#include <cmath>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

std::vector<std::int32_t> CommonUtilities::Convert2Int(std::string_view text, char separator) {
    std::vector<std::int32_t> numbers;
    if (!text.empty()) {
        // An unreadable piece becomes 0 instead of being dropped, so later numbers keep their
        // positions.
        for (const std::string_view piece : engine::Split(text, separator))
            numbers.push_back(engine::ParseInteger32(piece).value_or(0));
    }
    return numbers;
}

std::string CommonUtilities::SizeConvert2Str(std::uint32_t size) {
    // Halves round away from zero: 1536 bytes are 1.5 units and give "2KB". The unit is chosen
    // before rounding, so 1048575 bytes give "1024KB".
    const auto rounded = [size](float unit) { return std::lround(static_cast<float>(size) / unit); };
    if (size < 1024)
        return engine::Format("{0}B", size);
    return size < 1048576 ? engine::Format("{0}KB", rounded(1024)) : engine::Format("{0}MB", rounded(1048576));
}

void CommonUtilities::LogDetailInfo(const std::string& text) {
    const std::tm now = engine::Clock::LocalDate();
    // tm_year counts from 1900 and tm_mon from 0, hence the additions.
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
    // Also keeps the distribution's upper bound from falling below its lower one. No random number
    // is drawn here, so a seeded sequence does not advance.
    if (length <= 1)
        return 0;
    // The standard distribution includes its upper bound, hence length - 1.
    return seed ? std::uniform_int_distribution<int>(0, length - 1)(*seed) : engine::Random::Range(0, length);
}

}

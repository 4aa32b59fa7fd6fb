#pragma once

#include "engine/base/Math.h"
#include "engine/base/Random.h"

namespace Ombrin {

// Small helpers for lists, texts and times.
class CommonUtilities {
public:
    using Ids = std::vector<std::int32_t>;

    // A mask of the skill configuration is used as it stands.
    static std::int64_t GetMask(std::int64_t value) { return value; }

    static bool Equals(const Ids& leftList, const Ids& rightList) { return leftList == rightList; }
    // "1:x:3" gives 1, 0, 3.
    static std::vector<std::int32_t> Convert2Int(std::string_view text, char separator = ':');
    // Appends what is there; without `autoDelRepeat` also what the target has already.
    template <class Target, class Source>
    static void CopyFrom(Target& target, const Source& source, bool autoDelRepeat = true) {
        for (const auto& item : source) {
            if constexpr (!std::is_arithmetic_v<std::decay_t<decltype(item)>> && requires { item == nullptr; }) {
                if (item == nullptr)
                    continue;
            }
            if (!autoDelRepeat || std::ranges::find(target, item) == target.end())
                target.push_back(item);
        }
    }

    // "1023B", "3KB", "1MB".
    static std::string SizeConvert2Str(std::uint32_t size);
    // With the frame and the local time.
    static void LogDetailInfo(const std::string& text);
    // Since 1970 in universal time, in milliseconds and in seconds.
    static std::int64_t TimeStamp();
    static std::int64_t GetCurTime();
};

// Chance from a generator of one's own, or from the shared one.
class ExtensionMethods {
public:
    static engine::Vector3 div(engine::Vector3 source, engine::Vector3 by) { return source / by; }
    static float Random01(std::mt19937* seed = nullptr);
    // From 0 to below the length.
    static int RandomInt(int length, std::mt19937* seed = nullptr);
    // -1 to 1.
    static float RandomUnit(std::mt19937* seed = nullptr) { return 2 * Random01(seed) - 1; }
    template <class List>
    static int RandomIndex(const List& list, std::mt19937* seed = nullptr) {
        return RandomInt(static_cast<int>(std::size(list)), seed);
    }
};

}

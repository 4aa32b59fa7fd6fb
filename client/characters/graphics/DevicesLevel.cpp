/*
 * Decides once, in Init, which quality level the device gets, and keeps level, special id and the
 * reason in static settings that the rest reads. RateDevice tries the configured model, then the
 * processor name, then the graphics name, and the first usable entry wins. Only if all of them
 * fail are memory, clock speed and graphics memory graded from 1 to 3 by Measure and combined by
 * LevelOf. Before Init has run, level() answers with the preset Gao.
 */
#include "client/characters/graphics/DevicesLevel.h"

#include <charconv>

#include "client/characters/graphics/AdapterConfigManager.h"
#include "client/platform/android/PluginTool.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "schema/codec/Records.h"

namespace Ombrin {

using namespace Common::Config;
using engine::Format;
using engine::ToLower;

namespace {

// A name with a number in it, such as "abc845".
struct VersionedName {
    // Splits at the first run of digits: "abc845x2" gives "abc" and 845, and the rest is dropped.
    // Without digits the whole text is the name and the version stays 0, as it does for a number
    // too large for an int. The name is a view, so the text must outlive this object.
    explicit VersionedName(std::string_view text) {
        constexpr std::string_view Digits = "0123456789";
        const std::size_t begin = std::min(text.find_first_of(Digits), text.size());
        const std::size_t end = std::min(text.find_first_not_of(Digits, begin), text.size());
        name = text.substr(0, begin);
        std::from_chars(text.data() + begin, text.data() + end, version);
    }
    std::string_view name;
    int version = 0;
};

bool IsOneInTheOther(std::string_view a, std::string_view b) {
    return a.find(b) != std::string_view::npos || b.find(a) != std::string_view::npos;
}

// An entry also stands for the later or earlier versions of its name, where it says so.
bool StandsFor(std::string_view entryText, std::string_view adjust, std::string_view deviceText) {
    const VersionedName entry(entryText), device(deviceText);
    if (!IsOneInTheOther(entry.name, device.name))
        return false;
    // An entry "abc845" with "+" covers "abc855", and with "-" it covers "abc835". Both
    // comparisons are strict, so an equal version doesn't match here; FindPart's first search is
    // the one that finds a name written out in full.
    return (adjust == "+" && entry.version < device.version) || (adjust == "-" && device.version < entry.version);
}

template <class List, class Entry = typename List::value_type>
const Entry* FindPart(const List& list, const std::string& (Entry::*nameOf)() const, const std::string& partName) {
    // Both sides are lowered, so case doesn't matter. The first search goes through the whole list
    // before versions are compared, so an entry contained literally in the device's name beats an
    // earlier one that merely covers it by version.
    const std::string device = ToLower(partName);
    if (device.empty())
        return nullptr;
    const Entry* const named = FindFirst(
        list, [&](const Entry& entry) { return device.find(ToLower((entry.*nameOf)())) != std::string::npos; });
    return named ? named : FindFirst(list, [&](const Entry& entry) {
        return StandsFor(ToLower((entry.*nameOf)()), entry.adjust(), device);
    });
}

// 1 for the best part, 3 for the weakest.
struct Parts {
    int memory, processor, graphics;
};

Parts Measure(const DeviceFacts& device, const CfgDeviceAdjust* limits) {
    // A limit that is missing, zero or negative in the configuration falls back to the usual one,
    // so a partly filled configuration still works.
    const auto limit = [limits](std::int32_t (CfgDeviceAdjust::*of)() const, int usual) {
        return limits && (limits->*of)() > 0 ? (limits->*of)() : usual;
    };
    const int littleMemory = limit(&CfgDeviceAdjust::mem1, 2048), someMemory = limit(&CfgDeviceAdjust::mem2, 3072);
    const int slow = limit(&CfgDeviceAdjust::cpu1, 1490), fast = limit(&CfgDeviceAdjust::cpu2, 1800);
    constexpr int LittleGraphicsMemory = 512;
    const int muchGraphicsMemory = limit(&CfgDeviceAdjust::gpu2, 1024);

    Parts parts{};
    // The memory limits belong to the weaker grade: with the usual ones 2048 gives 3, 3072 gives 2
    // and 3073 gives 1.
    parts.memory = device.memory <= littleMemory ? 3 : device.memory <= someMemory ? 2 : 1;
    // Little memory makes the processor count as weakest at any speed. Otherwise both speed limits
    // lie in the middle grade: 1490 and 1800 give 2, 1801 gives 1.
    parts.processor = device.memory <= littleMemory || device.processorSpeed < slow ? 3
                      : device.processorSpeed > fast                                ? 1
                                                                                    : 2;
    // Here a limit belongs to the better grade, unlike for memory: 512 gives 2 and 1024 gives 1.
    parts.graphics = device.graphicsMemory < LittleGraphicsMemory ? 3
                     : device.graphicsMemory < muchGraphicsMemory ? 2
                                                                  : 1;
    return parts;
}

// The weakest grade in memory or graphics settles it alone. Gao needs the best grade in all three:
// memory 2, processor 1, graphics 1 is still Zhong. DianYing and JiDi never come out of measuring,
// only out of a configured entry.
EDeviceLevel LevelOf(const Parts& parts) {
    if (parts.memory == 3 || parts.graphics == 3)
        return EDeviceLevel::Di;
    if (parts.graphics == 2)
        return parts.processor == 3 ? EDeviceLevel::Di : EDeviceLevel::Zhong;
    return parts.processor == 1 && parts.memory == 1 ? EDeviceLevel::Gao : EDeviceLevel::Zhong;
}

}

DeviceRating RateDevice(const DeviceFacts& device, const CfgDeviceAdjust* known) {
    const auto rated = [](const auto& entry, const char* by, const std::string& name, const std::string& entryName) {
        const auto level = static_cast<EDeviceLevel>(entry.quality());
        return DeviceRating{
            level, entry.special_id(),
            Format("cal_type : [{0}] - [{1}] - [{2}]{3}", by, DevicesLevel::NameOf(level), name, entryName)};
    };
    if (known) {
        const auto* const model = FindFirst(known->device(), [&](const CfgDeviceHardWare& entry) {
            return engine::EqualsIgnoringCase(entry.device_name(), device.model);
        });
        // A model entry counts whatever its quality is. For processor and graphics a negative
        // quality means that the entry doesn't decide, and the next way is tried.
        if (model)
            return rated(*model, "device", model->device_name(), "");
        const auto* const processor = FindPart(known->cpu(), &CfgCPUHardWare::cpu_name, device.processor);
        if (processor && processor->quality() >= 0)
            return rated(*processor, "cpu", device.processor, Format(" - [{0}]", processor->cpu_name()));
        const auto* const graphics = FindPart(known->gpu(), &CfgGPUHardWare::gpu_name, device.graphics);
        if (graphics && graphics->quality() >= 0)
            return rated(*graphics, "gpu", device.graphics, Format(" - [{0}]", graphics->gpu_name()));
    }
    // Reached also without any configuration; Measure then uses its usual limits. A measured
    // device gets special id 0.
    const Parts parts = Measure(device, known);
    const EDeviceLevel level = LevelOf(parts);
    return {level, 0,
            Format("cal_type : [calculate] - [{0}] - [m={1}] - [c={2}] - [g={3}]", DevicesLevel::NameOf(level),
                   parts.memory, parts.processor, parts.graphics)};
}

void DevicesLevel::Init() {
    PluginTool& phone = PluginTool::instance();
    using engine::Device;
    // The values fill DeviceFacts by position, so their order must follow the order of its fields.
    const DeviceFacts device{phone.GetMobilePhoneMode(), phone.GetMobileCPUInfo(),     Device::Graphics(),
                             phone.GetRomSpace(),        Device::ProcessorMegahertz(), Device::GraphicsMegabytes()};
    engine::LogInfo("Calculate memSize = {0}, freq = {1}, gMemSize = {2}", device.memory, device.processorSpeed,
                    device.graphicsMemory);
    const DeviceRating rating = RateDevice(device, AdapterConfigManager::cfgDeviceAdjust());
    mCurrentHardWareLevel = rating.level;
    s_speial_id = rating.specialId;
    s_CalculateTrack = rating.track;
    engine::LogInfo("Calculate {0} {1} {2}", device.processor, device.graphics, device.model);
    engine::LogInfo("{0}", rating.track);
}

std::string DevicesLevel::NameOf(EDeviceLevel level) {
    constexpr const char* Names[] = {"DianYing", "Gao", "Zhong", "Di", "JiDi", "Count"};
    const auto index = static_cast<std::size_t>(level);
    // A negative level turns into a huge index, so this one comparison covers both ends: -1 gives
    // "-1". The names are picked by the level's number and must keep the enumeration's order.
    return index < std::size(Names) ? Names[index] : Format("{0}", static_cast<int>(level));
}

}

/*
 * Reads the values of the device from Linux: files under /proc, /sys and /etc, sysinfo and
 * getifaddrs. A constant table ties each name to a function that returns Json, and FindSystemValue
 * searches that table. Nothing is kept here; the table only marks which values change. ReadSystem
 * turns a missing file into an empty text, on which the readers choose their fallbacks.
 */
#include "engine/device/SystemValues.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <netpacket/packet.h>
#include <sys/sysinfo.h>

#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/digest/Digest.h"
#include "engine/files/File.h"

namespace engine {

namespace {

constexpr const char* Batteries = "/sys/class/power_supply/";

// The files of the system state no size and may be missing, which is no error.
std::string ReadSystem(const std::string& path) {
    std::string ignored;
    return std::string(Trim(ReadFile(path, &ignored).value_or("")));
}

// The value behind "name = value", "name: value" or "name=value", without quotes.
std::string ReadEntry(const std::string& path, std::string_view name, char separator) {
    const std::string content = ReadSystem(path);
    for (const std::string_view line : Split(content, '\n')) {
        // Only the first separator of a line counts, so the value may contain others.
        const std::size_t at = line.find(separator);
        if (at == std::string_view::npos || Trim(line.substr(0, at)) != name)
            continue;
        std::string_view value = Trim(line.substr(at + 1));
        if (value.size() > 1 && value.front() == '"')
            value = value.substr(1, value.size() - 2);
        // The view leads into content, which ends with this call, so the value is copied.
        return std::string(value);
    }
    return {};
}

Json Model() {
    const std::string computer = ReadSystem("/sys/class/dmi/id/product_name");
    const std::string board = ReadSystem("/sys/firmware/devicetree/base/model");
    return !computer.empty() ? computer : !board.empty() ? board : "PC";
}

Json System() {
    const std::string name = ReadEntry("/etc/os-release", "PRETTY_NAME", '=');
    // The size of a pointer tells the bits of this program, not of the kernel: 8 bytes give 64.
    return Format("{0} ({1}-bit)", name.empty() ? "Linux" : name, sizeof(void*) * 8);
}

Json Processor() {
    const std::string name = ReadEntry("/proc/cpuinfo", "model name", ':');
    return name.empty() ? ReadEntry("/proc/cpuinfo", "Hardware", ':') : name;
}

Json ProcessorMegahertz() {
    // This file counts in kilohertz: 3600000 becomes 3600. Without it the current rate from
    // cpuinfo is taken, cut to a whole number, or 0 when that is missing too.
    const auto most = ParseInteger(ReadSystem("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq"));
    if (most)
        return *most / 1000;
    return static_cast<std::int64_t>(ParseNumber(ReadEntry("/proc/cpuinfo", "cpu MHz", ':')).value_or(0));
}

Json MemoryMegabytes() {
    struct sysinfo system = {};
    ::sysinfo(&system);
    // totalram counts units of mem_unit bytes; the product is shifted from bytes to megabytes.
    return system.totalram * system.mem_unit >> 20;
}

Json FreeMemoryMegabytes() {
    const std::string kilobytes = ReadEntry("/proc/meminfo", "MemAvailable", ':');
    // Of an entry like "8000000 kB" only the digits before the blank are parsed, which gives 7812
    // megabytes. Without the entry all memory counts as free.
    const auto number = ParseInteger(std::string_view(kilobytes).substr(0, kilobytes.find(' ')));
    return number ? Json(*number >> 10) : MemoryMegabytes();
}

Json GraphicsMegabytes() {
    // Counts in bytes: 8589934592 becomes 8192 megabytes.
    const auto own = ParseInteger(ReadSystem("/sys/class/drm/card0/device/mem_info_vram_total"));
    // What has none of its own shares the memory of the system.
    return own && *own > 0 ? *own >> 20 : MemoryMegabytes().Integer() / 4;
}

Json Interfaces() {
    Json::List interfaces;
    ifaddrs* first = nullptr;
    ::getifaddrs(&first);
    for (const ifaddrs* each = first; each; each = each->ifa_next) {
        // getifaddrs lists an interface once for each of its addresses, and some entries have
        // none. The AF_PACKET entry is the one with the hardware address.
        if (!each->ifa_addr || each->ifa_addr->sa_family != AF_PACKET)
            continue;
        const auto* link = reinterpret_cast<const sockaddr_ll*>(each->ifa_addr);
        std::string address;
        // Each byte becomes two digits, so the usual 6 bytes give 12. The loopback interface keeps
        // an empty text.
        for (int index = 0; index < link->sll_halen && !(each->ifa_flags & IFF_LOOPBACK); ++index)
            address += Format("{0:X2}", link->sll_addr[index]);
        interfaces.push_back(Json::Members{{"name", each->ifa_name}, {"hardwareAddress", address}});
    }
    ::freeifaddrs(first);
    return interfaces;
}

Json Identifier() {
    // The system's own number is not to be shown to others.
    std::string source = ReadSystem("/etc/machine-id");
    // With this fallback the identifier changes when the host name or the interfaces do.
    if (source.empty())
        source = ReadSystem("/proc/sys/kernel/hostname") + Interfaces().Dump();
    return Md5Of("ombrin " + source);
}

// The network is there when something leads out of this machine.
Json Network() {
    std::vector<std::string> ways;
    const std::string old = ReadSystem("/proc/net/route"), current = ReadSystem("/proc/net/ipv6_route");
    for (const std::string_view line : Split(old, '\n')) {
        const auto columns = Split(line, '\t');
        // Column 1 is the destination and column 7 the mask; both zero make a default route. The
        // heading line does not match.
        if (columns.size() > 7 && columns[1] == "00000000" && columns[7] == "00000000")
            ways.emplace_back(columns[0]);
    }
    for (const std::string_view line : Split(current, '\n')) {
        // The IPv6 form of a default route: 32 zeros and a prefix length of 00. The interface is
        // the last column, and routes on lo do not leave the machine.
        if (line.starts_with("00000000000000000000000000000000 00 ") && !line.ends_with(" lo"))
            ways.emplace_back(line.substr(line.rfind(' ') + 1));
    }
    const auto isMobile = [](const std::string& name) {
        return name.starts_with("wwan") || name.starts_with("ppp") || name.starts_with("rmnet");
    };
    // The numbers are those of Reachability. One way that is not mobile is enough for 2. all_of is
    // true for an empty list, so that case has to come first.
    return ways.empty() ? 0 : std::ranges::all_of(ways, isMobile) ? 1 : 2;
}

std::string Battery() {
    for (const char* name : {"BAT0", "BAT1", "battery"}) {
        if (FolderExists(Batteries + std::string(name)))
            return Batteries + std::string(name);
    }
    return {};
}

Json BatteryLevel() {
    const std::string battery = Battery();
    // Full without a battery, and also when the capacity cannot be read; a capacity of 85 gives
    // 0.85.
    return battery.empty() ? 1.0
                           : static_cast<double>(ParseInteger(ReadSystem(battery + "/capacity")).value_or(100)) / 100;
}

Json IsCharging() {
    const std::string battery = Battery();
    return !battery.empty() && ReadSystem(battery + "/status") == "Charging";
}

Json CommandLine() {
    std::string ignored;
    const std::string line = ReadFile("/proc/self/cmdline", &ignored).value_or("");
    Json::List arguments;
    // A zero byte ends each argument, so the pointer at at reads as one argument, and the next
    // begins behind its zero.
    for (std::size_t at = 0; at < line.size(); at = line.find('\0', at) + 1)
        arguments.emplace_back(line.c_str() + at);
    return arguments;
}

// Device and Application ask for these names literally, so a name changed here has to change there
// too.
constexpr SystemValue Values[] = {
    {"model", Model},
    {"identifier", Identifier},
    {"system", System},
    {"processor", Processor},
    {"processorMegahertz", ProcessorMegahertz},
    {"memoryMegabytes", MemoryMegabytes},
    {"freeMemoryMegabytes", FreeMemoryMegabytes, true},
    {"graphics", [] { return Json(""); }},
    {"graphicsMegabytes", GraphicsMegabytes},
    {"network", Network, true},
    {"interfaces", Interfaces, true},
    {"batteryLevel", BatteryLevel, true},
    {"isCharging", IsCharging, true},
    {"applicationVersion", [] { return Json("1.0.0"); }},
    {"applicationIdentifier", [] { return Json("ombrin"); }},
    {"commandLine", CommandLine},
    {"addressOpener", [] { return Json("xdg-open"); }},
};

}

const SystemValue* FindSystemValue(std::string_view name) {
    const auto* found = std::ranges::find_if(Values, [&](const auto& value) { return value.name == name; });
    return found == std::end(Values) ? nullptr : found;
}

}

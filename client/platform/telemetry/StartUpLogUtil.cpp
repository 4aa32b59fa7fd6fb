/*
 * Reports milestones of the start with their time, the time since the one before and the frame.
 * Both channels keep a cache and a last milestone of their own. While a channel's address is empty
 * its milestones wait, and the first one added once it is known sends them along, oldest first.
 * One Milestones object, reached through the service, holds this state for both entry points.
 */
#include "client/platform/telemetry/StartUpLogUtil.h"

#include <random>

#include "client/core/base/OwnChannel.h"
#include "client/core/utilities/DeviceInfo.h"
#include "client/platform/telemetry/EventPush.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

namespace {

struct StartupLogInfo {
    std::string message;
    // Seconds since the start, and since the last one of the same channel.
    float start_time, duration;
    std::int64_t frameCount;
};

struct Channel {
    const std::string& (StartUp::ADIDConfig::*address)() const;
    void (*push)(const std::string& action, const EventPush::Texts& keys, const EventPush::Texts& values);
    std::vector<StartupLogInfo> cache;
    std::optional<StartupLogInfo> last;
};

std::string NewGuid() {
    std::random_device chance;
    std::string digits;
    // Four numbers of eight hex digits make 32.
    for (int part = 0; part < 4; ++part)
        digits += engine::Format("{0:x8}", chance());
    return digits;
}

class Milestones {
public:
    void AddLog(const std::string& message) { Add(m_platform, "new" + message); }
    void AddTavoLog(const std::string& eventName) { Add(m_publisher, eventName); }

private:
    void Add(Channel& channel, const std::string& message) {
        const auto now = static_cast<float>(engine::Clock::RealTime());
        // The first of a channel has 0; 2.5 followed by 4.0 gives 1.5. The times are taken here,
        // so waiting in the cache does not change them.
        const StartupLogInfo info{message, now, channel.last ? now - channel.last->start_time : 0,
                                  engine::Clock::Frame()};
        Push(channel, info);
        channel.last = info;
    }

    void Push(Channel& channel, const StartupLogInfo& info) {
        channel.cache.push_back(info);
        if ((OwnChannel().*channel.address)().empty()) {
            engine::LogInfo("StartUpLogUtil Push Cache {0} ", info.message);
            return;
        }
        // The cache is emptied before the reports go out, so the next milestone does not send them
        // again.
        for (const StartupLogInfo& waiting : std::exchange(channel.cache, {}))
            Report(channel, waiting);
    }

    void Report(const Channel& channel, const StartupLogInfo& info) {
        // Made at the first report and then shared by both channels, so their events can be
        // matched.
        if (sPushGuid.empty()) {
            sPushGuid = NewGuid();
            sDeviceInfo = DeviceInfo::GetDeviceSystemInfo();
        }
        // Keys and values are paired by position, so both lists must change together.
        channel.push(info.message, {"guid", "start_time", "duration", "frame", "dev_model"},
                     {sPushGuid, engine::Format("{0}", info.start_time), engine::Format("{0}", info.duration),
                      std::to_string(info.frameCount), sDeviceInfo});
    }

    // The type of push picks the overload of QQPush with three arguments.
    Channel m_platform{&StartUp::ADIDConfig::qq_pushurl, &EventPush::QQPush};
    Channel m_publisher{&StartUp::ADIDConfig::tavopushurl, &EventPush::TavoPush};
    // Of this run, in both channels.
    std::string sPushGuid, sDeviceInfo;
};

}

void StartUpLogUtil::AddLog(const std::string& message) {
    engine::Service<Milestones>::Get().AddLog(message);
}

void StartUpLogUtil::AddTavoLog(const std::string& eventName) {
    engine::Service<Milestones>::Get().AddTavoLog(eventName);
}

}

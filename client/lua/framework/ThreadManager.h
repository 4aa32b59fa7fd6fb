#pragma once

#include "client/core/framework/Facade.h"
#include "engine/life/Delegate.h"
#include "engine/web/Web.h"

namespace Voltis {

// What is to be done: "UpdateExtract", or "UpdateDownload" with an address, a path and the file's MD5.
struct ThreadEvent {
    std::string Key;
    engine::ValueList evParams;
};

// What was done, by the name of the message that says so.
struct NotiData {
    std::string evName;
    engine::Value evParam;
};

// Downloads files beside the game, one after the other, and reports each with its path. One that fails is reported
// without.
class ThreadManager : public Core::Manager {
public:
    using Callback = engine::Delegate<void(const NotiData&)>;

    void AddEvent(const ThreadEvent& event, Callback completed);
    void EachFrame() override;

private:
    void Begin(const ThreadEvent& event);
    void ReportProgress();
    void OnSyncEvent(const NotiData& data);

    std::vector<std::pair<ThreadEvent, Callback>> m_events;
    Callback m_func;
    engine::WebCall m_download;
    // Until its end is reported, which is later than the end itself.
    bool m_isDownloading = false;
    double m_started = 0;
    std::int64_t m_reported = 0;
};

}

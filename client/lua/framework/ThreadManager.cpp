#include "client/lua/framework/ThreadManager.h"

#include "engine/base/Log.h"
#include "engine/frame/Clock.h"

namespace Voltis {

using engine::Clock;
using Ombrin::NotiConst;

namespace {

constexpr double StallTimeout = 30;

std::string TextAt(const engine::ValueList& values, std::size_t index) {
    return index < values.size() ? values[index].Text() : std::string();
}

}

void ThreadManager::AddEvent(const ThreadEvent& event, Callback completed) {
    m_events.emplace_back(event, std::move(completed));
}

void ThreadManager::EachFrame() {
    if (m_isDownloading)
        return ReportProgress();
    if (m_events.empty())
        return;
    const auto [event, completed] = m_events.front();
    m_events.erase(m_events.begin());
    m_func = completed;
    Begin(event);
}

void ThreadManager::Begin(const ThreadEvent& event) {
    if (event.Key == NotiConst::UPDATE_EXTRACT) {
        engine::LogInfo("Thread evParams: >>{0}", event.evParams.size());
        OnSyncEvent({NotiConst::UPDATE_DOWNLOAD, {}});
    } else if (event.Key == NotiConst::UPDATE_DOWNLOAD) {
        m_started = Clock::RealTime();
        m_reported = 0;
        engine::FileDownload download;
        download.address = TextAt(event.evParams, 0);
        download.path = TextAt(event.evParams, 1);
        download.md5 = TextAt(event.evParams, 2);
        download.stallTimeout = StallTimeout;
        const std::string path = download.path;
        m_isDownloading = true;
        m_download = engine::Web::Download(std::move(download), [this, path](const engine::WebResult& result) {
            m_isDownloading = false;
            if (!result.IsFine())
                engine::LogError("{0}: {1}", path, result.error);
            OnSyncEvent({NotiConst::UPDATE_DOWNLOAD, result.IsFine() ? engine::Value(path) : engine::Value()});
        });
    }
}

void ThreadManager::ReportProgress() {
    if (m_download.Received() == m_reported)
        return;
    m_reported = m_download.Received();
    const double seconds = std::max(Clock::RealTime() - m_started, 1e-3);
    OnSyncEvent({NotiConst::UPDATE_PROGRESS,
                 engine::Format("{0:0.00} kb/s    {1}", static_cast<double>(m_reported) / 1024 / seconds,
                                m_download.Progress())});
}

void ThreadManager::OnSyncEvent(const NotiData& data) {
    // The callback may replace itself.
    const Callback completed = m_func;
    completed(data);
    facade().SendMessageCommand(data.evName, data.evParam);
}

}

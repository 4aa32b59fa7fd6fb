#include "client/platform/reports/DesktopCrashReporter.h"

#include "engine/files/File.h"
#include "engine/files/Folders.h"

namespace Ombrin {

std::unique_ptr<CrashReporter> CrashReporter::Default() {
    return std::make_unique<DesktopCrashReporter>();
}

void DesktopCrashReporter::Start(const CrashSettings& settings) {
    const std::string file = engine::Folders::Persistent() + "/errors.txt";
    engine::ReplaceFile(file, engine::Format("{0} {1} of {2}, {3}\n", settings.channel, settings.version, settings.user,
                                             settings.applicationId));
    if (!settings.reportsErrors || std::exchange(m_isStarted, true))
        return;
    // Lines come from any thread, so the sink has all that it needs.
    m_before = engine::SetLogSink({});
    engine::SetLogSink([file, before = m_before](engine::LogLevel level, std::string_view text) {
        std::string ignored;
        if (level == engine::LogLevel::Error)
            engine::AppendToFile(file, std::string(text) + "\n", &ignored);
        before(level, text);
    });
}

DesktopCrashReporter::~DesktopCrashReporter() {
    if (m_isStarted)
        engine::SetLogSink(m_before);
}

}

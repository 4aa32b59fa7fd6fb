#pragma once

#include "client/platform/reports/CrashReporter.h"
#include "engine/base/Log.h"

namespace Ombrin {

// Keeps the errors of each run in the file "errors.txt" in the player's folder.
class DesktopCrashReporter : public CrashReporter {
public:
    ~DesktopCrashReporter() override;
    void Start(const CrashSettings& settings) override;

private:
    bool m_isStarted = false;
    engine::LogSink m_before;
};

}

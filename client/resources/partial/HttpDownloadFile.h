#pragma once

#include "client/resources/web/DownloadPace.h"
#include "engine/base/Setting.h"

namespace Ombrin {

// The pace at which missing packages come: so many reads of so many bytes in a frame.
class HttpDownloadFile : public DownloadPace {
public:
    static inline engine::Setting<std::int32_t> s_MaxReadStreamSize{512};
    static inline engine::Setting<std::int32_t> s_MaxReadStreamInterval{25};

    // Once a frame.
    void Update() { Give(std::int64_t(s_MaxReadStreamSize) * (s_MaxReadStreamInterval + 1)); }
};

}

#pragma once

#include "client/core/base/SingleManager.h"
#include "engine/life/Delegate.h"
#include "engine/life/Value.h"

namespace Ombrin {

// Who waits for which missing packages. Each is told once, when the last package of its group has been fetched or given
// up.
class MiniUpdateDelegate : public SingletonBase<MiniUpdateDelegate> {
public:
    // Whether all of them arrived, and the caller's own arguments.
    using ResUpdateComplete = engine::Delegate<void(bool, const engine::ValueList&)>;

    // The registration's id, or -1 when there is nothing to wait for. Ids are never used again.
    std::int64_t AddResUpdateDelegate(std::vector<std::string> bundles, ResUpdateComplete callback,
                                      engine::ValueList args);
    // It is not told any more.
    void RemoveResUpdateDelegate(std::int64_t uDelID);
    void OnResDownloaded(const std::string& bundleName, bool success);
    void Clear() { m_miniResDelInfos.clear(); }

private:
    struct MiniResDelInfo {
        std::vector<std::string> bundles;
        ResUpdateComplete callback;
        engine::ValueList args;
        bool isSuccess = true;
    };

    // By id, which is the order of registration.
    std::map<std::int64_t, MiniResDelInfo> m_miniResDelInfos;
    std::int64_t m_lastID = 0;
};

}

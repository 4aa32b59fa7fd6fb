#include "client/resources/partial/MiniUpdateDelegate.h"

#include "engine/base/Log.h"

namespace Ombrin {

std::int64_t MiniUpdateDelegate::AddResUpdateDelegate(std::vector<std::string> bundles, ResUpdateComplete callback,
                                                      engine::ValueList args) {
    if (bundles.empty() || !callback)
        return -1;
    m_MiniResDelInfos.emplace(++m_LastID, MiniResDelInfo{std::move(bundles), std::move(callback), std::move(args)});
    return m_LastID;
}

void MiniUpdateDelegate::RemoveResUpdateDelegate(std::int64_t uDelID) {
    m_MiniResDelInfos.erase(uDelID);
}

void MiniUpdateDelegate::OnResDownloaded(const std::string& bundleName, bool success) {
    // The callbacks may add and remove others.
    std::vector<MiniResDelInfo> ended;
    for (auto each = m_MiniResDelInfos.begin(); each != m_MiniResDelInfos.end();) {
        MiniResDelInfo& info = each->second;
        if (std::erase(info.bundles, bundleName) > 0)
            info.isSuccess &= success;
        if (info.bundles.empty()) {
            ended.push_back(std::move(info));
            each = m_MiniResDelInfos.erase(each);
        } else {
            ++each;
        }
    }
    for (const MiniResDelInfo& info : ended)
        engine::Guarded("package arrival", [&] { info.callback(info.isSuccess, info.args); });
}

}

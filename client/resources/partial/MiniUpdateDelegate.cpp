/*
 * Strikes each package that has arrived or been given up from the groups that wait for it, and
 * calls a group's callback when its last name is gone. One failure among its packages is enough
 * for the callback to hear false.
 */
#include "client/resources/partial/MiniUpdateDelegate.h"

#include "engine/base/Log.h"

namespace Ombrin {

std::int64_t MiniUpdateDelegate::AddResUpdateDelegate(std::vector<std::string> bundles, ResUpdateComplete callback,
                                                      engine::ValueList args) {
    if (bundles.empty() || !callback)
        return -1;
    m_miniResDelInfos.emplace(++m_lastID, MiniResDelInfo{std::move(bundles), std::move(callback), std::move(args)});
    return m_lastID;
}

void MiniUpdateDelegate::RemoveResUpdateDelegate(std::int64_t uDelID) {
    m_miniResDelInfos.erase(uDelID);
}

void MiniUpdateDelegate::OnResDownloaded(const std::string& bundleName, bool success) {
    std::vector<std::int64_t> ended;
    for (auto& [id, info] : m_miniResDelInfos) {
        // Every copy of the name goes at once, so a group that lists a package twice still ends
        // with one report.
        if (std::erase(info.bundles, bundleName) == 0)
            continue;
        info.isSuccess &= success;
        if (info.bundles.empty())
            ended.push_back(id);
    }
    // The callbacks may add and remove others, also one that would be next.
    for (const std::int64_t id : ended) {
        // Taken out of the map before the call, so it can't be told twice, and the node keeps
        // callback and arguments alive meanwhile.
        if (const auto node = m_miniResDelInfos.extract(id)) {
            const MiniResDelInfo& info = node.mapped();
            engine::Guarded("package arrival", [&] { info.callback(info.isSuccess, info.args); });
        }
    }
}

}

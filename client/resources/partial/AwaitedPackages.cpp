/*
 * Holds at most one registration for arriving packages, which a new wait replaces; a full
 * installation never waits.
 */
#include "client/resources/partial/AwaitedPackages.h"

#include "client/resources/partial/MiniClientManager.h"

namespace Ombrin {

bool AwaitedPackages::Await(const std::vector<std::string>& paths, engine::Delegate<void(bool isSuccess)> arrived) {
    MiniClientManager& packages = MiniClientManager::GetInstance();
    if (!packages.isMiniClient())
        return false;
    // Done before the check for an empty list, so that a call with no paths also ends the earlier
    // wait.
    Forget();
    if (paths.empty())
        return false;
    packages.RaiseResPriority(paths);
    const auto tell = [arrived](bool isSuccess, const engine::ValueList&) { arrived(isSuccess); };
    m_registration = packages.RegisterResUpdateDel(paths, MiniClientManager::ResUpdateComplete(tell));
    return true;
}

void AwaitedPackages::Forget() {
    // The number is reset to -1, which stands for none, so a second call does nothing.
    if (m_registration >= 0)
        MiniClientManager::GetInstance().UnRegisterResUpdateDel(std::exchange(m_registration, -1));
}

}

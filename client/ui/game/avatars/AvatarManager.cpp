/*
 * Keeps the numbers of shown avatars, reusing the lowest free one and growing the list when none
 * is free.
 */
#include "client/ui/game/avatars/AvatarManager.h"

namespace Ombrin {

int AvatarManager::GetAvatarIndex() {
    const auto free = std::ranges::find(m_isTaken, false);
    // Computed before push_back, which can invalidate both iterators.
    const auto index = free - m_isTaken.begin();
    if (free == m_isTaken.end())
        m_isTaken.push_back(true);
    else
        *free = true;
    return static_cast<int>(index);
}

void AvatarManager::RemoveAvatarIndex(int index) {
    if (index >= 0 && index < static_cast<int>(m_isTaken.size()))
        m_isTaken[static_cast<std::size_t>(index)] = false;
}

}

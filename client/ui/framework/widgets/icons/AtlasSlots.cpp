/*
 * Cuts a texture into a grid of equal places and counts the users of the picture in each. Take
 * finds or reuses a place by the picture's path, and Forget marks pictures as undrawn without
 * removing places, so an index stays valid.
 */
#include "client/ui/framework/widgets/icons/AtlasSlots.h"

namespace Ombrin::Common::IconAtlas {

AtlasSlots::AtlasSlots(int width, int height, int iconWidth, int iconHeight, int gap) {
    if (iconWidth <= 0 || iconHeight <= 0)
        return;
    // The gap after a place must fit too: for width 100, icon 30 and gap 2, places start at 2, 34
    // and 66, since 66 + 30 + 2 <= 100.
    for (int y = gap; y + iconHeight + gap <= height; y += iconHeight + gap) {
        for (int x = gap; x + iconWidth + gap <= width; x += iconWidth + gap)
            m_slots.push_back({{x * 1.0f, y * 1.0f, iconWidth * 1.0f, iconHeight * 1.0f}, {}, 0, false});
    }
}

std::optional<std::size_t> AtlasSlots::Find(std::string_view path) const {
    const auto found = std::ranges::find(m_slots, path, &Slot::path);
    return found == m_slots.end() ? std::optional<std::size_t>() : static_cast<std::size_t>(found - m_slots.begin());
}

std::optional<std::size_t> AtlasSlots::Take(const std::string& path) {
    std::optional<std::size_t> slot = Find(path);
    if (!slot)
        slot = Find("");
    // An unused picture is pushed out only when no free place is left.
    for (std::size_t i = 0; !slot && i < m_slots.size(); ++i) {
        if (m_slots[i].users == 0)
            slot = i;
    }
    if (!slot)
        return {};
    Slot& taken = m_slots[*slot];
    if (taken.path != path) {
        taken.path = path;
        taken.isImageSet = false;
    }
    ++taken.users;
    return slot;
}

void AtlasSlots::Forget() {
    for (Slot& slot : m_slots) {
        slot.isImageSet = false;
        if (slot.users == 0)
            slot.path.clear();
    }
}

}

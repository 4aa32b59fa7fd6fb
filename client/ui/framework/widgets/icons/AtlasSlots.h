#pragma once

#include "engine/base/Math.h"

namespace Ombrin::Common::IconAtlas {

// Which picture stands where in a texture that is cut into places of equal size. One that nobody uses any more keeps
// its place until another one needs it.
class AtlasSlots {
public:
    struct Slot {
        // In pixels, from the lower left corner.
        engine::Rect place;
        // Empty for a free one.
        std::string path;
        int users = 0;
        bool isImageSet = false;
    };

    // The gap is around every place.
    AtlasSlots(int width, int height, int iconWidth, int iconHeight, int gap);

    // Counts one more user of the picture. None when all places are in use.
    std::optional<std::size_t> Take(const std::string& path);
    void Release(std::size_t slot) { --m_slots[slot].users; }
    Slot& operator[](std::size_t slot) { return m_slots[slot]; }
    const std::vector<Slot>& All() const { return m_slots; }
    // None for a picture that has no place.
    std::optional<std::size_t> Find(std::string_view path) const;
    // All pictures are lost. Who uses one keeps its place.
    void Forget();

private:
    std::vector<Slot> m_slots;
};

}

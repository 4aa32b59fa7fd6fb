#pragma once

#include "engine/render/Renderer.h"

namespace engine {

// Shows one of several forms of a thing, the rougher the smaller it stands in the main camera's picture.
class LodGroup : public Component {
public:
    struct Level {
        // Down to this part of the picture's height.
        float height = 0;
        std::vector<Ref<Renderer>> renderers;
        static void Fields(FieldList& fields);
    };

    const std::vector<Level>& Levels() const { return m_levels; }
    void SetLevels(std::vector<Level> levels);
    int LevelCount() const { return static_cast<int>(m_levels.size()); }
    // The number of the level that shows, from 0; LevelCount() when the thing is too small for any.
    int Current() const { return m_current; }
    // Shows this one from now on, however far away it is. Beyond the last level nothing shows.
    void Force(int level);

    void Enabled() override { Show(m_current); }
    void LateInFrame() override;
    // All levels show.
    void Disabled() override;
    static void Fields(FieldList& fields);

private:
    void Show(int level);

    std::vector<Level> m_levels;
    // The height of the thing itself, in its own units.
    float m_size = 1;
    int m_current = 0;
    bool m_isForced = false;
};

}

/*
 * Works out in each frame what part of the main camera's picture height the thing takes, and
 * leaves out the renderers of the levels that do not fit. Levels are tried from the first on, so
 * their heights have to fall from one to the next. Renderers are touched only when the level
 * changes.
 */
#include "engine/render/LodGroup.h"

#include <cmath>

#include "engine/render/Camera.h"

namespace engine {

void LodGroup::SetLevels(std::vector<Level> levels) {
    // Gives the old levels' renderers back first; they would stay left out once the list no longer
    // names them.
    Disabled();
    m_levels = std::move(levels);
    if (IsWorking())
        Show(m_current);
}

void LodGroup::Force(int level) {
    m_isForced = true;
    Show(std::max(level, 0));
}

void LodGroup::Show(int level) {
    m_current = level;
    for (int i = 0; i < LevelCount(); ++i) {
        for (const Ref<Renderer>& renderer : m_levels[static_cast<std::size_t>(i)].renderers) {
            if (renderer)
                renderer->SetLeftOut(LeftOutBy::Lod, i != level);
        }
    }
}

void LodGroup::Disabled() {
    for (const Level& level : m_levels) {
        for (const Ref<Renderer>& renderer : level.renderers) {
            if (renderer)
                renderer->SetLeftOut(LeftOutBy::Lod, false);
        }
    }
}

void LodGroup::LateInFrame() {
    const Ref<Camera> camera = m_isForced ? Ref<Camera>() : Camera::Main();
    if (!camera)
        return;
    const float size = m_size * GetTransform().WorldScale().y;
    const float distance = std::max(Distance(camera->GetTransform().Position(), GetTransform().Position()), 1e-3f);
    // The height that the camera sees at that distance. With 60 degrees at 10 units it is about
    // 11.5, so a thing 2 high takes 0.17: too little for a level of height 0.5, enough for one of
    // 0.1.
    const float view = camera->isOrthographic ? 2 * camera->orthographicSize
                                              : 2 * distance * std::tan(camera->fieldOfView * DegreesToRadians / 2);
    int level = 0;
    while (level < LevelCount() && size / view < m_levels[static_cast<std::size_t>(level)].height)
        ++level;
    if (level != m_current)
        Show(level);
}

void LodGroup::Level::Fields(FieldList& fields) {
    fields.Add("height", &Level::height);
    fields.Add("renderers", &Level::renderers);
}

void LodGroup::Fields(FieldList& fields) {
    fields.Add("levels", &LodGroup::m_levels);
    fields.Add("size", &LodGroup::m_size);
}

}

#pragma once

#include "engine/assets/ObjectTemplate.h"

namespace Ombrin {

// Shows content to those who make it: the main asset of a package, an object tree or a scene, before a camera that goes
// round it, or on a canvas. More packages go on the first one: a part hangs on its bones, a clip moves it.
class Showcase final : public engine::Component {
public:
    // By name, "prefab/character/prefab/deer.bundle".
    std::vector<std::string> packages;

    void Started() override { StartTask(Show()); }
    void LateInFrame() override;

private:
    engine::Task Show();
    void Add(engine::Asset& asset);
    void AddObject(const engine::ObjectTemplate& content);
    void GoRoundScene();
    void PlaceCamera();

    // Packages close with the run.
    engine::Ref<engine::Object> m_shown, m_camera;
    engine::Bounds m_bounds;
    double m_shownSince = 0;
};

}

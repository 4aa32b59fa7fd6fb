#pragma once

#include <list>

#include "client/ui/game/scenes/ModelSelection.h"
#include "engine/object/Object.h"

namespace Ombrin {

// A 3D scene behind panels.
struct InterfaceScene {
    std::string name;
    // None while it loads.
    engine::Ref<engine::Object> object;
    ModelSelection selection;
};

// Which scenes there are, and which panels hold them. The scene of the latest hold is the current one.
class SceneRegistry {
public:
    struct Hold {
        std::string scene, panel;
        // Ends with the panel's next preview.
        bool isPreview = false;
        // The scene was there before the panel, and is seen at once; else it waits for the panel.
        bool isSeenFirst = false;
        // The panel is there too, and scripts know of both.
        bool isPanelReady = false, isTold = false;
    };

    InterfaceScene* Find(std::string_view scene);
    // From now on it is the one that was used last.
    InterfaceScene& Use(const std::string& scene);
    // It can't be loaded.
    void Forget(const std::string& scene);
    // The longest unused ones that nobody holds go, until there is room for another one; or nobody is left to go.
    std::vector<InterfaceScene> MakeRoom(std::size_t limit);
    // All that nobody holds, but for these.
    std::vector<InterfaceScene> TakeIdle(const std::set<std::string>& kept = {});
    std::vector<engine::Ref<engine::Object>> Objects() const;

    // A panel holds a scene once; it counts anew.
    Hold& Add(Hold hold);
    // None while no panel is open.
    Hold* Current() { return m_holds.empty() ? nullptr : &m_holds.back(); }
    InterfaceScene* CurrentScene() { return m_holds.empty() ? nullptr : Find(m_holds.back().scene); }
    bool IsHeld(std::string_view scene) const;
    // A panel closes, or only its preview. Gives the scenes that nobody holds any more.
    std::vector<std::string> Release(const std::string& panel);
    std::vector<std::string> EndPreview();
    void PanelIsReady(const std::string& panel);

private:
    template <class Which>
    std::vector<std::string> EndHolds(Which which);
    template <class Which>
    std::vector<InterfaceScene> Take(Which which);

    // The longest unused one first.
    std::list<InterfaceScene> m_scenes;
    // In the order of their beginning.
    std::vector<Hold> m_holds;
};

}

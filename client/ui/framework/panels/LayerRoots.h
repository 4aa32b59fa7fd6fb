#pragma once

#include "engine/life/Event.h"
#include "engine/ui/Canvas.h"

namespace Ombrin {

// Where panels stand: below "Canvas" of the first scene, each on the root of its layer.
class LayerRoots {
public:
    template <class T>
    using Ref = engine::Ref<T>;

    // What the configuration calls the layers. All others are those of pop-up panels.
    static constexpr int LAYER_MAIN = 0, LAYER_SPECIAL = 10, LAYER_CINEMA = 99, LAYER_TOP = 100, LAYER_Share = 899;

    Ref<engine::Canvas> UICanvas() const { return m_canvas; }
    // The root of them all.
    Ref<engine::Transform> Parent() const;
    // Made when it is missing; none for a layer that only content can bring.
    Ref<engine::Transform> GetUICanvas(int layer);

    // What pictures for others are made of.
    void ShowShareCanvas(bool active);
    void ShowMain(bool show);
    void ShowPop(bool show);
    // Whether they are meant to be seen.
    bool isShowMainRoot() const { return m_isShowMainRoot; }
    bool isShowPopRoot() const { return m_isShowPopRoot; }
    // The main interface is hidden by switching it off; otherwise it is moved away, and is back sooner.
    void enableActiveUIRoot(bool enable) { m_enableActiveUIRoot = enable; }

    // Whoever shows something that belongs to the main interface hears when that comes and goes.
    engine::Event<bool> mainRootShown;

protected:
    // False without "Canvas".
    bool FindRoots();
    // A cutscene's panels stand alone.
    void ShowCinema(bool isShown);
    // Something may have moved the roots.
    void CheckUIRootShow();

private:
    Ref<engine::Transform> FindRoot(const std::string& name, bool isMade);
    Ref<engine::Transform> PopRoot(int layer);
    void SetMainUIActive(bool active);
    bool IsSwitched() const;

    Ref<engine::Canvas> m_canvas;
    Ref<engine::Transform> m_main, m_pop, m_cinema, m_top, m_share;
    Ref<engine::Object> m_shareCanvas;
    std::map<int, Ref<engine::Transform>> m_popRoots;
    bool m_isShowMainRoot = true, m_isShowPopRoot = true;
    bool m_enableActiveUIRoot = true;
};

}

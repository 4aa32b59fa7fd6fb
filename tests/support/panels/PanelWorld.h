#pragma once

#include "client/ui/framework/panels/PanelCoreManager.h"
#include "tests/support/resources/PackageWorld.h"

// An interface with panels out of packages.
//
//     PanelWorld world;
//     world.Add("BagPanel", R"("children": [{"name": "Title", "components": [{"type": "engine.Text"}]}])");
//     world.Start(R"(panel_list { panel_info { name: "BagPanel" layer: 1 } })");
//     world.Show("BagPanel");
class PanelWorld {
public:
    PanelWorld();

    // Its object has a rectangle and these further members.
    void Add(const std::string& panel, const std::string& members = {});
    // With the text of the configuration "panel_config". Panels of it that nobody added are empty, but for "LostPanel",
    // which has no package.
    void Start(const std::string& config);
    // Opens or closes it, and waits until that is done.
    void Show(const std::string& panel, bool active = true, const std::string& opener = {});
    static void Step(int frames = 1, double seconds = 0.02) { PackageWorld::Step(frames, seconds); }

    PackageWorld packages;

private:
    ScratchFolder m_folder;
    std::set<std::string> m_panels;

public:
    Ombrin::PanelCoreManager& panels;
};

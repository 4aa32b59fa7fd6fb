#pragma once

#include "client/ui/game/scenes/OmbrinUISceneManager.h"
#include "tests/support/entities/EntityWorld.h"

// The stages behind panels, with a player who can stand there: in a robe (fashion 10) or a coat (fashion 11), with a
// sword (god weapon 5), wings (1), a mount (1) and a pet (3). There are the scenes "hall", "garden" and "lake", each
// for one figure, and "wardrobe". Panels are what the test says they are.
class StageWorld : public EntityWorld {
public:
    StageWorld();

    // As the panel core tells it.
    void Open(const std::string& panel, const std::string& scene);
    void Ready(const std::string& panel, const std::string& scene);
    void Close(const std::string& panel) { scenes.DropUISceneBg(panel); }
    // What scripts heard of complete panels since the last time.
    std::vector<std::string> TakeTold();
    // A scene with a component, and with these members besides.
    void WriteScene(const std::string& scene, const std::string& component, const std::string& members);
    Ombrin::UserEntity* AnnouncePlayer();

    Ombrin::OmbrinUISceneManager& scenes;
};

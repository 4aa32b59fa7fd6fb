#pragma once

#include "client/ui/game/figures/ModelPlace.h"
#include "client/ui/game/scenes/SceneGuest.h"

namespace Ombrin {

// Two who marry, side by side at "instance1" and "instance2", as the scene's own "Camera" sees them.
class UIMarrySceneBg : public engine::Component, public SceneGuest {
public:
    enum Partner { Player, Other };

    void AttachParentNode(const ModelPlace::Figure& figure, Partner index, const ModelPlace::Packages& miniResList) {
        m_places.Take(index, figure, miniResList);
    }
    void DestroyEntityObj() { m_places.Clear(); }

    void Created() override;
    void Destroyed() override { DestroyEntityObj(); }
    void PanelsClosed() override { DestroyEntityObj(); }

private:
    ModelPlaces m_places;
};

}

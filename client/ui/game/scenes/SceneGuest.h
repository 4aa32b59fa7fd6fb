#pragma once

namespace Ombrin {

// Something in a scene of the interface that is only there for panels: it goes when the last of them has closed.
struct SceneGuest {
    virtual ~SceneGuest() = default;
    virtual void PanelsClosed() = 0;
};

}

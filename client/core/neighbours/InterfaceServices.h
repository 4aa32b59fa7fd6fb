#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace Ombrin {

// The size of the picture and the review-server mode.
class InterfaceServices : public Neighbour<InterfaceServices> {
public:
    // The picture is drawn at this part of the screen's height, from a half to 1.
    virtual void SetScreenScale(float /*scale*/) {}

    virtual bool IsRovazeri() { return false; }
};

}

#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace Ombrin {

// The notice window and the review-server mode.
class InterfaceServices : public Neighbour<InterfaceServices> {
public:
    // Opens the notice window after a long touch.
    virtual void UpdateNoticeWindow(float /*frameTime*/) {}
    virtual void ClearNoticeClickTime() {}

    virtual bool IsRovazeri() { return false; }
    virtual void SetIsRovazeri(int /*gatewayId*/) {}
};

}

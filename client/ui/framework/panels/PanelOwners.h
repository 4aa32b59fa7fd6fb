#pragma once

#include "client/core/neighbours/Neighbour.h"
#include "engine/object/Object.h"

namespace Ombrin {

// What panels ask of the game interface, which stands above them.
class PanelOwners : public Neighbour<PanelOwners> {
public:
    // Client editions under review do without some panels, and without parts of others.
    virtual bool IsHiddenInReview(const std::string& /*panel*/) { return false; }
    virtual void RemovePartsForReview(const std::string& /*panel*/, engine::Object&) {}

    // The 3D scenes behind panels. A panel has one from its opening on, until it closes.
    virtual void LoadUISceneBg(const std::string& /*scene*/, const std::string& /*panel*/) {}
    virtual void DropUISceneBg(const std::string& /*panel*/) {}
};

}

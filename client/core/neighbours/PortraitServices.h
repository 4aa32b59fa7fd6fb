#pragma once

#include "client/core/neighbours/Neighbour.h"
#include "engine/life/Delegate.h"

namespace engine {
class Texture;
}

namespace Ombrin {

// The pictures that players take of themselves.
class PortraitServices : public Neighbour<PortraitServices> {
public:
    using Loaded = engine::Delegate<void(const engine::Ref<engine::Texture>&)>;

    // Fetches it first where that is needed.
    virtual void LoadCustomHead(std::int32_t /*roleId*/, const std::string& /*portraitId*/, const Loaded&) {}
    // One more, or one less, who shows it.
    virtual void AddRefCount(std::int32_t /*roleId*/, const std::string& /*portraitId*/) {}
    virtual void CutRefCount(std::int32_t /*roleId*/, const std::string& /*portraitId*/) {}
};

}

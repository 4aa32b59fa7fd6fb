#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace Ombrin {

enum class EFxResPreloadType { EFxResPreload_Always, EFxResPreload_External, EFxResPreload_Default };

// Effects.
class CharacterServices : public Neighbour<CharacterServices> {
public:
    virtual void PreloadFx(const std::string& /*key*/, EFxResPreloadType) {}
    virtual void RemovePreloadFx() {}
    virtual bool IsPreloadedFx(const std::string& /*key*/) { return false; }
    // What new effects show; none while each of them is told when it starts.
    virtual std::optional<int> FxTemplateLevel() { return {}; }
};

}

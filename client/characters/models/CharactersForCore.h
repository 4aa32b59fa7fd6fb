#pragma once

#include "client/core/neighbours/CharacterServices.h"

namespace Ombrin {

// What the core and the resources ask of effects.
class CharactersForCore : public CharacterServices {
public:
    void PreloadFx(const std::string& key, EFxResPreloadType type) override;
    void RemovePreloadFx() override;
    bool IsPreloadedFx(const std::string& key) override;
    std::optional<int> FxTemplateLevel() override;
};

}

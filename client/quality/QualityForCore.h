#pragma once

#include "client/characters/models/CharactersForCore.h"

namespace Ombrin {

// And what the core asks of the device's settings.
class QualityForCore final : public CharactersForCore {
public:
    void InitAdapter() override;
    AdapterFacts Adapter() override;
    void InitSystemSettings() override;
};

// What content can name of this folder.
void AddQualityTypes();

}

#pragma once

namespace engine {

// The component and data asset types of this folder.
void AddEffectTypes();

}

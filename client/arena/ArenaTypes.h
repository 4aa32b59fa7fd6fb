/*
 * Declares the single call that adds the arena's types to the engine's registry.
 */
#pragma once

namespace Vortak {

void AddArenaTypes();

}

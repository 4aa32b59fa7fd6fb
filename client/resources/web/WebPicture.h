#pragma once

#include "engine/graphics/Texture.h"

namespace Ombrin {

// Decodes a picture that a server sent, while the game goes on. None, with a line in the log, for one that is damaged
// or larger than 2048 by 2048.
void DecodeWebPicture(std::string bytes, std::string name,
                      std::function<void(const engine::Ref<engine::Texture2D>&)> done);

}

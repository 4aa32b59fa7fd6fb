#pragma once

namespace Ombrin {

// What content can name of figures.
void AddCharacterTypes();

}

#pragma once

namespace Ombrin {

// What content can name of how figures are shown.
void AddFigureTypes();

}

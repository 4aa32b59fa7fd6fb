#pragma once

namespace Ombrin {

// What content can name of sounds and films.
void AddMediaTypes();

}

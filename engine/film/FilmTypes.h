#pragma once

namespace engine {

// The component types of this folder.
void AddFilmTypes();

}

/*
 * Makes the film player known to the engine's type registry.
 */
#include "engine/film/FilmTypes.h"

#include "engine/film/VideoPlayer.h"

namespace engine {

void AddFilmTypes() {
    Types::Add<VideoPlayer>();
}

}

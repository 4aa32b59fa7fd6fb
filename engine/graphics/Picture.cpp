/*
 * Makes a picture of one colour; a negative side counts as 0 and leaves it empty.
 */
#include "engine/graphics/Picture.h"

namespace engine {

Picture::Picture(int pictureWidth, int pictureHeight, Colour8 colour)
    : width(std::max(pictureWidth, 0)), height(std::max(pictureHeight, 0)),
      pixels(static_cast<std::size_t>(width) * static_cast<std::size_t>(height), colour) {}

}

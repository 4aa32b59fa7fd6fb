#include "engine/graphics/Picture.h"

namespace engine {

Picture::Picture(int pictureWidth, int pictureHeight, Colour8 colour)
    : width(std::max(pictureWidth, 0)), height(std::max(pictureHeight, 0)),
      pixels(static_cast<std::size_t>(width) * static_cast<std::size_t>(height), colour) {}

Picture Picture::Halved() const {
    Picture half(std::max(width / 2, 1), std::max(height / 2, 1));
    for (int y = 0; y < half.height; ++y) {
        for (int x = 0; x < half.width; ++x) {
            const int left = std::min(2 * x, width - 1), right = std::min(2 * x + 1, width - 1);
            const int lower = std::min(2 * y, height - 1), upper = std::min(2 * y + 1, height - 1);
            const Colour8 four[] = {At(left, lower), At(right, lower), At(left, upper), At(right, upper)};
            const auto mean = [&](std::uint8_t Colour8::*channel) {
                int sum = 2;
                for (const Colour8& pixel : four)
                    sum += pixel.*channel;
                return static_cast<std::uint8_t>(sum / 4);
            };
            half.At(x, y) = {mean(&Colour8::r), mean(&Colour8::g), mean(&Colour8::b), mean(&Colour8::a)};
        }
    }
    return half;
}

}

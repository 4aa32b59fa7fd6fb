#pragma once

#include "engine/base/Colour.h"

namespace engine {

// Pixels in memory, row by row from the lower left corner.
struct Picture {
    int width = 0, height = 0;
    std::vector<Colour8> pixels;

    Picture() = default;
    Picture(int pictureWidth, int pictureHeight, Colour8 colour = {0, 0, 0, 0});

    Colour8& At(int x, int y) { return pixels[static_cast<std::size_t>(y * width + x)]; }
    Colour8 At(int x, int y) const { return pixels[static_cast<std::size_t>(y * width + x)]; }
    bool IsEmpty() const { return pixels.empty(); }

    friend bool operator==(const Picture&, const Picture&) = default;
};

// PNG and JPEG, told apart by their content. Damaged ones, and those with a longer side, give none and the reason. No
// graphics library takes more than 16384; a header that claims more is a trap.
std::optional<Picture> DecodePicture(std::string_view bytes, std::string* error = nullptr, int longestSide = 16384);
std::string EncodePng(const Picture& picture);
// Without the alpha channel. Quality 1 to 100.
std::string EncodeJpeg(const Picture& picture, int quality);

}

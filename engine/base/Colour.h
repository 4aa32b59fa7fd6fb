#pragma once

#include "engine/base/Math.h"

namespace engine {

struct Colour8;

// Four channels, 0 to 1 when all is well; lights may go above.
struct Colour {
    float r = 1, g = 1, b = 1, a = 1;

    operator Vector4() const { return {r, g, b, a}; }
    // Each channel clamped, times 255, halves to the even number.
    Colour8 To8() const;

    friend bool operator==(const Colour&, const Colour&) = default;
    friend Colour operator*(Colour x, Colour y) { return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a}; }
};

// As meshes and pictures store it, red first.
struct Colour8 {
    std::uint8_t r = 255, g = 255, b = 255, a = 255;

    operator Colour() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }
    friend bool operator==(const Colour8&, const Colour8&) = default;
};

Colour Lerp(Colour from, Colour to, float part);
// Equal when the squared distance of all channels is below 1e-10.
bool AreEqual(Colour a, Colour b);
// "#RRGGBB", "#RRGGBBAA" and the names of common colours; none when the text is neither.
std::optional<Colour> ParseColour(std::string_view text);

}

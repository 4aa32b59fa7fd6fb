/*
 * Computes points on a flight: a straight line, with a parabola or sine waves laid over it. From
 * part 1 on the result is exactly the target.
 */
#include "client/entities/combat/FlightPaths.h"

#include "client/core/utilities/CommonUtilities.h"

namespace Ombrin::FlightPaths {

Vector3 Line(Vector3 from, Vector3 to, float part) {
    return part >= 1 ? to : from + (to - from) * part;
}

Vector3 Parabola(Vector3 from, Vector3 to, float height, float part) {
    if (part >= 1)
        return to;
    // The factor 4 makes the peak equal `height`: half way 4 * 0.5 * 0.5 is 1, at a quarter it is
    // 0.75.
    return Line(from, to, part) + Vector3(0, 4 * height * part * (1 - part), 0);
}

Wave Wave::Random() {
    const auto between = [](float from, float to) { return from + (to - from) * ExtensionMethods::Random01(); };
    Wave wave;
    wave.halfWaves = ExtensionMethods::RandomInt(5) < 4 ? 1 : 2;
    wave.height = between(0.5f, 1);
    wave.heightShift = ExtensionMethods::RandomInt(2);
    wave.side = between(1, 4);
    wave.sideShift = ExtensionMethods::RandomInt(2);
    return wave;
}

Vector3 Along(const Wave& wave, Vector3 from, Vector3 to, float part) {
    const Vector3 line = Line(from, to, part);
    const Vector3 side = engine::Cross(to - from, engine::Up);
    // A vertical flight, or one without length, has no sideways direction to normalise.
    if (part >= 1 || engine::SquaredLength(side) == 0)
        return line;
    const float size = engine::Distance(from, to) / 10;
    const auto swing = [&](int shift) {
        // Whole half waves and shifts make the sine 0 at both ends, so the flight starts and ends
        // on the line; a shift of 1 swaps the side.
        return std::sin((static_cast<float>(wave.halfWaves) * part + static_cast<float>(shift)) * engine::Pi);
    };
    const Vector3 aside = engine::Normalized(side) * (size * wave.side * swing(wave.sideShift));
    return line + Vector3(aside.x, size * wave.height * swing(wave.heightShift), aside.z);
}

}

#pragma once

#include "engine/base/Math.h"

// The ways of things that fly from one to another. A part of 0 is the start, 1 the target.
namespace Ombrin::FlightPaths {

using engine::Vector3;

Vector3 Line(Vector3 from, Vector3 to, float part);
// As high as `height` in the middle.
Vector3 Parabola(Vector3 from, Vector3 to, float height, float part);

// One or two half waves, to the side and in height.
struct Wave {
    // Differs from flight to flight.
    static Wave Random();

    int halfWaves = 2;
    float side = 4, height = 4;
    // Half waves by which they begin shifted.
    int sideShift = 2, heightShift = 1;
};
Vector3 Along(const Wave& wave, Vector3 from, Vector3 to, float part);

}

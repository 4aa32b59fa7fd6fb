#pragma once

#include "engine/base/Between.h"
#include "engine/base/Gradient.h"
#include "engine/object/Fields.h"

namespace engine {

// Many at once.
struct Burst {
    // In seconds from the beginning of a round.
    float time = 0;
    Between count = 10;

    static void Fields(FieldList& fields);
};

// Where particles begin, and which way they fly. What has a direction points along the object's way up.
struct EmitterShape {
    enum class Kind { Cone, Sphere, HalfSphere, Circle, Box };

    Kind kind = Kind::Cone;
    float radius = 0.5f;
    // To how many degrees a cone opens to each side.
    float angle = 25;
    // Of a box.
    Vector3 size{1};
    // 0: only from the surface or the edge; 1: from everywhere inside.
    float depth = 1;

    static void Fields(FieldList& fields);
};

// A picture that holds several, read from the upper left in rows.
struct PictureSheet {
    int columns = 1, rows = 1;
    // How often all of them are shown in a life. At 0 a particle keeps the one that it began with.
    float rounds = 1;
    bool beginsAnywhere = false;

    int Count() const { return std::max(columns, 1) * std::max(rows, 1); }
    static void Fields(FieldList& fields);
};

// What a particle system does. Lengths and speeds grow with the object's scale.
struct ParticlePlan {
    // Seconds of one round, and whether another follows.
    float duration = 5;
    bool loops = true;
    // Looks as if a round were over already: for what was always there, mist and pollen.
    bool beginsFull = false;
    // There are never more than these.
    int most = 1000;

    // Of a new particle: seconds, units a second, units across, degrees, degrees a second.
    Between lifetime = 5, speed = 5, size = 1, turn = 0, spin = 0;
    Colour colour{};
    // A second.
    float rate = 10;
    std::vector<Burst> bursts;
    EmitterShape shape;

    // Times the earth's pull; below 0 it rises.
    float gravity = 0;
    // The part of its speed that it loses in a second, more or less.
    float drag = 0;
    // How fast moving air carries it about, and how far its eddies lie apart.
    float drift = 0;
    float driftSize = 2;
    // Else the particles move along with the object.
    bool usesWorldSpace = false;

    // Factors from its birth, at 0, to its end, at 1. Without keys nothing changes.
    Curve sizeOverLife;
    Gradient colourOverLife;
    PictureSheet sheet;

    static void Fields(FieldList& fields);
};

}

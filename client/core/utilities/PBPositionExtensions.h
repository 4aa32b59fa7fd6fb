/*
 * Copies coordinates between engine vectors and protocol records, and writes vectors as texts with
 * a fixed number of decimals.
 */
#pragma once

#include "engine/base/Format.h"
#include "engine/base/Math.h"

namespace Ombrin {

// Places as the protocol's records have them, and as texts.
class PBPositionExtensions {
    using Vector3 = engine::Vector3;

public:
    // Works with any record that has set_x, set_y and set_z; other fields of it stay untouched.
    template <class Position>
    static void FromVector3(Position& position, Vector3 vec) {
        position.set_x(vec.x);
        position.set_y(vec.y);
        position.set_z(vec.z);
    }
    template <class Position>
    static Vector3 ToVector3(const Position& position) {
        return {position.x(), position.y(), position.z()};
    }

    // Four decimals, where ToStringEx2 writes two: an x of 1.5 reads "1.5000" here and "1.50"
    // there.
    static std::string ToStringEx(Vector3 vec) {
        return engine::Format("({0:0.0000}, {1:0.0000}, {2:0.0000})", vec.x, vec.y, vec.z);
    }
    static std::string ToStringEx2(Vector3 vec) {
        return engine::Format("({0:0.00}, {1:0.00}, {2:0.00})", vec.x, vec.y, vec.z);
    }
};

}

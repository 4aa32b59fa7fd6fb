#pragma once

#include "engine/base/Colour.h"

namespace Ombrin {

// Numbers and distances on the ground.
class MathfUtils {
    using Vector3 = engine::Vector3;

public:
    static constexpr float EPSILON = 1e-6f;
    static constexpr float C_FLOAT_MIN_VALUE = 1e-4f;
    static constexpr float PI = 3.1415927f;
    static constexpr float TWO_PI = 6.2831855f;
    static constexpr float HALF_PI = 1.5707964f;
    static constexpr float ONE_HALF_PI = 4.712389f;
    static constexpr float PI_ANGLE = 180;
    static constexpr float TWO_PI_ANGLE = 360;
    static constexpr float HALF_PI_ANGLE = 90;
    static constexpr float ONE_HALF_PI_ANGLE = 270;

    // From a fixed round of 120 values, which begins anywhere.
    static int RandomInt(int range);
    // The lower bound is looked at first.
    template <class T>
    static T Clamp(T sou, T min, T max) {
        return sou < min ? min : sou > max ? max : sou;
    }

    // The larger difference and 0.42 of the smaller one.
    static float fastApproxDistance(float p1x, float p1y, float p2x, float p2y);
    static float fastApproxDeltaDistance(float deltax, float deltay);
    // These ignore the height: the larger difference, and the distance.
    static float GetDistanceEx(Vector3 pos1, Vector3 pos2);
    static float GetDistance(Vector3 pos1, Vector3 pos2);

    static bool Approximately(float a, float b);
    static bool IsXZEqual(Vector3 pos1, Vector3 pos2);
    static bool IsEqualEx(Vector3 pos1, Vector3 pos2);
};

// The same, with directions, texts and the height of the ground.
class Utils : public MathfUtils {
    using Vector3 = engine::Vector3;

public:
    static bool Vector3Equal(Vector3 src, Vector3 dest);
    static bool Vector3EqualRejectY(Vector3 src, Vector3 dest);
    static bool floatEqual(float src, float dest);

    // (cos r, 0, sin r), and back to an angle from 0 to below 2 pi.
    static Vector3 RadianToVector3(float radian);
    static float Vector3ToAngle(Vector3 v);

    // "[1, 2, 3]"; zero when the text is nothing of the kind.
    static Vector3 Str2Vec3(std::string_view message);
    // White for no text, transparent black for one that is no colour.
    static engine::Colour8 str2Color(std::string_view message);

    // The height just above the ground at that place; the place's own height where there is no ground.
    static float ComputePosHeight(Vector3 pos);
    // `tag` becomes that of the object which is the ground, or empty.
    static float ComputePosHeight(Vector3 pos, std::string& tag);
    // The place's own height, too, when the ground lies more than `deltaHeight` below it.
    static float ComputePosHeight(Vector3 pos, float deltaHeight, std::string& tag);
    // From far above, and through buildings.
    static float ComputeSpecialNPCPosHeight(Vector3 pos);
    // Water is ground.
    static float ComputeFlyGroundHeight(Vector3 pos);
    // The height of the ceiling for flying; 0 where there is none.
    static float GetRayCastPoint2Fly(Vector3 pos);
};

// The second half of Utils under another name.
class MathGUtils : private Utils {
public:
    using Utils::floatEqual;
    using Utils::RadianToVector3;
    using Utils::str2Color;
    using Utils::Vector3Equal;
    using Utils::Vector3EqualRejectY;
    using Utils::Vector3ToAngle;

    static engine::Vector3 str2Vector3(std::string_view message) { return Str2Vec3(message); }
    static float ComputePosHeight(engine::Vector3 pos, std::string& tag) { return Utils::ComputePosHeight(pos, tag); }
    // A hundredth above the ground, not a thousandth.
    static float ComputePosHeight(engine::Vector3 pos);
    // `layer` becomes that of the ground, or the terrain's. Looks down from just above the place.
    static float ComputeFlyGroundHeight(engine::Vector3 pos, int& layer);
};

}

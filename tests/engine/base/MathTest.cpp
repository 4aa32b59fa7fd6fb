#include <gtest/gtest.h>

#include "engine/base/Colour.h"
#include "engine/base/Curve.h"

using namespace engine;

TEST(Math, YawTurnsForwardToTheRightAndPitchLooksDown) {
    EXPECT_TRUE(AreEqual(Euler(0, 90, 0) * Forward, Right));
    EXPECT_TRUE(AreEqual(Euler(90, 0, 0) * Forward, -Up));
    EXPECT_TRUE(AreEqual(Euler(0, 0, 90) * Right, Up));
    EXPECT_TRUE(AreEqual(LookRotation(Right), Euler(0, 90, 0)));
}

TEST(Math, EulerAnglesAreReadBackBetween0And360) {
    for (const Vector3 angles :
         {Vector3(0), Vector3(30, 200, 10), Vector3(330, 45, 350), Vector3(90, 40, 0), Vector3(0, 180, 0)}) {
        const Vector3 read = EulerAngles(Euler(angles));
        EXPECT_LT(Distance(read, angles), 0.05f) << angles.x << " " << angles.y << " " << angles.z;
    }
}

TEST(Math, CameraSpaceLooksAlongMinusZ) {
    const Matrix4 view = ViewMatrix({1, 2, 3}, Euler(0, 90, 0));
    EXPECT_TRUE(AreEqual(TransformPoint(view, {6, 2, 3}), Vector3(0, 0, -5)));
    EXPECT_TRUE(AreEqual(TransformPoint(view, {1, 4, 3}), Vector3(0, 2, 0)));
    EXPECT_TRUE(AreEqual(TransformPoint(view, {1, 2, 2}), Vector3(1, 0, 0)));
}

TEST(Math, ShortVectorsNormaliseToZero) {
    EXPECT_EQ(Normalized(Vector3(1e-5f, 0, 0)), Vector3(0));
    EXPECT_EQ(Normalized(Vector3(2e-5f, 0, 0)), Right);
    EXPECT_EQ(LookRotation(Vector3(0)), NoRotation);
}

TEST(Colour, RoundsHalvesToTheEvenNumber) {
    EXPECT_EQ((Colour{0.5f, 2, -1, 1}.To8()), (Colour8{128, 255, 0, 255}));
    EXPECT_EQ(ParseColour("#FF000080")->To8(), (Colour8{255, 0, 0, 128}));
    EXPECT_FALSE(ParseColour("FF0000"));
    EXPECT_FALSE(ParseColour("#FF00GG"));
}

TEST(Curve, HoldsLoopsAndSteps) {
    EXPECT_FLOAT_EQ(Curve::Line(0, 0, 2, 4).At(0.5f), 1);
    EXPECT_FLOAT_EQ(Curve::Line(0, 0, 2, 4).At(9), 4);
    EXPECT_FLOAT_EQ(Curve(Curve::Line(0, 0, 2, 4).Keys(), Curve::Wrap::Loop).At(2.5f), 1);
    EXPECT_FLOAT_EQ(Curve({{0, 1, 0, INFINITY}, {1, 5, 0, 0}}).At(0.99f), 1);
    EXPECT_FLOAT_EQ(Curve().At(1), 0);
}

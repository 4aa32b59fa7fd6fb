/*
 * Checks the reading of recorded motion, its conversion into an animation clip, and the posing and
 * drawing of a body from points. Recording builds the bytes piece by piece, so a test can write
 * exactly the keys, tags or damage it needs. ReadMotion turns them into turns and positions for
 * each bone, and ReadDongbuClip makes curves from the same bytes.
 */
#include <gtest/gtest.h>

#include "client/characters/mocap/BodyRot.h"
#include "client/characters/mocap/BodyShow.h"
#include "client/characters/mocap/DongbuClip.h"
#include "client/characters/mocap/MotionFile.h"
#include "engine/base/Service.h"
#include "tests/support/motion/Recording.h"

namespace Ombrin {

using engine::Quaternion;
using engine::Vector3;

TEST(MotionTest, FramesBetweenKeysAreFilledIn) {
    const Motion motion = ReadMotion(Recording::Whole().Bytes());
    const std::vector<Quaternion>& turns = motion.bones.at(2).rotations;
    ASSERT_EQ(turns.size(), 6u);
    const float degrees[] = {0, 45, 90, 118, 152, 180};
    for (std::size_t i = 0; i < turns.size(); ++i)
        EXPECT_NEAR(engine::AngleBetween(turns[i], engine::NoRotation), degrees[i], 4) << i;
    // A position that does not change is kept as a single entry, not once for each of the six
    // frames.
    EXPECT_EQ(motion.bones[2].positions, std::vector{Vector3(0, 2, 0)});

    Recording walk;
    // There are no turns and two position keys, at frames 0 and 2. Frame 1 lies halfway, so z goes
    // 0, 2, 4.
    walk.Header(30, 0, 1).Bone("hip", -1, -1).Number(0).Number(2).Add(std::uint16_t{0}).Add(std::uint16_t{2});
    walk.Add(Vector3(0, 1, 0)).Add(Vector3(0, 1, 4));
    EXPECT_EQ(ReadMotion(walk.Bytes()).bones[0].positions,
              (std::vector{Vector3(0, 1, 0), Vector3(0, 1, 2), Vector3(0, 1, 4)}));
}

// Parts are stored in ten-thousandths and the one left out follows from length 1: 7071 gives
// 0.7071, and the rest is the root of 1 - 0.5, again 0.7071. Stored parts that are too long, such
// as 20000, must still give a turn of length 1.
TEST(MotionTest, TurnsAreThreePartsOfFour) {
    const struct {
        int tag;
        std::vector<int> stored;
        Quaternion turn;
    } rows[] = {
        {5, {}, {0, 0, 1, 0}},
        {1, {0, 0, 0}, {0, 0, 1, 0}},
        {0, {0, 7071, 0}, {0, 0.7071f, 0, 0.7071f}},
        {9, {0, 7071, 0}, {0.7071f, 0, 0.7071f, 0}},
        {2, {20000, 0, 0}, {0, 1, 0, 0}},
    };
    for (const auto& row : rows) {
        Recording file;
        file.Header(30, -1, 1).Bone("bone", -1, -1).Number(1).Add(static_cast<std::uint8_t>(row.tag));
        for (const int part : row.stored)
            file.Add(static_cast<std::int16_t>(part));
        const Quaternion turn = ReadMotion(file.Number(0).Bytes()).bones[0].rotations.at(0);
        for (int part = 0; part < 4; ++part)
            EXPECT_NEAR(turn[part], row.turn[part], 0.001) << row.tag << " part " << part;
    }
}

TEST(MotionTest, AClipBeginsAtTheBody) {
    const auto clip = ReadDongbuClip("dance", Recording::Whole().Bytes());
    ASSERT_TRUE(clip);
    EXPECT_EQ(clip->Name(), "dance");
    // Six frames have five steps between them, at 30 a second.
    EXPECT_NEAR(clip->Length(), 5 / 30.0f, 0.0001);
    ASSERT_EQ(clip->Curves().size(), 4u) << "a place that stays is the figure's own";
    EXPECT_EQ(clip->Curves()[0].path, "root/thigh");
    EXPECT_EQ(clip->Curves()[0].property, "localRotation.x");
    engine::EndServices();
}

TEST(MotionTest, DamagedRecordingsAreRefused) {
    const std::string whole = Recording::Whole().Bytes();
    // Cuts the recording at every length short of the whole, so each read must check that enough
    // bytes are left.
    for (std::size_t length = 0; length < whole.size(); ++length)
        EXPECT_THROW(ReadMotion(whole.substr(0, length)), std::runtime_error) << length;

    const auto refuse = [](const Recording& file) { EXPECT_THROW(ReadMotion(file.Bytes()), std::runtime_error); };
    refuse(Recording().Header(0, -1, 0));
    refuse(Recording().Header(std::numeric_limits<float>::quiet_NaN(), -1, 0));
    refuse(Recording().Header(30, -1, 1 << 30));
    refuse(Recording().Header(30, -1, 1).Bone("bone", 1, -1).Still());
    // Each bone names the other as its parent, a ring that would never reach a root.
    refuse(Recording().Header(30, -1, 2).Bone("a", 1, -1).Still().Bone("b", 0, -1).Still());
    refuse(Recording().Number(0x20199BA1).Number(2));
    // Few bytes that stand for very many frames.
    Recording endless;
    endless.Header(30, 0, 1).Bone("bone", -1, -1).Number(400);
    // The frame numbers swing between 0 and 65535, so 399 gaps filled frame by frame would make
    // about 26 million turns out of little more than a kilobyte.
    for (int i = 0; i < 400; ++i)
        endless.Add(static_cast<std::uint16_t>(i % 2 ? 65535 : 0));
    for (int i = 0; i < 400; ++i)
        endless.Add(std::uint8_t{7});
    refuse(endless.Number(0));
    // One long bone makes all that move as long.
    Recording crowd;
    crowd.Header(30, 0, 101);
    // Each bone hangs on the one before, so the parents are in order and only the size is at
    // fault. Bone 0 reaches frame 65535, and 101 bones of 65536 frames make over 6 million turns.
    for (int bone = 0; bone < 101; ++bone) {
        crowd.Bone("bone", bone - 1, -1).Number(2).Add(std::uint16_t{0});
        crowd.Add(static_cast<std::uint16_t>(bone == 0 ? 65535 : 1))
            .Add(std::uint8_t{7})
            .Add(std::uint8_t{7})
            .Number(0);
    }
    refuse(crowd);
    engine::EndServices();
}

TEST(MotionTest, ABodyThatStandsStraightIsNotTurned) {
    std::array<Vector3, AIC::total_cnt> points{};
    points[AIC::neck] = {0, 1.5f, 0};
    points[AIC::sho_r] = {0.2f, 1.45f, 0};
    points[AIC::sho_l] = {-0.2f, 1.45f, 0};
    points[AIC::hip_r] = {0.1f, 1, 0};
    points[AIC::hip_l] = {-0.1f, 1, 0};
    points[AIC::elb_r] = {0.2f, 1.1f, 0};
    const BodyRot pose(points);
    // The absolute values accept an axis that points the opposite way; only a tilt away from it
    // fails.
    EXPECT_NEAR(std::abs((pose.chest_rot * engine::Up).y), 1, 0.001);
    EXPECT_NEAR(std::abs((pose.chest_rot * engine::Forward).z), 1, 0.001);
}

TEST(MotionTest, BarsReachFromBallToBall) {
    const engine::Ref<engine::Object> ball = engine::Object::Create("ball");
    const BodyShow body(*ball, {1, 1, 1, 1}, {}, "body", 0.5f, AIC::total_cnt);
    const engine::Transform& shoulder = *body.Balls()[AIC::sho_r];
    body.Balls()[AIC::elb_r]->SetPosition({0, -2, 0});
    // The bar follows only in this call, so the elbow is moved first. From 0 down to -2 the middle
    // is at -1 and the length, along the bar's own x axis, is 2.
    body.UpdateConnects(0.1f);
    ASSERT_EQ(shoulder.ChildCount(), 1u);
    const engine::Transform& bar = shoulder.Child(0);
    EXPECT_EQ(bar.GetObject().Name(), "sho_r_to_elb_r");
    EXPECT_NEAR(bar.Position().y, -1, 0.001);
    EXPECT_NEAR(bar.WorldScale().x, 2, 0.001);
    EXPECT_NEAR(std::abs(bar.Right().y), 1, 0.001);
    engine::EndServices();
}

}

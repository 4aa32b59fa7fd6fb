/*
 * Holds two numberings of a body and what ties them together: BIP for the bones of recordings, AIC
 * for tracked points. In both, the enum value is the index into the table beside it, Bones or
 * Points. B2A leads from a bone to its point, and connects lists the pairs of points that BodyShow
 * joins by bars. The functions at the end convert two lengths between the kinds of body.
 */
#pragma once

#include "engine/base/Colour.h"

namespace Ombrin {

// The bones of a standard body, as recordings number them.
struct BIP {
    // Motion::Bone::bipId comes from a recording and is compared with these values, so in another
    // order DongbuClip would look for the wrong bones.
    enum EP {
        root,
        pelvis,
        spine,
        spine1,
        spine2,
        neck,
        head,
        l_clavicle,
        l_upper_arm,
        l_fore_arm,
        l_hand,
        r_clavicle,
        r_upper_arm,
        r_fore_arm,
        r_hand,
        l_thigh,
        l_calf,
        l_foot,
        l_toe0,
        r_thigh,
        r_calf,
        r_foot,
        r_toe0,
        bip_num,
    };
    struct Bone {
        const char* name;
        const char* desc;
        // Index in Bones of the bone above, -1 for the root. It differs from PID in four rows: 4
        // against 5 for the collar bones, 1 against 2 for the thighs.
        int PID_normal;
        // Where the collar bones hang on the neck, and the thighs on the spine.
        int PID;
        // The tracked point that stands for it, an AIC::EP.
        int B2A;
    };
    // The rows follow EP. Row 9, l_fore_arm, hangs on 8, l_upper_arm, and its B2A of 4 is
    // AIC::elb_l. By either parent number a parent's row comes before its children, so a single
    // pass from the top meets parents first.
    static constexpr Bone Bones[bip_num] = {
        {"root", "Biped Root", -1, -1, -1},
        {"pelvis", "Pelvis", 0, 0, 20},
        {"spine", "Spine", 1, 1, 25},
        {"spine1", "Spine1", 2, 2, 15},
        {"spine2", "Spine2", 3, 3, 14},
        {"neck", "Neck", 4, 4, 21},
        {"head", "Head", 5, 5, 22},
        {"l_clavicle", "Left Clavicle", 4, 5, 23},
        {"l_upper_arm", "Left UpperArm", 7, 7, 3},
        {"l_fore_arm", "Left Forearm", 8, 8, 4},
        {"l_hand", "Left Hand", 9, 9, 5},
        {"r_clavicle", "Right Clavicle", 4, 5, 24},
        {"r_upper_arm", "Right UpperArm", 11, 11, 0},
        {"r_fore_arm", "Right Forearm", 12, 12, 1},
        {"r_hand", "Right Hand", 13, 13, 2},
        {"l_thigh", "Left Thigh", 1, 2, 9},
        {"l_calf", "Left Calf", 15, 15, 10},
        {"l_foot", "Left Foot", 16, 16, 11},
        {"l_toe0", "Left Toe0", 17, 17, 17},
        {"r_thigh", "Right Thigh", 1, 2, 6},
        {"r_calf", "Right Calf", 19, 19, 7},
        {"r_foot", "Right Foot", 20, 20, 8},
        {"r_toe0", "Right Toe0", 21, 21, 16},
    };
    static constexpr float spine_r = 0.4f;
};

// The points of a body that a camera follows, and the lines between them.
struct AIC {
    // Bones holds these values as bare numbers and BodyShow uses them as places in its list of
    // balls, so an entry put in between shifts both. No bone refers to head, neck, heel_l or
    // heel_r.
    enum EP {
        sho_r,
        elb_r,
        wri_r,
        sho_l,
        elb_l,
        wri_l,
        hip_r,
        kne_r,
        ank_r,
        hip_l,
        kne_l,
        ank_l,
        head,
        neck,
        sp2,
        sp1,
        toe_r,
        toe_l,
        heel_l,
        heel_r,
        sim_bip_pelvis,
        sim_bip_neck,
        sim_bip_head,
        sim_bip_cla_l,
        sim_bip_cla_r,
        sim_bip_spine,
        total_cnt,
    };
    struct Point {
        // Becomes the name of the ball, and with a second one that of a bar, as in
        // "neck_to_sho_r".
        const char* name;
        engine::Colour part_color;
    };
    static constexpr Point Points[total_cnt] = {
        {"sho_r", {1, 0.6f, 0, 1}},
        {"elb_r", {1, 1, 0, 1}},
        {"wri_r", {0.6f, 1, 0, 1}},
        {"sho_l", {0.4f, 0, 1, 1}},
        {"elb_l", {0, 0, 0.6f, 1}},
        {"wri_l", {0.4f, 0, 0.6f, 1}},
        {"hip_r", {1, 0.6f, 0.2f, 1}},
        {"kne_r", {1, 1, 0.2f, 1}},
        {"ank_r", {0.6f, 1, 0.2f, 1}},
        {"hip_l", {0.4f, 0.2f, 1, 1}},
        {"kne_l", {0, 0.2f, 0.6f, 1}},
        {"ank_l", {0.4f, 0.2f, 0.6f, 1}},
        {"head", {1, 0, 1, 1}},
        {"neck", {0.7f, 0, 0.7f, 1}},
        {"sp2", {0, 0, 0, 1}},
        {"sp1", {1, 1, 1, 1}},
        {"toe_r", {0.5f, 0.5f, 0.5f, 1}},
        {"toe_l", {0.8f, 0.8f, 0.8f, 1}},
        {"heel_l", {0.5f, 0.5f, 0.5f, 1}},
        {"heel_r", {0.8f, 0.8f, 0.8f, 1}},
        {"sim_bip_pelvis", {0, 1, 1, 1}},
        {"sim_bip_neck", {0, 1, 1, 1}},
        {"sim_bip_head", {0, 1, 1, 1}},
        {"sim_bip_cla_l", {0, 1, 1, 1}},
        {"sim_bip_cla_r", {0, 1, 1, 1}},
        {"sim_bip_spine", {0, 1, 1, 1}},
    };

    // The first sixteen are the body itself, the next six its feet; the last follow the standard body.
    static constexpr int connects_cnt = 16;
    // The first point of a pair carries the bar as its child. BodyShow runs through all 28 pairs,
    // not just the first connects_cnt.
    static constexpr std::pair<EP, EP> connects[] = {
        {neck, sho_r},
        {sho_r, elb_r},
        {elb_r, wri_r},
        {neck, sho_l},
        {sho_l, elb_l},
        {elb_l, wri_l},
        {sim_bip_pelvis, hip_r},
        {hip_r, kne_r},
        {kne_r, ank_r},
        {sim_bip_pelvis, hip_l},
        {hip_l, kne_l},
        {kne_l, ank_l},
        {head, neck},
        {neck, sp2},
        {sp2, sp1},
        {sp1, sim_bip_pelvis},
        {ank_r, toe_r},
        {ank_r, heel_r},
        {heel_r, toe_r},
        {ank_l, toe_l},
        {ank_l, heel_l},
        {heel_l, toe_l},
        {sim_bip_head, sim_bip_neck},
        {sim_bip_neck, sp2},
        {sim_bip_neck, sim_bip_cla_r},
        {sim_bip_cla_r, sho_r},
        {sim_bip_neck, sim_bip_cla_l},
        {sim_bip_cla_l, sho_l},
    };

    // The lengths of spine, and of neck and head, differ between the two kinds of body.
    static constexpr float SpineBelowNeck = 0.99f;
    static constexpr float NeckOfHead = 0.3f;
    // An aic length of 0.5 gives 0.495, and GetAICSpineLen divides by the same factor to lead back
    // to 0.5.
    static constexpr float GetBipSpineLen(float aic) { return SpineBelowNeck * aic; }
    static constexpr float GetAICSpineLen(float bip) { return bip / SpineBelowNeck; }
    // Here 0.2 becomes 0.06, and GetAICNeckHeadLen turns 0.06 into 0.2 again.
    static constexpr float GetBipNeckHeadLen(float aic) { return NeckOfHead * aic; }
    static constexpr float GetAICNeckHeadLen(float bip) { return bip / NeckOfHead; }
};

}

/*
 * Lets a chain of bones swing behind its root. Begin lists the bones as joints, parents before
 * children. Late in each frame the bones go back to rest to find where each joint wants to be, the
 * joints are moved along and stepped as points, and TurnBones turns the bones towards them. The
 * order matters: wanted places read after the turning would contain the swing itself.
 */
#include "engine/skin/SpringBone.h"

#include <cmath>

#include "engine/frame/Clock.h"

namespace engine {

namespace {

// A frame of 0.04 s takes 3 steps. One of 0.2 s would need 12 but gets 8 of 1/60 s, and the
// remaining time is dropped.
constexpr float LongestStep = 1.0f / 60;
constexpr int MostSteps = 8;
// Further than that in one frame it was put somewhere else, and takes its hair along.
constexpr float LongestMove = 2;

}

void SpringBone::Begin() {
    m_joints.clear();
    // Goes depth first, so a parent's index is always lower than its child's; Step and TurnBones
    // depend on that.
    const auto add = [this](const auto& self, Transform& bone, int parent) -> void {
        const int index = static_cast<int>(m_joints.size());
        const Quaternion rest = bone.LocalRotation();
        const Vector3 place = bone.Position();
        m_joints.push_back({bone, parent, rest, rest, Vector3(0), place});
        for (int i = 0; i < bone.ChildCount(); ++i)
            self(self, bone.Child(i), index);
        if (bone.ChildCount() > 0 || parent < 0)
            return;
        // The last bone has no child to point at, so it gets a joint beyond itself, as far as it
        // is from its parent. With the parent at height 0 and the bone at -1, the end is at -2. It
        // shares the bone and differs by onBone.
        const Vector3 end = 2.0f * place - m_joints[static_cast<std::size_t>(parent)].place;
        m_joints.push_back({bone, index, rest, rest, bone.ToLocal(end), end});
    };
    add(add, GetTransform(), -1);
    m_rotation = GetTransform().Rotation();
}

void SpringBone::LateInFrame() {
    // A destroyed bone makes the whole list start anew.
    const bool isWhole = std::ranges::all_of(m_joints, [](const Joint& joint) { return joint.bone != nullptr; });
    if (m_joints.empty() || !isWhole)
        Begin();
    for (Joint& joint : m_joints) {
        // Else an animation has put it somewhere.
        if (joint.bone->LocalRotation() != joint.turned)
            joint.rest = joint.bone->LocalRotation();
        // Takes off the turn of the last frame, so that swings do not pile up.
        joint.bone->SetLocalRotation(joint.rest);
    }
    for (Joint& joint : m_joints)
        joint.wanted = joint.bone->ToWorld(joint.onBone);
    TakeAlong();
    const float seconds = Clock::FrameTime();
    const int steps = std::clamp(static_cast<int>(std::ceil(seconds / LongestStep)), 1, MostSteps);
    // With no time passed there is no step, which also avoids dividing by zero in Step; the bones
    // are still turned to where the joints are.
    for (int i = 0; i < steps && seconds > 0; ++i)
        Step(std::min(seconds / static_cast<float>(steps), LongestStep));
    TurnBones();
}

void SpringBone::TakeAlong() {
    const Vector3 from = m_joints.front().place, to = m_joints.front().wanted;
    const Quaternion rotation = GetTransform().Rotation();
    // How far the root has turned since the last frame. It is measured with the root at rest, so
    // its own swing does not count.
    const Quaternion turn = rotation * Inverse(std::exchange(m_rotation, rotation));
    const float missed = Distance(from, to) > LongestMove ? 0 : lag;
    for (Joint& joint : m_joints) {
        // A lag of 0 carries the joints along fully, and 1 leaves them behind. With 0.25, a root
        // that moves by 1 takes them along by 0.75.
        joint.place = Lerp(to + turn * (joint.place - from), joint.place, missed);
        joint.velocity = turn * joint.velocity;
    }
}

void SpringBone::Step(float seconds) {
    for (Joint& joint : m_joints) {
        if (joint.parent < 0) {
            // The root is held; the rest of the chain hangs on it.
            joint.place = joint.wanted;
            continue;
        }
        const Joint& parent = m_joints[static_cast<std::size_t>(joint.parent)];
        // Worked out for the end of the step, which keeps every stiffness steady.
        const Vector3 pull = (joint.wanted - joint.place) * stiffness - Up * gravity;
        // The divisor comes from taking damping and spring pull at the new velocity rather than
        // the old one.
        joint.velocity = (joint.velocity + pull * seconds) / (1 + damping * seconds + stiffness * seconds * seconds);
        const Vector3 before = joint.place;
        // The parent was moved earlier in this loop, so the child keeps its length to the parent's
        // new place.
        joint.place = parent.place + Allowed(joint.place + joint.velocity * seconds - parent.place, joint, parent);
        // Taken from the way really gone, so speed that the length, the angle or a wall stopped
        // does not build up.
        joint.velocity = (joint.place - before) / seconds;
    }
}

// As long as the bone, not too far aside, and before every wall.
Vector3 SpringBone::Allowed(Vector3 way, const Joint& joint, const Joint& parent) const {
    const Vector3 rest = joint.wanted - parent.wanted;
    const float length = Length(rest), aside = AngleBetween(rest, way);
    if (length < SmallestLength || Length(way) < SmallestLength)
        return rest;
    // Turns back only as far as needed: at 60 degrees aside with 30 allowed, the direction goes
    // half the way from rest.
    Vector3 direction = Slerp(rest / length, Normalized(way), aside > widest ? widest / aside : 1);
    for (const Ref<Transform>& wall : walls) {
        if (!wall)
            continue;
        const Vector3 out = wall->Forward();
        // The smallest part of the direction that must point out of the wall. A wall 0.5 behind
        // the parent gives -0.5 for a bone of length 1. The cap at 1 keeps the root below real
        // when the wall is out of reach; the bone then points straight out.
        const float least = std::min(Dot(wall->Position() - parent.place, out) / length, 1.0f);
        if (Dot(direction, out) < least)
            direction = Normalized(direction - out * Dot(direction, out)) * std::sqrt(1 - least * least) + out * least;
    }
    return direction * length;
}

void SpringBone::TurnBones() {
    // With several bones below, the first one says where it looks.
    std::vector<bool> isTurned(m_joints.size(), false);
    for (const Joint& joint : m_joints) {
        if (joint.parent < 0 || isTurned[static_cast<std::size_t>(joint.parent)])
            continue;
        isTurned[static_cast<std::size_t>(joint.parent)] = true;
        Transform& parent = *m_joints[static_cast<std::size_t>(joint.parent)].bone;
        // Read anew for each joint, because the turns of bones further up have already moved this
        // one.
        const Vector3 from = joint.bone->ToWorld(joint.onBone) - parent.Position(),
                      to = joint.place - parent.Position();
        // Too short a way has no direction to turn to.
        if (Length(from) > 1e-5f && Length(to) > 1e-5f)
            parent.SetRotation(FromToRotation(from, to) * parent.Rotation());
    }
    // Remembered after all turning, so that the next frame can tell an animation's change from its
    // own.
    for (Joint& joint : m_joints)
        joint.turned = joint.bone->LocalRotation();
}

void SpringBone::Disabled() {
    for (const Joint& joint : m_joints) {
        // A rotation that someone else has set since then is kept.
        if (joint.bone && joint.bone->LocalRotation() == joint.turned)
            joint.bone->SetLocalRotation(joint.rest);
    }
    // The next late frame finds no joints and begins again from where the bones are.
    m_joints.clear();
}

void SpringBone::Fields(FieldList& fields) {
    fields.Add("stiffness", &SpringBone::stiffness);
    fields.Add("damping", &SpringBone::damping);
    fields.Add("gravity", &SpringBone::gravity);
    fields.Add("lag", &SpringBone::lag);
    fields.Add("widest", &SpringBone::widest);
    fields.Add("walls", &SpringBone::walls);
}

}

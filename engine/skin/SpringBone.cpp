#include "engine/skin/SpringBone.h"

#include <cmath>

#include "engine/frame/Clock.h"

namespace engine {

namespace {

constexpr float LongestStep = 1.0f / 60;
constexpr int MostSteps = 8;
// Further than that in one frame it was put somewhere else, and takes its hair along.
constexpr float LongestMove = 2;

}

void SpringBone::Begin() {
    m_joints.clear();
    const auto add = [this](const auto& self, Transform& bone, int parent) -> void {
        const int index = static_cast<int>(m_joints.size());
        m_joints.push_back({bone, parent, bone.LocalRotation(), bone.LocalRotation(), bone.Position()});
        for (int i = 0; i < bone.ChildCount(); ++i)
            self(self, bone.Child(i), index);
    };
    add(add, GetTransform(), -1);
}

void SpringBone::LateInFrame() {
    const bool isWhole =
        std::all_of(m_joints.begin(), m_joints.end(), [](const Joint& joint) { return joint.bone != nullptr; });
    if (m_joints.empty() || !isWhole)
        Begin();
    for (Joint& joint : m_joints) {
        // Else an animation has put it somewhere.
        if (joint.bone->LocalRotation() != joint.turned)
            joint.rest = joint.bone->LocalRotation();
        joint.bone->SetLocalRotation(joint.rest);
    }
    const Vector3 move = GetTransform().Position() - m_joints.front().place;
    for (Joint& joint : m_joints) {
        joint.wanted = joint.bone->Position();
        if (Length(move) > LongestMove)
            joint.place += move;
    }
    const float seconds = Clock::FrameTime();
    const int steps = std::clamp(static_cast<int>(std::ceil(seconds / LongestStep)), 1, MostSteps);
    for (int i = 0; i < steps && seconds > 0; ++i)
        Step(std::min(seconds / static_cast<float>(steps), LongestStep));
    TurnBones();
}

void SpringBone::Step(float seconds) {
    for (Joint& joint : m_joints) {
        if (joint.parent < 0) {
            joint.place = joint.wanted;
            continue;
        }
        const Joint& parent = m_joints[static_cast<std::size_t>(joint.parent)];
        // Worked out for the end of the step, which keeps every stiffness steady.
        const Vector3 pull = (joint.wanted - joint.place) * stiffness - Up * gravity;
        joint.velocity = (joint.velocity + pull * seconds) / (1 + damping * seconds + stiffness * seconds * seconds);
        const Vector3 before = joint.place;
        const Vector3 way = joint.place + joint.velocity * seconds - parent.place;
        const float length = Distance(joint.wanted, parent.wanted);
        joint.place =
            parent.place + (Length(way) > 1e-5f ? way * (length / Length(way)) : joint.wanted - parent.wanted);
        joint.velocity = (joint.place - before) / seconds;
    }
}

void SpringBone::TurnBones() {
    // With several bones below, the first one says where it looks.
    std::vector<bool> isTurned(m_joints.size(), false);
    for (const Joint& joint : m_joints) {
        if (joint.parent < 0 || isTurned[static_cast<std::size_t>(joint.parent)])
            continue;
        isTurned[static_cast<std::size_t>(joint.parent)] = true;
        Transform& parent = *m_joints[static_cast<std::size_t>(joint.parent)].bone;
        const Vector3 from = joint.bone->Position() - parent.Position(), to = joint.place - parent.Position();
        if (Length(from) > 1e-5f && Length(to) > 1e-5f)
            parent.SetRotation(FromToRotation(from, to) * parent.Rotation());
    }
    for (Joint& joint : m_joints)
        joint.turned = joint.bone->LocalRotation();
}

void SpringBone::Disabled() {
    for (const Joint& joint : m_joints) {
        if (joint.bone && joint.bone->LocalRotation() == joint.turned)
            joint.bone->SetLocalRotation(joint.rest);
    }
    m_joints.clear();
}

void SpringBone::Fields(FieldList& fields) {
    fields.Add("stiffness", &SpringBone::stiffness);
    fields.Add("damping", &SpringBone::damping);
    fields.Add("gravity", &SpringBone::gravity);
}

}

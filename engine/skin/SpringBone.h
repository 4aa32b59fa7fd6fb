#pragma once

#include "engine/object/LateOrder.h"
#include "engine/object/Object.h"

namespace engine {

// On the first bone of a strand of hair or cloth: late in the frame its bones lag behind, swing and settle. An animation
// may move them as well; they swing about where it puts them. Off, they stand there.
class SpringBone final : public Component {
public:
    static constexpr int Order = LateOrder::Strands;

    // How strongly a bone is drawn back, and how fast its swing dies away.
    float stiffness = 120;
    float damping = 6;
    // Downwards, in units a second squared.
    float gravity = 0;
    // The part of its wearer's way and turns that it misses at first.
    float lag = 0.15f;
    // How far it may swing aside, in degrees.
    float widest = 50;
    // What it never enters, such as a back: it stays on the side that each of these looks to.
    std::vector<Ref<Transform>> walls;

    void Enabled() override { m_joints.clear(); }
    void Disabled() override;
    void LateInFrame() override;
    static void Fields(FieldList& fields);

private:
    struct Joint {
        Ref<Transform> bone;
        // In the list; the strand's first bone has none.
        int parent;
        // As it stands without the swing, and as this has turned it.
        Quaternion rest, turned;
        // On the bone. The last one has a second joint, at its end.
        Vector3 onBone;
        Vector3 place, velocity{0};
        // Where it would be in this frame.
        Vector3 wanted;
    };

    void Begin();
    void TakeAlong();
    void Step(float seconds);
    Vector3 Allowed(Vector3 way, const Joint& joint, const Joint& parent) const;
    void TurnBones();

    std::vector<Joint> m_joints;
    // Of the first bone, in the last frame.
    Quaternion m_rotation = NoRotation;
};

}

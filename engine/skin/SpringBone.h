#pragma once

#include "engine/object/LateOrder.h"
#include "engine/object/Object.h"

namespace engine {

// On the first bone of a strand of hair or cloth: late in the frame the bones below it lag behind, swing and settle. An
// animation may move them as well; they swing about where it puts them. Off, they stand there.
class SpringBone final : public Component {
public:
    static constexpr int Order = LateOrder::Strands;

    // How strongly a bone is drawn back, and how fast its swing dies away.
    float stiffness = 120;
    float damping = 6;
    // Downwards, in units a second squared.
    float gravity = 0;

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
        Vector3 place, velocity{0};
        // Where the bone would be in this frame.
        Vector3 wanted;
    };

    void Begin();
    void Step(float seconds);
    void TurnBones();

    std::vector<Joint> m_joints;
};

}

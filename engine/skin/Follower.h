#pragma once

#include "engine/object/LateOrder.h"
#include "engine/object/Object.h"

namespace engine {

// Stays with another object without hanging on it: late in the frame it takes that one's place and turn, never its
// scale. For what sits on a bone.
class Follower final : public Component {
public:
    static constexpr int Order = LateOrder::Followers;

    // Without one it stays where it is.
    Ref<Transform> target;
    // As the target sees it, in units of the world.
    Vector3 offset{0};
    bool turns = true;

    void LateInFrame() override;
    static void Fields(FieldList& fields);
};

}

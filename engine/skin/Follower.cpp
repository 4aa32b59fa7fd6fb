/*
 * Copies the target's world position and rotation to its own object late in each frame.
 */
#include "engine/skin/Follower.h"

namespace engine {

void Follower::LateInFrame() {
    if (!target)
        return;
    const Quaternion turn = target->Rotation();
    // The offset turns with the target but ignores its scale.
    GetTransform().SetPosition(target->Position() + turn * offset);
    if (turns)
        GetTransform().SetRotation(turn);
}

void Follower::Fields(FieldList& fields) {
    fields.Add("target", &Follower::target);
    fields.Add("offset", &Follower::offset);
    fields.Add("turns", &Follower::turns);
}

}

#pragma once

#include "client/characters/actors/ActorInstance.h"
#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

// What is seen of a character: which of its bodies, who carries it, and whether it is in sight at all. Others say what
// holds for it: it rides, it is far away, it has another form. What follows from all of that together is found here
// alone, so that no state leaves anything behind in the next one.
class LookModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    // Once a frame, and when something was changed that is looked at in the same frame.
    void Update();

    // The body by itself; on a mount it keeps its size.
    void SetSize(float size) { m_state.size = size; }
    // An effect has taken the place of the dead body.
    bool isReplaced() const { return m_state.isReplaced; }
    void SetReplaced(bool isReplaced) { m_state.isReplaced = isReplaced; }

    // Neither hidden nor too far away.
    bool isSeen() const { return m_state.isSeen; }
    // Its body hangs on another character, or on the mount of one.
    bool isCarried() const;
    // What the camera looks at: the mount that carries it, or its body. Absent without a body.
    engine::Ref<Common::ActorInstance> Outermost() const;

    // Another character's body hangs on this one's, one at a time, with its bone `anchor` on the bone `bone`.
    void Carry(std::int32_t entityId, const std::string& bone, const std::string& anchor);
    void PutDown();
    // While the model changes on which it hangs.
    void PutDownForNow();
    void TakeUpAgain();

    void Clear() override;

    // Where a body hangs; without a carrier it stands on its own feet.
    struct Seat {
        engine::Ref<Common::ActorInstance> carrier;
        std::string bone, anchor;
        float scale = 1;
        // Whose mount it is, when it is another's.
        std::int32_t driver = 0;
        // On a mount it is in sight also before the mount's model is there, in a hand not.
        bool isOnMount = true;
        bool operator==(const Seat&) const = default;
    };

private:
    struct Load {
        std::int32_t entity = 0;
        std::string bone, anchor;
    };
    // What those know of who follow it: the camera, its shadow and its steps.
    struct Told {
        engine::Ref<Common::ActorInstance> body, outermost;
        int model = 0, outermostModel = 0;
        bool operator==(const Told&) const = default;
    };
    struct State {
        float size = 1;
        bool isReplaced = false;
        Load load;
        // Who carries it in the hand.
        std::int32_t carrier = 0;

        // As it is shown now.
        engine::Ref<Common::ActorInstance> body;
        Seat seat;
        bool isSeen = false;
        Told told;
    };

    Seat FindSeat() const;
    void Take(const engine::Ref<Common::ActorInstance>& body, Seat seat);
    void Leave();

    State m_state;
};

}

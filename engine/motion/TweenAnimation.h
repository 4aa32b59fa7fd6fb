#pragma once

#include "engine/motion/MotionChannel.h"
#include "engine/motion/TweenPlayer.h"

namespace engine {

class Text;

// Brings one thing on its object from where it stands when the motion begins to an end value.
class TweenAnimation final : public TweenPlayer {
public:
    TweenKind kind = TweenKind::None;
    // The end: which of these counts depends on the kind. A move goes to the place of the target where there is one.
    Vector3 endVector{0};
    float endNumber = 0;
    Colour endColour;
    Rect endRect{0, 0, 1, 1};
    std::string endText;
    Ref<Transform> endTarget;
    // Adds the end value to where it begins. Without this a turn takes the shorter way.
    bool isRelative = false;
    // How often a punch or a shake changes its direction.
    int swings = 10;

    static void Fields(FieldList& fields);

protected:
    Ref<Component> FindMoved() const override;
    void ForgetStart() override { m_motion.reset(); }
    void Step(float part) override;

private:
    // What one motion does, worked out when it begins.
    struct Motion {
        Ref<Component> moved;
        const MotionChannel* channel = nullptr;
        Vector4 start{0}, change{0};
        // For punches and shakes: how far it goes each time.
        std::vector<Vector4> swings;
        // Only where the letters are what moves.
        Ref<Text> text;
        std::string startText;
    };

    Motion Begin() const;
    Vector4 End() const;

    std::optional<Motion> m_motion;
};

}

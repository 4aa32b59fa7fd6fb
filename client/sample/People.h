#pragma once

#include "engine/animation/Animator.h"
#include "engine/assets/ObjectTemplate.h"

// Who is about in the sample world.
namespace Ombrin::Sample {

// A dressed figure that goes from place to place, round what stands in the way, and rests at each. Its object has an
// engine.NavigationAgent.
class Stroller : public engine::Component {
public:
    engine::Ref<engine::ObjectTemplate> figure;
    std::vector<engine::Ref<engine::ObjectTemplate>> clothes;
    // In the right hand.
    engine::Ref<engine::ObjectTemplate> carried;
    // With the states "stand" and "walk".
    engine::Ref<engine::AnimatorController> movements;
    std::vector<engine::Vector3> places;
    float rest = 4;

    void Started() override;
    static void Fields(engine::FieldList& fields);

private:
    engine::Task Stroll(engine::Ref<engine::Animator> body);
};

}

#pragma once

#include "engine/ui/Image.h"

namespace Ombrin {

// A spotlight that closes in on a control, and then switches itself off. The material of the image on its object gets
// the middle and the half width and height of the light.
class Guide : public engine::Component {
public:
    engine::Ref<engine::Graphic> target;

    // From the edges of the screen again.
    void PlayCyc();

    void Enabled() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields) { fields.Add("target", &Guide::target); }

private:
    void Start();

    engine::Ref<engine::Material> material;
    // Where it ends, and where it is.
    float offsetX = 0, offsetY = 0;
    float currentX = 0, currentY = 0;
    float xVelocity = 0, yVelocity = 0;
    // The scripts have heard that it is nearly there.
    bool is_play = false;
};

}

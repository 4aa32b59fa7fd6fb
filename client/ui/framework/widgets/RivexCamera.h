#pragma once

#include "engine/render/Camera.h"

namespace Ombrin {

// Tells everybody which cameras draw the interface, and pictures of it for others to see. Either can be absent.
class RivexCamera : public engine::Component {
public:
    static inline engine::Ref<engine::Camera> uiCamera, uiShareCamera;

    // That of the own object when none is set.
    engine::Ref<engine::Camera> mUICamera, mUIShareCamera;

    void Created() override;
    static void Fields(engine::FieldList& fields);
};

}

#pragma once

#include "engine/base/Setting.h"
#include "engine/effects/PostProcessing.h"
#include "engine/render/Camera.h"

namespace Ombrin {

// On the camera of a conversation, which has one camera for who speaks and one for what lies behind. One of them
// finishes its picture as the player's settings say: where edges are smoothed the one behind, or the speaker would be
// smoothed twice.
class DialogCameraPost : public engine::Component {
public:
    static inline engine::Setting<bool> mUseCameraPost{true};

    void Enabled() override;
    void Disabled() override;
    static void Fields(engine::FieldList& fields);

private:
    struct Pair {
        engine::Ref<engine::Camera> camera;
        engine::Ref<engine::PostProcessing> post;

        void Set(bool isFinished) const;
        static void Fields(engine::FieldList& fields);
    };

    Pair m_creature, m_background;
};

// Shows as much as on other screens where the interface is scaled.
class NonstaCamSca : public engine::Component {
public:
    void Started() override;
    static void Fields(engine::FieldList& fields) { fields.Add("camera", &NonstaCamSca::m_camera); }

private:
    engine::Ref<engine::Camera> m_camera;
};

}

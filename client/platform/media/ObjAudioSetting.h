#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/base/Setting.h"

namespace Ombrin {

// Lets the sound of its object begin only where the player wants sounds.
class ObjAudioSetting final : public engine::Component {
public:
    static inline engine::Setting<bool> s_enableSound{true};

    // Its object's own one, unless content names another.
    engine::Ref<engine::AudioSource> mAudioSource;

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    static void Fields(engine::FieldList& fields);
};

}

#include "client/platform/media/ObjAudioSetting.h"

namespace Ombrin {

void ObjAudioSetting::Created() {
    if (!mAudioSource)
        mAudioSource = GetComponent<engine::AudioSource>();
}

void ObjAudioSetting::Enabled() {
    // It looks at this at the end of the frame in which it is enabled too.
    if (mAudioSource)
        mAudioSource->playsOnCreation = s_enableSound;
}

void ObjAudioSetting::Disabled() {
    if (mAudioSource)
        mAudioSource->playsOnCreation = true;
}

void ObjAudioSetting::Fields(engine::FieldList& fields) {
    fields.Add("mAudioSource", &ObjAudioSetting::mAudioSource);
}

}

#pragma once

#include "client/core/base/BaseManager.h"
#include "client/ui/framework/widgets/buttons/PressFeedback.h"

namespace Ombrin {

// Knows the sounds of the interface by their kinds, from "ui_audio_config".
class UIAudioManager : public Singleton<UIAudioManager> {
protected:
    void OnInit() override;

private:
    void OnPlayUISound(UIAudioType type);
};

}

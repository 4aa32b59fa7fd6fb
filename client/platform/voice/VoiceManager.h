#pragma once

#include "client/core/base/BaseManager.h"

namespace Ombrin::Common {

// Begins voices at the start, where the channel has them, and leaves the room with the game.
class VoiceManager : public Singleton<VoiceManager> {
public:
    // What stands in the scene is silent while somebody records.
    static void SwitchAudio(bool isOn);

    void ReturnLogin() override;

protected:
    void OnInit() override;
};

}

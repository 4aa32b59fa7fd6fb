#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace Ombrin {

class SoundServices : public Neighbour<SoundServices> {
public:
    // By its id in the audio sheet.
    virtual void PlaySound(int /*soundId*/, bool /*isUser*/ = true) {}
};

}

#pragma once

#include "client/core/neighbours/PlatformServices.h"
#include "schema/config/effect.pb.h"

// What fights sound like.
namespace Ombrin::FightSounds {

// The player's own sounds come through among many. Gives a number by which it can be stopped.
inline std::int64_t Play(const Common::Config::ConfAudio& sound, bool isUser) {
    PlatformServices::Get().PlaySound(sound.id(), isUser);
    return 0;
}
inline void Stop(std::int64_t /*id*/) {}
// At the end of what it plays just now.
inline void StopLater(std::int64_t /*id*/) {}
// Nothing new sounds behind the loading screen.
inline bool IsLimited() {
    return false;
}

}

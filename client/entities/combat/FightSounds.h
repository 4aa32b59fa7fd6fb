#pragma once

#include "client/core/neighbours/PlatformServices.h"
#include "schema/config/effect.pb.h"

// What fights sound like.
namespace Ombrin::FightSounds {

// The player's own sounds come through among many. Gives a number by which it can be stopped.
inline std::int64_t Play(std::int32_t soundId, bool isUser) {
    PlatformServices::Get().PlaySound(soundId, isUser);
    return 0;
}
inline std::int64_t Play(const Common::Config::ConfAudio& sound, bool isUser) {
    return Play(sound.id(), isUser);
}
inline void Stop(std::int64_t /*id*/) {}
// At the end of what it plays just now.
inline void StopLater(std::int64_t /*id*/) {}
// Nothing new sounds behind the loading screen.
inline bool IsLimited() {
    return false;
}

}

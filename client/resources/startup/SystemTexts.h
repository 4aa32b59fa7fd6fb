#pragma once

#include "client/core/neighbours/LoadingServices.h"
#include "engine/frame/Pending.h"

namespace Ombrin {

#define TEXT(name) ESystemText_##name,
enum ESystemTextType {
#include "client/resources/startup/SystemTexts.inc"
};
#undef TEXT

// What the player reads before there are configurations: the built-in "system_static_string". Empty without it.
std::string GetSystemStaticStrings(ESystemTextType type);
std::string GetSystemStaticStrings(const std::string& key);

// "1KB"; from 4 GiB on it stays there.
std::string SizeText(std::int64_t bytes);

// On the loading screen. The log has it too: without an answer the client stands still.
void AskPlayer(const ConfirmQuestion& question);
// Shows the text with "retry" and "exit". True once the player wants to try again; after "exit" the client quits.
engine::Pending<bool> AskToRetry(ESystemTextType text);
// A moment later, so that the last texts are seen.
void QuitGame();

}

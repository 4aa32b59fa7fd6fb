#pragma once

namespace Ombrin {

// What belongs to the game rather than to its code, from "project.json" among the built-in resources:
//
//     {
//         "storedTextKey": "...",               hides stored passwords and script files from a glance
//         "packagedResourcesKey": "...",        the same for what is packaged enciphered
//         "application": "https://...",         where the newest application lies, when no service says so
//         "operatorPages": "https://...",       where the age rating and the agreements lie
//         "operatorFiles": "https://...",
//         "accountServer": {"roleList": "https://...", "loginSecurity": "https://...", "customer": "https://..."},
//         "customerService": {"chat": "https://...{0}", "key": "..."},    where the channel names none
//         "paymentNoticeKey": "...",            under which the charge server believes a notice
//         "crashReports": "...",                the game's id at the service that collects them
//         "lobby": {"application": "...", "key": "..."},                  of the lobby that starts the game on a PC
//         "channelPages": {"agreement": "https://...", "privacy": "https://..."},    of a channel with its own
//         "layers": {"Default": 0, ...},        the numbers of the render layers
//         "navigationAreas": {"Walkable": 0, ...}
//     }
//
// What is left out keeps its default; only the first has none.
void ApplyProjectSettings();

}

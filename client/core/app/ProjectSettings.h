#pragma once

namespace Ombrin {

// What belongs to the game rather than to its code, from "project.json" among the built-in resources:
//
//     {
//         "storedTextKey": "...",               hides stored passwords and script files from a glance
//         "operatorPages": "https://...",       where the age rating and the agreements lie
//         "operatorFiles": "https://...",
//         "layers": {"Default": 0, ...},        the numbers of the render layers
//         "navigationAreas": {"Walkable": 0, ...}
//     }
void ApplyProjectSettings();

}

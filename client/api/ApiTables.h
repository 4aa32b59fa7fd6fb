#pragma once

#include "client/lua/binding/LuaModule.h"

// The client's names for scripts, a table for each class. The facades have hundreds of functions: those of a subsystem
// are a file of their own here, which adds its rows to the facade's class.
namespace Ombrin {

// Preferences, and the configuration's records.
void AddServicesToScripts(LuaModule& globals);
// The application, and what stands in the scene.
void AddEngineToScripts(LuaModule& globals);
// Callbacks that native code keeps and compares.
void AddCallbacksToScripts(LuaModule& globals);
// The toolbox, and the log.
void AddUtilToScripts(LuaModule& globals);
// The framework's constants and managers.
void AddFrameworkToScripts(LuaModule& globals);
void AddFacadesToScripts(LuaModule& globals);
// The facades' functions by their subjects: the client itself.
void AddClientFunctionsToScripts(LuaModule& globals);
// The things of the game world by their ids, and what the player and those around him do.
void AddEntitiesToScripts(LuaModule& globals);
void AddEntityFacadeToScripts(LuaModule& globals);
// Sounds and films, payments, files for others, and the device.
void AddMediaToScripts(LuaModule& globals);
void AddPlatformToScripts(LuaModule& globals);
// Panels and their widgets, the loading screen, and the screen itself.
void AddPanelsToScripts(LuaModule& globals);
void AddLoadingToScripts(LuaModule& globals);
void AddScreenToScripts(LuaModule& globals);
// Effects that tell the player of something, and the notice window.
void AddPromptsToScripts(LuaModule& globals);
// What the player chooses in the settings.
void AddQualityToScripts(LuaModule& globals);
// What is still on its way to the device.
void AddDownloadsToScripts(LuaModule& globals);
// Scenes, cameras and ways; and what the player's character is sent to do.
void AddWorldToScripts(LuaModule& globals);
void AddErrandsToScripts(LuaModule& globals);
// The wardrobe, and other stages behind panels.
void AddStagesToScripts(LuaModule& globals);
void AddCutscenesToScripts(LuaModule& globals);
// The arena behind a panel.
void AddArenaToScripts(LuaModule& globals);

// For what scripts may call without any effect.
template <class... Args>
void DoNothing(Args...) {}

// What every component has.
LuaRows ComponentRows();
// What every service of the client has. Scripts can't make a second one.
template <class T>
LuaRows ServiceRows() {
    return {
        {"New", &T::GetInstance},
        {"OnUpdate", &T::OnUpdate},
        {"OnReConnect", &T::OnReConnect},
        {"Clear", &T::Clear},
    };
}

}

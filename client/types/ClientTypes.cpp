/*
 * Registers the client's types with the engine, a few by name and the others through the functions
 * of their folders. A type that is reached in neither way stays unknown to content that names it.
 */
#include "client/types/ClientTypes.h"

#include "client/app/Main.h"
#include "client/arena/ArenaTypes.h"
#include "client/characters/actors/CharacterTypes.h"
#include "client/characters/models/FigureTypes.h"
#include "client/core/base/ReflectionScript.h"
#include "client/lua/framework/FrameworkTypes.h"
#include "client/net/robot/RobotClient.h"
#include "client/platform/desktop/FullScreenTool.h"
#include "client/platform/media/MediaTypes.h"
#include "client/quality/PerformanceMonitor.h"
#include "client/resources/filelist/FileListFiles.h"
#include "client/resources/typed/ResourceTypes.h"
#include "client/sample/Sample.h"
#include "client/ui/framework/binding/CountDownPanelToAdd.h"
#include "client/ui/framework/binding/LuaBehaviour.h"
#include "client/ui/framework/widgets/WidgetTypes.h"
#include "client/ui/game/GameInterface.h"
#include "client/ui/loading/UILoadingPanel.h"
#include "client/world/base/WorldTypes.h"

namespace Ombrin {

// Has to run before content that names one of these types is loaded.
void AddClientTypes() {
    // These are named one by one, since none of the functions called below stands for them here. A
    // single new type can join this list.
    engine::Types::Add<Main, PerformanceMonitor, ReflectionScript, FullScreenTool, CountDownPanelToAdd,
                       Voltis::LuaBehaviour, Voltis::ControlLuaBehaviour>();
    AddFileListTypes();
    AddResourceTypes();
    AddMediaTypes();
    AddCharacterTypes();
    AddFigureTypes();
    Voltis::AddFrameworkTypes();
    AddRobotTypes();
    AddWorldTypes();
    AddWidgetTypes();
    AddLoadingTypes();
    AddGameInterfaceTypes();
    Vortak::AddArenaTypes();
    // The sample world's types go in with the rest, so its content loads in the same program.
    Sample::AddSampleTypes();
}

}

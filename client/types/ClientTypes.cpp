#include "client/types/ClientTypes.h"

#include "client/app/Main.h"
#include "client/arena/ArenaTypes.h"
#include "client/characters/actors/CharacterTypes.h"
#include "client/characters/models/FigureTypes.h"
#include "client/lua/framework/FrameworkTypes.h"
#include "client/net/robot/RobotClient.h"
#include "client/platform/desktop/FullScreenTool.h"
#include "client/platform/media/MediaTypes.h"
#include "client/quality/QualityForCore.h"
#include "client/resources/typed/ResourceTypes.h"
#include "client/sample/Sample.h"
#include "client/world/base/WorldTypes.h"

namespace Ombrin {

void AddClientTypes() {
    AddCoreTypes();
    AddResourceTypes();
    AddMediaTypes();
    engine::Types::Add<FullScreenTool>();
    AddCharacterTypes();
    AddFigureTypes();
    AddQualityTypes();
    Voltis::AddFrameworkTypes();
    AddRobotTypes();
    AddWorldTypes();
    Vortak::AddArenaTypes();
    Sample::AddSampleTypes();
}

}

#include "client/core/app/Main.h"

#include "client/core/app/Neighbours.h"
#include "client/core/app/ProjectSettings.h"
#include "client/lua/framework/FrameworkTypes.h"
#include "client/net/robot/RobotClient.h"
#include "client/resources/typed/ResourceTypes.h"
#include "client/sample/Sample.h"
#include "devserver/visitor/Visitor.h"
#include "engine/runtime/Runtime.h"
#include "engine/scenes/Scenes.h"

int main() {
    engine::Runtime runtime([] {
        Ombrin::AddCoreTypes();
        Ombrin::AddResourceTypes();
        Voltis::AddFrameworkTypes();
        Ombrin::AddRobotTypes();
        Ombrin::Sample::AddSampleTypes();
        engine::Types::Add<DevServer::Visitor>();
    });
    Ombrin::ApplyProjectSettings();
    Ombrin::InstallNeighbours();
    engine::Scenes::Load("start");
    runtime.Run();
    return runtime.End() ? 0 : 1;
}

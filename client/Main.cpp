#include "client/app/Main.h"

#include "client/app/Neighbours.h"
#include "client/app/ProjectSettings.h"
#include "client/lua/framework/FrameworkTypes.h"
#include "client/net/robot/RobotClient.h"
#include "client/resources/typed/ResourceTypes.h"
#include "client/sample/Sample.h"
#include "engine/base/Text.h"
#include "engine/device/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/scenes/Scenes.h"
#include "engine/window/Window.h"

namespace {

// ombrin                             runs in a window
// ombrin --picture FILE [SECONDS]    needs no display: writes what it shows after so long, and ends
bool Show(engine::Runtime& runtime) {
    constexpr double usualSeconds = 10;
    const std::vector<std::string> words = engine::Application::CommandLine();
    if (words.size() < 2) {
        runtime.OpenWindow({});
        return true;
    }
    const auto seconds = words.size() > 3 ? engine::ParseNumber(words[3]) : usualSeconds;
    if (words[1] != "--picture" || words.size() < 3 || words.size() > 4 || !seconds) {
        std::fprintf(stderr, "Usage: %s [--picture FILE [SECONDS]]\n", words[0].c_str());
        return false;
    }
    runtime.TakePicture(words[2], *seconds);
    return true;
}

}

int main() {
    engine::Runtime runtime([] {
        Ombrin::AddCoreTypes();
        Ombrin::AddResourceTypes();
        Voltis::AddFrameworkTypes();
        Ombrin::AddRobotTypes();
        Ombrin::Sample::AddSampleTypes();
    });
    if (!Show(runtime))
        return 2;
    Ombrin::ApplyProjectSettings();
    Ombrin::InstallNeighbours();
    engine::Scenes::Load("start");
    runtime.Run();
    return runtime.End() ? 0 : 1;
}

#include "client/app/Neighbours.h"
#include "client/app/ProjectSettings.h"
#include "client/show/Showcase.h"
#include "client/types/ClientTypes.h"
#include "engine/base/Text.h"
#include "engine/device/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/scenes/Scenes.h"
#include "engine/window/Window.h"

namespace {

constexpr const char* Usage = R"(ombrin [--show PACKAGE...] [--picture FILE [SECONDS]]

--show      puts content before a camera, in place of the game: an object or a scene, then what it wears, then how it moves
--picture   needs no display: writes what is seen after so long, and ends
)";

struct Wishes {
    std::vector<std::string> shown;
    std::string picture;
    double seconds = 10;
};

// None for what cannot be understood.
std::optional<Wishes> ReadWishes(const std::vector<std::string>& words) {
    Wishes wishes;
    for (std::size_t i = 1; i < words.size();) {
        const std::string& wish = words[i++];
        std::vector<std::string> values;
        while (i < words.size() && !words[i].starts_with("--"))
            values.push_back(words[i++]);
        if (wish == "--show" && !values.empty()) {
            wishes.shown = values;
        } else if (wish == "--picture" && (values.size() == 1 || values.size() == 2)) {
            wishes.picture = values[0];
            const auto seconds = values.size() == 2 ? engine::ParseNumber(values[1]) : wishes.seconds;
            if (!seconds)
                return {};
            wishes.seconds = *seconds;
        } else {
            return {};
        }
    }
    return wishes;
}

}

int main() {
    const std::optional<Wishes> wishes = ReadWishes(engine::Application::CommandLine());
    if (!wishes) {
        std::fputs(Usage, stderr);
        return 2;
    }
    engine::Runtime runtime(Ombrin::AddClientTypes);
    if (wishes->picture.empty())
        runtime.OpenWindow({});
    else
        runtime.TakePicture(wishes->picture, wishes->seconds);
    Ombrin::ApplyProjectSettings();
    if (wishes->shown.empty()) {
        Ombrin::InstallNeighbours();
        engine::Scenes::Load("start");
    } else {
        engine::Object::Create("Showcase")->AddComponent<Ombrin::Showcase>()->packages = wishes->shown;
    }
    runtime.Run();
    return runtime.End() ? 0 : 1;
}

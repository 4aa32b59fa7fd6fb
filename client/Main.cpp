/*
 * Starts the client as the command line asks. ReadWishes turns the words into Wishes; main then
 * opens a window or plans a picture, loads the game or a showcase, and hands over to the runtime's
 * loop. The exit code is 2 for words that can't be understood, 1 when no window opens or the
 * runtime's End gives false, and otherwise 0.
 */
#include "client/app/Neighbours.h"
#include "client/app/ProjectSettings.h"
#include "client/show/PanelVisit.h"
#include "client/show/Showcase.h"
#include "client/types/ClientTypes.h"
#include "engine/base/Text.h"
#include "engine/device/Application.h"
#include "engine/frame/Clock.h"
#include "engine/runtime/Runtime.h"
#include "engine/scenes/Scenes.h"
#include "engine/window/Window.h"

namespace {

constexpr const char* Usage = R"(ombrin [--show PACKAGE... | --panel NAME] [--picture FILE [SECONDS]]

--show      puts content before a camera, in place of the game: an object or a scene, then what it wears, then how it moves
--panel     goes into the game by itself, and opens this panel
--picture   needs no display: writes what is seen after so long, and ends. The panel has been open for that long
)";

struct Wishes {
    std::vector<std::string> shown;
    std::string panel;
    std::string picture;
    double seconds = 10;
};

// None for what cannot be understood.
std::optional<Wishes> ReadWishes(const std::vector<std::string>& words) {
    Wishes wishes;
    // Word 0 is the program itself. Each round takes one option and all words up to the next that
    // starts with "--", so "--picture a.png 5" gives the values "a.png" and "5". An option given
    // twice keeps its last values.
    for (std::size_t i = 1; i < words.size();) {
        const std::string& wish = words[i++];
        std::vector<std::string> values;
        while (i < words.size() && !words[i].starts_with("--"))
            values.push_back(words[i++]);
        if (wish == "--show" && !values.empty()) {
            wishes.shown = values;
        } else if (wish == "--panel" && values.size() == 1) {
            wishes.panel = values[0];
        } else if (wish == "--picture" && (values.size() == 1 || values.size() == 2)) {
            wishes.picture = values[0];
            // Both branches give an optional: without a second value it holds the default of 10,
            // and it is empty only for a text that is no number.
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
    // The seconds count from the moment of the call, which is now or, with a panel, once it has
    // opened: called at 12 s, with 10 wished for, the picture is due at 22 s. It holds references
    // to runtime and wishes, which live until main returns.
    const auto takePicture = [&] {
        if (!wishes->picture.empty())
            runtime.TakePicture(wishes->picture, engine::Clock::UnscaledTime() + wishes->seconds);
    };
    // With a picture wished for, the first test already fails and no window is tried.
    if (wishes->picture.empty() && !runtime.OpenWindow({})) {
        std::fputs("There is no display for a window; --picture FILE shows the game without one.\n", stderr);
        return 1;
    }
    if (wishes->panel.empty())
        takePicture();
    Ombrin::ApplyProjectSettings();
    if (wishes->shown.empty()) {
        Ombrin::InstallNeighbours();
        engine::Scenes::Load("start");
        if (!wishes->panel.empty()) {
            const auto object = engine::Object::Create("Visit");
            // The visit has to outlast the changes of scene on its way into the game.
            object->Persist();
            const auto visit = object->AddComponent<Ombrin::PanelVisit>();
            visit->panel = wishes->panel;
            visit->opened = engine::Delegate<void()>(takePicture);
        }
    } else {
        engine::Object::Create("Showcase")->AddComponent<Ombrin::Showcase>()->packages = wishes->shown;
    }
    runtime.Run();
    return runtime.End() ? 0 : 1;
}

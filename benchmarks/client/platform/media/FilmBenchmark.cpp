/*
 * Plays a film of the sample in real time on an offscreen renderer and counts the pictures shown
 * and missed. Each pass starts the player, steps frames by the time that really went by, and
 * watches the player's picture number until the film ends.
 */
#include <thread>

#include <benchmark/benchmark.h>

#include "engine/audio/AudioTypes.h"
#include "engine/film/FilmTypes.h"
#include "engine/film/VideoPlayer.h"
#include "engine/frame/Frame.h"
#include "engine/object/ObjectWorld.h"
#include "engine/opengl/OpenGl.h"
#include "tests/support/folders/Folders.h"

using namespace engine;

namespace {

// The sample's film, 1280 x 720 with 30 pictures a second, in real time and in frames of a screen.
void ShowFilm(benchmark::State& state) {
    Graphics::Use(MakeOffscreenOpenGl());
    AddAudioTypes();
    AddFilmTypes();
    const Ref<Object> object = Object::Create("Film");
    const Ref<VideoPlayer> player = object->AddComponent<VideoPlayer>();
    // Playing must wait for Play below, after the source and the target are set.
    player->playsOnCreation = false;
    player->source = SourceFolder() + "/content/video/lake.mp4";
    player->target = MakeAsset<RenderTexture>(TargetShape{1280, 720});
    std::int64_t shown = 0, missed = 0;
    for (auto _ : state) {
        player->Play();
        auto last = std::chrono::steady_clock::now();
        // Goes on while the film is still being prepared, as it is not playing then either, and
        // ends when it stops playing.
        for (std::int64_t picture = -1; !player->IsPrepared() || player->IsPlaying();) {
            const auto now = std::chrono::steady_clock::now();
            Frame::Step(std::chrono::duration<double>(now - std::exchange(last, now)).count());
            if (player->IsPlaying() && player->Frame() != picture) {
                // A jump from picture 4 to 7 means that 5 and 6 were missed. Starting at -1 makes
                // picture 0 the first one expected.
                missed += player->Frame() - picture - 1;
                picture = player->Frame();
                shown += 1;
            }
            // About 60 frames a second, two for each picture; a frame that takes longer is
            // followed by the next at once.
            std::this_thread::sleep_until(now + std::chrono::microseconds(16'667));
        }
        player->Stop();
    }
    state.counters["shown"] = static_cast<double>(shown);
    state.counters["missed"] = static_cast<double>(missed);
    state.SetLabel("target: none missed");
    ObjectWorld::ClearScene();
}
BENCHMARK(ShowFilm)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime()->Iterations(1);

}

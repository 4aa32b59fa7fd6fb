/*
 * Holds what all sounds share: the chosen output and its voices, the listeners, the volume and the
 * pause clock. Use has a worker make the output, and a step in the late phase then watches it and
 * opens it again after a loss. The voices are owned here and handed out as weak pointers, so
 * closing the output ends them for their holders, who find out when they next lock one.
 */
#include "engine/audio/Audio.h"

#include <cmath>

#include "engine/audio/AudioListener.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Workers.h"

namespace engine {

namespace {

constexpr double SecondsBetweenAttempts = 5;

}

struct Audio::State {
    static State& Now() { return Service<State>::Get(); }

    bool isPaused = false;
    float volume = 1;
    double pausedAt = 0, pausedSeconds = 0;

    OutputMaker maker;
    // Counts the calls of Use: an output that was asked for earlier comes too late.
    int generation = 0;
    double nextAttempt = 0;
    bool isLost = false;
    std::unique_ptr<AudioOutput> output;
    std::vector<std::shared_ptr<Voice>> voices;

    std::vector<Ref<AudioListener>> listeners;

    void Open() {
        const auto made = std::make_shared<std::unique_ptr<AudioOutput>>();
        // The work gets its own copy of the maker. The result travels in a pointer that both
        // functions share.
        Workers::Run([made, make = maker] { *made = make(); },
                     [this, made, mine = generation] {
                         // Use was called meanwhile, so this output is dropped together with
                         // `made`.
                         if (mine != generation)
                             return;
                         output = std::move(*made);
                         // Counted from the end of an attempt, however long it took.
                         nextAttempt = Clock::RealTime() + SecondsBetweenAttempts;
                         if (!output && !isLost)
                             LogInfo("There is no sound device: sounds play in silence");
                         // Stays lost only if it was lost before and this attempt failed too. A
                         // first opening that fails is therefore not repeated.
                         isLost = isLost && !output;
                     });
    }

    void Close() {
        // Voices go first, because they still need the output's device while they are destroyed.
        voices.clear();
        output.reset();
    }

    void LookAfterOutput() {
        // A voice that was let go stays until the samples it has in hand are played.
        std::erase_if(voices, [](const auto& voice) { return voice->isLetGo && voice->SecondsLeft() <= 0; });
        if (output && output->IsLost()) {
            LogWarning("The sound device is gone");
            Close();
            isLost = true;
            nextAttempt = 0;
        }
        if (isLost && Clock::RealTime() >= nextAttempt) {
            // No further attempt starts while this one is under way; its end sets the real time.
            nextAttempt = INFINITY;
            Open();
        }
    }

    // As the last member it is destroyed first, before anything its function touches.
    PhaseStep step{Phase::Late, [this] { LookAfterOutput(); }, 1};
};

void Audio::Use(OutputMaker maker) {
    State& now = State::Now();
    now.Close();
    ++now.generation;
    now.isLost = false;
    now.maker = std::move(maker);
    if (now.maker)
        now.Open();
}

bool Audio::IsPaused() {
    return State::Now().isPaused;
}

void Audio::SetPaused(bool isPaused) {
    State& now = State::Now();
    // Setting the same value twice must not move pausedAt or count a pause again.
    if (std::exchange(now.isPaused, isPaused) == isPaused)
        return;
    if (isPaused)
        now.pausedAt = Clock::RealTime();
    else
        now.pausedSeconds += Clock::RealTime() - now.pausedAt;
}

// Paused at 10 and resumed at 14, pausedSeconds is 4: the result is 10 throughout the pause, still
// 10 on resuming, and 16 at a real time of 20.
double Audio::PausableTime() {
    const State& now = State::Now();
    return (now.isPaused ? now.pausedAt : Clock::RealTime()) - now.pausedSeconds;
}

float Audio::Volume() {
    return State::Now().volume;
}

void Audio::SetVolume(float volume) {
    State::Now().volume = Clamp01(volume);
}

std::weak_ptr<Voice> Audio::MakeVoice(const SoundShape& shape) {
    State& now = State::Now();
    std::shared_ptr<Voice> voice = now.output ? now.output->Make(shape) : nullptr;
    if (voice)
        now.voices.push_back(voice);
    return voice;
}

void Audio::Drop(const Voice& voice) {
    std::erase_if(State::Now().voices, [&](const auto& one) { return one.get() == &voice; });
}

void Audio::Add(AudioListener& listener) {
    State::Now().listeners.emplace_back(listener);
}

// Doesn't create the state just to remove something from it.
void Audio::Remove(const AudioListener& listener) {
    if (Service<State>::Exists())
        std::erase_if(State::Now().listeners, [&](const auto& one) { return one.Get() == &listener; });
}

// When the newest listener leaves, the one added before it hears again.
const Transform* Audio::Listener() {
    const auto& listeners = State::Now().listeners;
    return listeners.empty() ? nullptr : &listeners.back()->GetTransform();
}

}

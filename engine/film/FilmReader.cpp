/*
 * Decodes a film ahead of its time on a separate thread and hands out pictures and sound from two
 * queues. Look and the sound stream write down under the lock how far the film is wanted and wake
 * the thread; the thread reads until enough lies ahead, then sleeps again. Times in the queues run
 * on through all rounds, so each new round is shifted by the lengths of those before it. State is
 * shared by the reader, its thread and the sound streams, and whichever lets go last frees it.
 */
#include "engine/film/FilmReader.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <stdexcept>

#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"

namespace engine {

namespace {

// Decoded and waiting for their time; a large one has 8 MB.
constexpr std::size_t MostPictures = 6;
// Ahead of what is shown, and of what was fetched.
constexpr double SecondsOfSound = 1;
// Times in films are rounded. What is off by less follows without a gap.
constexpr double LargestRounding = 0.1;

struct TimedPicture {
    FilmPicture picture;
    // Kept with the picture because the thread may already be reading a later round than the one
    // shown.
    int round = 0;
};

struct TimedSamples {
    // In samples of one channel since the film's start.
    std::int64_t from = 0;
    Samples samples;

    // Two channels lie interleaved, so 960 values are 480 steps of time.
    std::int64_t End() const { return from + static_cast<std::int64_t>(samples.size() / 2); }
};

}

struct FilmReader::State {
    // Atomic because the film polls it while it reads without the lock.
    std::atomic<bool> isUnwanted = false;

    std::mutex lock;
    std::condition_variable isNeeded, hasNews;
    // Guarded by the lock, as all that follows: what the main thread wants.
    double time = 0;
    bool loops = false;
    double soundFetchedUntil = 0;

    std::string error;
    std::optional<FilmFacts> facts;
    // There is enough to begin without a stutter.
    bool isReady = false;
    std::deque<TimedPicture> pictures;
    std::deque<TimedSamples> sound;
    // How far each was read, and whether the running round has more.
    double picturesUntil = 0, soundUntil = 0;
    bool hasPictures = true, hasSound = true;
    int round = 0, shownRound = 0;
    double roundStart = 0, roundLength = 0;

    bool IsRoundRead() const { return !hasPictures && !hasSound; }
    // With the time at 3 and sound fetched until 3.4, this asks for more until 4.4 is reached.
    bool WantsSound() const { return hasSound && soundUntil < std::max(time, soundFetchedUntil) + SecondsOfSound; }
    // A full queue still takes one more when its second picture is due, since Take then drops the
    // first.
    bool WantsPicture() const {
        return hasPictures && (pictures.size() < MostPictures || pictures[1].picture.time <= time);
    }
    // An error settles everything. A looping film that is read to its end is not known yet,
    // because the thread still has to begin the next round.
    bool IsKnown() const {
        if (!error.empty())
            return true;
        return isReady && !(IsRoundRead() && loops) && (!hasPictures || picturesUntil > time) &&
               (!hasSound || soundUntil > time);
    }

    void Take(std::optional<FilmPicture> picture);
    void Take(std::optional<FilmSound> part);
};

void FilmReader::State::Take(std::optional<FilmPicture> picture) {
    hasPictures = picture.has_value();
    if (!picture)
        return;
    picture->time += roundStart;
    // A picture lasts until the next is due: at 25 a second, the one at 2.00 reaches 2.04.
    picturesUntil = picture->time + 1 / facts->frameRate;
    pictures.push_back({std::move(*picture), round});
    // A picture goes once its successor is due as well, so the latest one due stays and the queue
    // never empties here.
    while (pictures.size() > 1 && pictures[1].picture.time <= time)
        pictures.pop_front();
}

void FilmReader::State::Take(std::optional<FilmSound> part) {
    hasSound = part.has_value();
    if (!part)
        return;
    const int frequency = facts->sound->frequency;
    const double begins = part->time + roundStart;
    // The first part of a round is placed by its own time. Later ones join the end of the last if
    // they are close: at 48000 a second, after an end at 96000, a part stated at 2.03 starts at
    // 96000 and not at 97440.
    const bool follows = part->time > 0 && !sound.empty() && std::abs(begins - soundUntil) < LargestRounding;
    const std::int64_t from = follows ? sound.back().End() : std::llround(begins * frequency);
    // What fills up the end of a round gives way to the next one.
    if (!sound.empty() && sound.back().End() > from)
        sound.back().samples.resize(static_cast<std::size_t>(std::max<std::int64_t>(from - sound.back().from, 0)) * 2);
    sound.push_back({from, std::move(part->samples)});
    soundUntil = static_cast<double>(sound.back().End()) / frequency;
    // The last part ends exactly at soundUntil, so the loop stops there at the latest and never
    // looks into an empty queue.
    while (static_cast<double>(sound.front().End()) / frequency < std::min(time, soundUntil))
        sound.pop_front();
}

// Gives what was read, with silence in the gaps.
class FilmReader::Sound final : public SoundStream {
public:
    Sound(std::shared_ptr<State> state, SoundShape shape, double from)
        : m_state(std::move(state)), m_shape(shape), m_start(std::llround(from * shape.frequency)), m_at(m_start) {}

    SoundShape Shape() const override { return m_shape; }
    void Seek(std::int64_t position) override { m_at = m_start + position; }

    // Counts in steps of both channels and may return fewer than asked. From 1000 with a count of
    // 500 and a single part from 1200 to 1400, it gives 200 steps of silence, then 200 of sound,
    // and the next call goes on at 1400.
    Samples Read(std::size_t count) override {
        Samples samples;
        std::lock_guard guard(m_state->lock);
        const std::int64_t end = m_at + static_cast<std::int64_t>(count);
        for (const TimedSamples& part : m_state->sound) {
            if (part.End() <= m_at || m_at >= end)
                continue;
            // A part that begins beyond the end is clamped to it, so only silence is added and its
            // samples wait for a later call.
            const std::int64_t from = std::clamp(part.from, m_at, end), to = std::min(part.End(), end);
            samples.insert(samples.end(), static_cast<std::size_t>(from - m_at) * 2, 0);
            if (to > from)
                samples.insert(samples.end(), part.samples.begin() + (from - part.from) * 2,
                               part.samples.begin() + (to - part.from) * 2);
            m_at = std::max(from, to);
        }
        // This moves the goal of WantsSound, so the thread has to be woken to look again.
        m_state->soundFetchedUntil = static_cast<double>(m_at) / m_shape.frequency;
        m_state->isNeeded.notify_one();
        return samples;
    }

private:
    std::shared_ptr<State> m_state;
    SoundShape m_shape;
    std::int64_t m_start, m_at;
};

namespace {

// Together, at the end of the program.
constexpr std::chrono::seconds LongestWait{1};

// Those that were told to end and may still hang in the network.
class EndingThreads {
public:
    ~EndingThreads() {
        const auto latest = std::chrono::steady_clock::now() + LongestWait;
        for (Ending& ending : m_threads) {
            // A look-up of a name can take half a minute and cannot be broken off. Behind it the thread ends by itself.
            if (ending.end.wait_until(latest) == std::future_status::ready)
                ending.thread.join();
            else
                ending.thread.detach();
        }
    }
    void Add(std::thread thread, std::future<void> end) {
        m_threads.push_back({std::move(thread), std::move(end)});
        // Each ended thread must be joined before it is erased, since destroying a joinable
        // std::thread terminates the program.
        std::erase_if(m_threads, [](Ending& one) {
            const bool hasEnded = one.end.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
            if (hasEnded)
                one.thread.join();
            return hasEnded;
        });
    }

private:
    struct Ending {
        std::thread thread;
        std::future<void> end;
    };
    std::vector<Ending> m_threads;
};

}

FilmReader::FilmReader(const std::string& source)
    : m_state(std::make_shared<State>()), m_isFast(!IsWebAddress(source)) {
    // The task holds its own copies of the state and the source and never touches the reader,
    // which may be gone long before the thread ends.
    std::packaged_task<void()> read([state = m_state, source] {
        try {
            Read(*state, source);
        } catch (...) {
            // An exception that leaves Read has released the lock on its way, so it can be taken
            // again here.
            std::lock_guard guard(state->lock);
            state->error = CurrentErrorText();
            state->hasNews.notify_all();
        }
    });
    m_end = read.get_future();
    m_thread = std::thread(std::move(read));
}

FilmReader::~FilmReader() {
    {
        // Set under the lock, or the thread could test its condition just before, fall asleep just
        // after and miss the wake-up.
        std::lock_guard guard(m_state->lock);
        m_state->isUnwanted = true;
    }
    m_state->isNeeded.notify_all();
    Service<EndingThreads>::Get().Add(std::move(m_thread), std::move(m_end));
}

void FilmReader::Read(State& state, const std::string& source) {
    FilmFile film(source, state.isUnwanted);
    std::optional<FilmPicture> first = film.NextPicture();
    if (!first)
        throw std::runtime_error("none of its pictures can be read");
    std::unique_lock guard(state.lock);
    // Must come before the first Take, which reads the frame rate.
    state.facts = film.Facts();
    state.hasSound = film.Facts().sound.has_value();
    state.Take(std::move(first));

    for (;;) {
        // Once true it stays true, even if the sound runs short later. A silent film is ready with
        // its first picture.
        state.isReady = state.isReady || !state.WantsSound();
        state.hasNews.notify_all();
        state.isNeeded.wait(guard, [&state] {
            return state.isUnwanted || state.WantsSound() || state.WantsPicture() ||
                   (state.IsRoundRead() && state.loops);
        });
        if (state.isUnwanted)
            return;
        // Sound goes first: pictures are read only while a second of sound lies ahead or none is
        // left.
        if (state.WantsSound()) {
            // The lock is open while the film decodes, so Look and the sound stream need not wait
            // for the disk or the network.
            guard.unlock();
            std::optional<FilmSound> part = film.NextSound();
            guard.lock();
            state.Take(std::move(part));
        } else if (state.WantsPicture()) {
            // While there is none to show, the next one will do, however late it is.
            const double from = state.pictures.empty() ? 0 : state.time - state.roundStart;
            guard.unlock();
            std::optional<FilmPicture> picture = film.NextPicture(from);
            guard.lock();
            state.Take(std::move(picture));
        } else {
            film.Rewind();
            std::optional<FilmPicture> picture = film.NextPicture();
            if (!picture)
                throw std::runtime_error("it cannot begin anew");
            // Round and start are moved on before Take, which stamps the picture with both. After
            // a film of 10 seconds, the first picture of the second round gets time 10.
            ++state.round;
            state.roundStart += film.Length();
            state.hasSound = film.Facts().sound.has_value();
            state.Take(std::move(picture));
        }
        state.roundLength = film.Length();
    }
}

FilmNews FilmReader::Look(double time, bool loops) {
    std::unique_lock guard(m_state->lock);
    State& state = *m_state;
    state.time = time;
    state.loops = loops;
    state.isNeeded.notify_one();
    // Only frames stepped by hand wait here, so that the same steps show the same pictures however
    // fast the disk is.
    if (m_isFast && !Frame::IsRunning())
        state.hasNews.wait(guard, [&state] { return state.IsKnown(); });

    FilmNews news{.error = state.error};
    if (!state.isReady)
        return news;
    news.facts = state.facts;
    // Of several due pictures the last one wins: at 0.10 with 0.04, 0.08 and 0.12 in the queue,
    // 0.08 is given and 0.12 stays.
    while (!state.pictures.empty() && state.pictures.front().picture.time <= time) {
        news.picture = std::move(state.pictures.front().picture);
        state.shownRound = state.pictures.front().round;
        state.pictures.pop_front();
    }
    news.round = state.shownRound;
    news.readyUntil = state.hasPictures ? state.picturesUntil : INFINITY;
    news.isOver = !loops && state.IsRoundRead() && time >= state.roundStart + state.roundLength;
    return news;
}

// Gives null for a silent film or before the facts are there. The stream keeps the state alive, so
// it may outlast the reader.
std::unique_ptr<SoundStream> FilmReader::OpenSound(double time) const {
    std::lock_guard guard(m_state->lock);
    if (!m_state->facts || !m_state->facts->sound)
        return nullptr;
    return std::make_unique<Sound>(m_state, *m_state->facts->sound, time);
}

}

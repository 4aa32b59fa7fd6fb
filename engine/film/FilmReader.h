#pragma once

#include <future>
#include <thread>

#include "engine/film/FilmFile.h"

namespace engine {

// What is known of a film by now.
struct FilmNews {
    // Why there is none.
    std::string error;
    // Once the first picture is there.
    std::optional<FilmFacts> facts;
    // The one to show now, when it is another than last time.
    std::optional<FilmPicture> picture;
    // How often the film has begun anew by then.
    int round = 0;
    // The pictures reach so far; beyond all times when no more are to come.
    double readyUntil = 0;
    bool isOver = false;
};

// Reads a film ahead on a thread of its own, since a disk or a server can take their time. All times run on through
// the rounds of a film that loops.
class FilmReader {
public:
    explicit FilmReader(const std::string& source);
    // Never waits for the thread.
    ~FilmReader();
    FilmReader(const FilmReader&) = delete;
    FilmReader& operator=(const FilmReader&) = delete;

    // How things stand at that time of the film. While frames are stepped by hand this waits until it is known, unless
    // the film comes over the network.
    FilmNews Look(double time, bool loops);
    // The sound from that time on.
    std::unique_ptr<SoundStream> OpenSound(double time) const;

private:
    struct State;
    class Sound;
    static void Read(State& state, const std::string& source);

    std::shared_ptr<State> m_state;
    std::thread m_thread;
    std::future<void> m_end;
    bool m_isFast;
};

}

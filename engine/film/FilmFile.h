#pragma once

#include <atomic>
#include <cmath>

#include "engine/audio/SoundStream.h"
#include "engine/graphics/Picture.h"

namespace engine {

struct FilmFacts {
    int width = 0, height = 0;
    // Pictures a second.
    double frameRate = 25;
    // None while nobody knows the end.
    std::optional<std::int64_t> frameCount;
    // None for a silent film.
    std::optional<SoundShape> sound;
};

struct FilmPicture {
    // Seconds since the start.
    double time = 0;
    std::int64_t frame = 0;
    Picture pixels;
};

struct FilmSound {
    double time = 0;
    Samples samples;
};

// An open film, read from the start on. For one thread, which may have to wait for the disk or the network.
class FilmFile {
public:
    // The path of a file, or a web address. Throws the reason when there is no film. Once `isUnwanted` turns true,
    // whatever waits gives up.
    FilmFile(const std::string& source, const std::atomic<bool>& isUnwanted);
    ~FilmFile();

    const FilmFacts& Facts() const { return m_facts; }
    // Both in order, and each none at the end. Pictures that are over before `from` are passed by, which saves time.
    std::optional<FilmPicture> NextPicture(double from = 0);
    std::optional<FilmSound> NextSound();
    // How long it was, once it has been read.
    double Length() const { return IsFilledUp(m_length) ? m_statedLength : m_length; }
    void Rewind();

private:
    struct Track;

    std::unique_ptr<Track> OpenTrack(int kind);
    bool ReadPacket();
    // The next one, which stays until the one after it is asked for.
    bool Decode(Track& track);
    double TimeOf(const Track& track) const;
    // Whether what ends there reaches a little beyond the film's end.
    bool IsFilledUp(double end) const;
    Picture Convert() const;

    struct Library;
    std::unique_ptr<Library> m_library;
    std::unique_ptr<Track> m_pictures, m_sound;
    FilmFacts m_facts;
    double m_length = 0, m_statedLength = INFINITY;
};

}

/*
 * Opens a film with FFmpeg and gives its pictures as RGBA and its sound as 16-bit stereo, each
 * with a time in seconds. Both tracks come from one container: NextPicture and NextSound call
 * Decode, which feeds its decoder from the track's queue, and ReadPacket sorts packets into both
 * queues. The constructor throws std::runtime_error when the film cannot be used; later on, the
 * end and a read error both show as an empty result. Rewind resets queues and decoders together,
 * since they must agree on the place in the file.
 */
#include "engine/film/FilmFile.h"

#include <cmath>
#include <deque>
#include <stdexcept>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

#include "engine/base/Address.h"

namespace engine {

namespace {

constexpr int LargestSide = 4096;
constexpr int DecodingThreads = 4;
// In seconds. Compressed sound is filled up beyond the end of a film, by less than this.
constexpr double LongestFilling = 0.25;

// For FFmpeg's functions that want the address of the pointer, to set it to null. Here that is
// only the local copy.
template <auto Free>
struct FreedBy {
    template <class T>
    void operator()(T* thing) const {
        Free(&thing);
    }
};
struct FreeScaler {
    void operator()(SwsContext* scaler) const { sws_freeContext(scaler); }
};
using PacketPtr = std::unique_ptr<AVPacket, FreedBy<av_packet_free>>;
using FramePtr = std::unique_ptr<AVFrame, FreedBy<av_frame_free>>;

// FFmpeg reports errors as negative numbers; zero and above pass.
void Check(int result) {
    if (result >= 0)
        return;
    char text[AV_ERROR_MAX_STRING_SIZE] = {};
    av_strerror(result, text, sizeof(text));
    throw std::runtime_error(text);
}

}

struct FilmFile::Library {
    std::unique_ptr<AVFormatContext, FreedBy<avformat_close_input>> file;
    std::unique_ptr<SwsContext, FreeScaler> scaler;
    std::unique_ptr<SwrContext, FreedBy<swr_free>> mixer;
};

struct FilmFile::Track {
    // Owned by the container in Library, so it is valid only while that is open.
    const AVStream* stream;
    std::unique_ptr<AVCodecContext, FreedBy<avcodec_free_context>> decoder;
    // Read while the other track's were looked for.
    std::deque<PacketPtr> waiting;
    // Used again for each decoded frame: what it holds must be converted before the next Decode.
    FramePtr frame{av_frame_alloc()};
    // Set when the decoder is told that no more packets come. It takes new ones only after
    // avcodec_flush_buffers, which Rewind calls.
    bool isFlushed = false;
    // When the next one begins if it does not say so itself.
    double next = 0;
};

FilmFile::FilmFile(const std::string& source, const std::atomic<bool>& isUnwanted)
    : m_library(std::make_unique<Library>()) {
    av_log_set_level(AV_LOG_QUIET);
    AVFormatContext* file = avformat_alloc_context();
    // FFmpeg asks this while it waits, and gives up once it is not zero. Later reads ask too, so
    // the flag must outlive this object.
    file->interrupt_callback = {[](void* flag) -> int { return *static_cast<const std::atomic<bool>*>(flag); },
                                const_cast<std::atomic<bool>*>(&isUnwanted)};
    const bool isAddress = IsWebAddress(source);
    AVDictionary* options = nullptr;
    // A playlist must not lead from the network to the player's files.
    av_dict_set(&options, "protocol_whitelist", isAddress ? "http,https,httpproxy,tcp,tls" : "file", 0);
    if (isAddress)
        av_dict_set(&options, "tls_verify", "1", 0);
    // The "file:" in front keeps a name with a colon in it from being read as a protocol.
    const int result = avformat_open_input(&file, (isAddress ? source : "file:" + source).c_str(), nullptr, &options);
    av_dict_free(&options);
    Check(result);
    // Taken over only now, because avformat_open_input frees the context itself when it fails.
    m_library->file.reset(file);
    Check(avformat_find_stream_info(file, nullptr));

    m_pictures = OpenTrack(AVMEDIA_TYPE_VIDEO);
    if (!m_pictures)
        throw std::runtime_error("there are no pictures in it");
    m_sound = OpenTrack(AVMEDIA_TYPE_AUDIO);

    const AVCodecContext& decoder = *m_pictures->decoder;
    // The size found here is the size of every picture given out; Convert scales each frame to it.
    if (decoder.width <= 0 || decoder.height <= 0 || std::max(decoder.width, decoder.height) > LargestSide)
        throw std::runtime_error("its pictures have no size that can be shown");
    m_facts.width = decoder.width;
    m_facts.height = decoder.height;
    const AVStream& stream = *m_pictures->stream;
    if (const AVRational rate = av_guess_frame_rate(file, const_cast<AVStream*>(&stream), nullptr); rate.num > 0)
        m_facts.frameRate = av_q2d(rate);
    if (file->duration > 0)
        m_statedLength = static_cast<double>(file->duration) / AV_TIME_BASE;
    // The container's own count goes first. Otherwise it is reckoned from the length: 10 seconds
    // at 25 pictures a second give 250.
    if (stream.nb_frames > 0)
        m_facts.frameCount = stream.nb_frames;
    else if (file->duration > 0)
        m_facts.frameCount = std::llround(m_statedLength * m_facts.frameRate);
    const int frequency = m_sound ? m_sound->decoder->sample_rate : 0;
    // Sound with an unusable frequency is dropped and the film goes on without it, while missing
    // pictures are an error.
    if (frequency > 0 && frequency <= SoundShape::HighestFrequency)
        m_facts.sound = {frequency, 2, {}};
    else
        m_sound = nullptr;
}

// Defined here because Library and Track must be complete types where they are deleted.
FilmFile::~FilmFile() = default;

// Null stands for a missing stream as well as for a decoder that does not open.
std::unique_ptr<FilmFile::Track> FilmFile::OpenTrack(int kind) {
    const AVCodec* codec = nullptr;
    AVFormatContext* const file = m_library->file.get();
    const int index = av_find_best_stream(file, static_cast<AVMediaType>(kind), -1, -1, &codec, 0);
    if (index < 0 || !codec)
        return nullptr;
    auto track = std::make_unique<Track>();
    track->stream = file->streams[index];
    track->decoder.reset(avcodec_alloc_context3(codec));
    track->decoder->thread_count = DecodingThreads;
    track->decoder->pkt_timebase = track->stream->time_base;
    const bool isOpen = avcodec_parameters_to_context(track->decoder.get(), track->stream->codecpar) >= 0 &&
                        avcodec_open2(track->decoder.get(), codec, nullptr) >= 0;
    return isOpen ? std::move(track) : nullptr;
}

// True means only that reading can go on: packets of other streams are dropped and still give
// true.
bool FilmFile::ReadPacket() {
    PacketPtr packet(av_packet_alloc());
    if (av_read_frame(m_library->file.get(), packet.get()) < 0)
        return false;
    for (Track* const track : {m_pictures.get(), m_sound.get()}) {
        if (track && track->stream->index == packet->stream_index) {
            track->waiting.push_back(std::move(packet));
            return true;
        }
    }
    return true;
}

bool FilmFile::Decode(Track& track) {
    for (;;) {
        // The decoder is asked before it is fed, since one packet may give several frames or none.
        const int result = avcodec_receive_frame(track.decoder.get(), track.frame.get());
        if (result >= 0)
            return true;
        if (result == AVERROR_EOF || track.isFlushed)
            return false;
        // Packets of the other track met here wait in its queue, in memory, until that track is
        // decoded.
        while (track.waiting.empty() && ReadPacket()) {
        }
        // Damaged parts are passed by. Without a packet the decoder gives what it still has.
        track.isFlushed = track.waiting.empty();
        const PacketPtr packet = track.isFlushed ? nullptr : std::move(track.waiting.front());
        if (!track.isFlushed)
            track.waiting.pop_front();
        avcodec_send_packet(track.decoder.get(), packet.get());
    }
}

// Counts from the start of the film. A stamp of 180000 at 1/90000 is 2 seconds; with a start time
// of 1400000 microseconds the result is 0.6. A frame without a stamp follows on the one before.
double FilmFile::TimeOf(const Track& track) const {
    const std::int64_t stamp = track.frame->best_effort_timestamp;
    if (stamp == AV_NOPTS_VALUE)
        return track.next;
    const std::int64_t start = m_library->file->start_time;
    const double before = start == AV_NOPTS_VALUE ? 0 : static_cast<double>(start) / AV_TIME_BASE;
    return std::max(static_cast<double>(stamp) * av_q2d(track.stream->time_base) - before, 0.0);
}

std::optional<FilmPicture> FilmFile::NextPicture(double from) {
    while (Decode(*m_pictures)) {
        const double time = TimeOf(*m_pictures);
        m_pictures->next = time + 1 / m_facts.frameRate;
        m_length = std::max(m_length, m_pictures->next);
        // Earlier pictures are decoded, as later ones may build on them, but not converted. At 25
        // a second and `from` 1.02, the picture at 0.96 ends at 1.00 and is skipped; the one at
        // 1.00 ends at 1.04 and is given with number 25.
        if (m_pictures->next > from)
            return FilmPicture{time, std::llround(time * m_facts.frameRate), Convert()};
    }
    return std::nullopt;
}

Picture FilmFile::Convert() const {
    const AVFrame& frame = *m_pictures->frame;
    Picture picture(m_facts.width, m_facts.height);
    auto& scaler = m_library->scaler;
    // The quick way does eight pixels at once and leaves out those at the end of a row.
    const int flags = picture.width % 8 == 0 ? SWS_BILINEAR : SWS_BILINEAR | SWS_ACCURATE_RND;
    // The call reuses the old scaler when nothing changed and frees it otherwise, so ownership is
    // released to it first.
    scaler.reset(sws_getCachedContext(scaler.release(), frame.width, frame.height,
                                      static_cast<AVPixelFormat>(frame.format), picture.width, picture.height,
                                      AV_PIX_FMT_RGBA, flags, nullptr, nullptr, nullptr));
    if (!scaler)
        return picture;
    // Where a film does not say what its colours mean, its size does.
    constexpr int firstLargeHeight = 720;
    const bool isLarge = frame.colorspace == AVCOL_SPC_UNSPECIFIED && frame.height >= firstLargeHeight;
    // With no colour space stated, 1080 rows are read as BT.709, while 480 rows get swscale's own
    // default.
    const int* const colours = sws_getCoefficients(isLarge ? static_cast<int>(AVCOL_SPC_BT709) : frame.colorspace);
    // One in the 16.16 fixed point that swscale uses for contrast and saturation.
    constexpr int unchanged = 1 << 16;
    sws_setColorspaceDetails(scaler.get(), colours, frame.color_range == AVCOL_RANGE_JPEG, colours, 1, 0, unchanged,
                             unchanged);
    // The lowest row comes first.
    const int row = picture.width * 4;
    // Writing starts at the last row in memory and steps backwards, which turns the picture over.
    // At a width of 640 the step is -2560 bytes.
    std::uint8_t* const to[] = {reinterpret_cast<std::uint8_t*>(&picture.At(0, picture.height - 1))};
    const int steps[] = {-row};
    sws_scale(scaler.get(), frame.data, frame.linesize, 0, frame.height, to, steps);
    return picture;
}

std::optional<FilmSound> FilmFile::NextSound() {
    if (!m_sound || !Decode(*m_sound))
        return std::nullopt;
    auto& mixer = m_library->mixer;
    if (!mixer)
        mixer.reset(swr_alloc());
    const FramePtr mixed(av_frame_alloc());
    // These three tell the mixer what to make; it allocates the samples itself.
    mixed->sample_rate = m_facts.sound->frequency;
    mixed->format = AV_SAMPLE_FMT_S16;
    mixed->ch_layout = AV_CHANNEL_LAYOUT_STEREO;
    // The sound may change its kind on the way.
    if (swr_convert_frame(mixer.get(), mixed.get(), m_sound->frame.get()) == AVERROR_INPUT_CHANGED &&
        swr_config_frame(mixer.get(), mixed.get(), m_sound->frame.get()) >= 0)
        swr_convert_frame(mixer.get(), mixed.get(), m_sound->frame.get());
    const auto* const samples = reinterpret_cast<const std::int16_t*>(mixed->data[0]);
    const int frequency = m_facts.sound->frequency;
    const double time = TimeOf(*m_sound);
    // A frame that cannot be converted becomes an empty piece instead of ending the sound.
    std::int64_t count = samples ? mixed->nb_samples : 0;
    // With a stated length of 10 seconds at 48000, a piece of 1024 samples at 9.99 would end at
    // about 10.011 and is cut to 480. A piece that begins after the stated end is cut to nothing.
    if (IsFilledUp(time + static_cast<double>(count) / frequency))
        count = std::clamp<std::int64_t>(std::llround((m_statedLength - time) * frequency), 0, count);
    // Left and right samples alternate, hence twice the count.
    FilmSound sound{time, Samples(samples, samples + count * 2)};
    m_sound->next = time + static_cast<double>(count) / frequency;
    m_length = std::max(m_length, m_sound->next);
    return sound;
}

// Sound that ends further beyond the stated length is kept whole.
bool FilmFile::IsFilledUp(double end) const {
    return end > m_statedLength && end < m_statedLength + LongestFilling;
}

void FilmFile::Rewind() {
    const std::int64_t start = m_library->file->start_time;
    // With -1 for the stream, the time is in AV_TIME_BASE units, as start_time is.
    av_seek_frame(m_library->file.get(), -1, start == AV_NOPTS_VALUE ? 0 : start, AVSEEK_FLAG_BACKWARD);
    for (Track* const track : {m_pictures.get(), m_sound.get()}) {
        if (!track)
            continue;
        avcodec_flush_buffers(track->decoder.get());
        // Packets read before the jump would otherwise be decoded ahead of the film's beginning.
        track->waiting.clear();
        track->isFlushed = false;
        track->next = 0;
    }
}

}

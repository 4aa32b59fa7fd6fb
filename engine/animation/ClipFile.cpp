/*
 * Turns a clip into bytes and back. Both functions go through the same order: mark, length and
 * frame rate, loop flag, curves, events, with a count before each list. A change to one therefore
 * needs the same change in the other.
 */
#include "engine/animation/ClipFile.h"

#include "engine/base/ByteFile.h"

namespace engine {

constexpr std::string_view Mark = "OMBCLIP1";

std::string EncodeClip(const AnimationClip& clip) {
    ByteWriter writer(Mark);
    writer.List(std::array{clip.Length(), clip.frameRate});
    writer.Number(clip.loops);
    writer.Number(clip.Curves().size());
    for (const AnimationCurve& curve : clip.Curves()) {
        for (const std::string* const text : {&curve.path, &curve.property, &curve.component})
            writer.Text(*text);
        writer.Number(static_cast<std::size_t>(curve.curve.WrapMode()));
        writer.Number(curve.curve.Keys().size());
        writer.List(curve.curve.Keys());
    }
    writer.Number(clip.events.size());
    for (const AnimationEvent& event : clip.events) {
        writer.List(std::array{event.time});
        writer.Text(event.function);
        writer.Text(event.text);
    }
    // A member is not moved on return by itself; without the move all bytes would be copied.
    return std::move(writer.bytes);
}

std::unique_ptr<AnimationClip> DecodeClip(std::string_view bytes) {
    ByteReader reader(bytes, Mark, "clip");
    auto clip = std::make_unique<AnimationClip>();
    const std::vector<float> measures = reader.List<float>(2);
    clip->SetLength(measures[0]);
    clip->frameRate = measures[1];
    clip->loops = reader.Number() != 0;
    for (std::uint32_t left = reader.Number(); left > 0; --left) {
        AnimationCurve curve;
        for (std::string* const text : {&curve.path, &curve.property, &curve.component})
            *text = reader.Text();
        // Numbers above 2 become 2 before the cast, so 7 is read as 2. This has its own statement
        // because the wrap lies before the keys, and the order in which arguments of a call are
        // evaluated is not fixed.
        const auto wrap = static_cast<Curve::Wrap>(std::min(reader.Number(), 2u));
        curve.curve = Curve(reader.List<Curve::Key>(reader.Number()), wrap);
        clip->SetCurve(std::move(curve));
    }
    for (std::uint32_t left = reader.Number(); left > 0; --left) {
        const float time = reader.List<float>(1)[0];
        std::string function = reader.Text();
        clip->events.push_back({time, std::move(function), reader.Text()});
    }
    return clip;
}

}

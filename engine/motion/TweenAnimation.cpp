/*
 * Turns a kind and its end value into motion on a component of the same object. The first Step
 * after ForgetStart calls Begin, which finds the channel, reads the start and works out the change
 * or the swings. Later steps reuse that stored motion, so they all count from the same start and
 * errors don't add up. Each step then writes start plus offset through the channel or, for a text,
 * sets the letters shown so far.
 */
#include "engine/motion/TweenAnimation.h"

#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/text/RichText.h"
#include "engine/ui/Text.h"

namespace engine {

namespace {

// The first letters. The marks of a rich text are none, and those that are still open there are closed.
std::string Beginning(std::string_view text, bool isRich, float part) {
    if (part >= 1)
        return std::string(text);
    std::vector<TextTag> tags;
    if (isRich)
        FindTags(text, tags);
    std::size_t letters = CountCharacters(text);
    for (const TextTag& tag : tags)
        letters -= CountCharacters(text.substr(tag.begin, tag.end - tag.begin));
    // For "<b>Hello</b>" the marks take 7 of 12 characters, which leaves 5 letters; a part of 0.5
    // rounds 2.5 up to 3 and shows "<b>Hel</b>".
    auto left = static_cast<std::size_t>(std::lround(Clamp01(part) * static_cast<float>(letters)));

    std::vector<std::string_view> open;
    std::size_t at = 0;
    for (auto tag = tags.begin(); left > 0; --left) {
        // Marks that stand before the next letter are passed whole and use up none of `left`. An
        // end mark right after the last shown letter isn't reached, so its tag is still open and
        // is closed below.
        for (; tag != tags.end() && tag->begin == at; ++tag) {
            at = tag->end;
            const std::string_view mark = text.substr(tag->begin + 1, tag->end - tag->begin - 2);
            // Only the tag's name is kept, up to "=" or a space, because that is all an end mark
            // repeats: "color=red" is closed by "</color>". A quad is never closed and so isn't
            // remembered.
            if (tag->isEnd)
                open.pop_back();
            else if (tag->kind != TagKind::Quad)
                open.push_back(mark.substr(0, mark.find_first_of("= ")));
        }
        NextCharacter(text, at);
    }
    std::string shown(text.substr(0, at));
    // From the back, so that the tag opened last is closed first.
    for (; !open.empty(); open.pop_back())
        shown.append("</").append(open.back()).append(">");
    return shown;
}

// The numbers that bring `from` to `to`, one angle at a time. Half a turn goes the way that the numbers say.
float ShorterTurn(float from, float to) {
    // A little over 180, so that rounding can't flip an exact half turn: 0 to 180 stays 180 and 0
    // to -180 stays -180. From 350 to 10, fmod leaves -340, which becomes 20.
    constexpr float HalfTurn = 180.01f;
    const float turn = std::fmod(to - from, 360.0f);
    return turn > HalfTurn ? turn - 360 : turn < -HalfTurn ? turn + 360 : turn;
}

bool IsOneOf(TweenKind kind, std::initializer_list<TweenKind> kinds) {
    return std::ranges::find(kinds, kind) != kinds.end();
}

}

void TweenAnimation::Fields(FieldList& fields) {
    TweenPlayer::Fields(fields);
    // The names stand in the order of TweenKind, one for each value, so a new kind needs its name
    // at the same place.
    fields.Add("kind", &TweenAnimation::kind,
               {"none",
                "move",
                "localMove",
                "rotate",
                "localRotate",
                "scale",
                "colour",
                "fade",
                "text",
                "punchPosition",
                "punchRotation",
                "punchScale",
                "shakePosition",
                "shakeRotation",
                "shakeScale",
                "cameraAspect",
                "cameraBackground",
                "cameraFieldOfView",
                "cameraOrthographicSize",
                "cameraPixelRect",
                "cameraRect",
                "size"});
    fields.Add("endVector", &TweenAnimation::endVector);
    fields.Add("endNumber", &TweenAnimation::endNumber);
    fields.Add("endColour", &TweenAnimation::endColour);
    fields.Add("endRect", &TweenAnimation::endRect);
    fields.Add("endText", &TweenAnimation::endText);
    fields.Add("endTarget", &TweenAnimation::endTarget);
    fields.Add("isRelative", &TweenAnimation::isRelative);
    fields.Add("swings", &TweenAnimation::swings);
}

Ref<Component> TweenAnimation::FindMoved() const {
    const MotionChannel* const channel = MotionChannel::Find(GetObject(), kind);
    return channel ? channel->find(GetObject()) : nullptr;
}

Vector4 TweenAnimation::End() const {
    using enum TweenKind;
    if (IsOneOf(kind, {Colour, CameraBackground}))
        return endColour;
    if (IsOneOf(kind, {Fade, CameraAspect, CameraFieldOfView, CameraOrthographicSize}))
        return {endNumber, 0, 0, 0};
    if (IsOneOf(kind, {CameraRect, CameraPixelRect}))
        return {endRect.x, endRect.y, endRect.width, endRect.height};
    // Begin asks for this once, so a target that moves during the motion isn't followed.
    return {kind == Move && endTarget ? endTarget->Position() : endVector, 0};
}

TweenAnimation::Motion TweenAnimation::Begin() const {
    using enum TweenKind;
    Motion motion;
    motion.channel = MotionChannel::Find(GetObject(), kind);
    // The empty motion is stored like any other: Step finds nothing to move and returns, and the
    // search isn't repeated until ForgetStart.
    if (!motion.channel)
        return motion;
    motion.moved = motion.channel->find(GetObject());
    motion.start = motion.channel->read(*motion.moved);
    const Vector4 end = End();
    const bool isPunch = IsOneOf(kind, {PunchPosition, PunchRotation, PunchScale});
    if (isPunch || IsOneOf(kind, {ShakePosition, ShakeRotation, ShakeScale})) {
        // At least one swing is made, since Step takes an empty list for a plain change. A punch
        // goes along the end vector and back against it in turn. A shake scales a random direction
        // by the end vector, axis by axis, so an axis with 0 there stays still.
        for (int i = 0; i < std::max(swings, 1); ++i)
            motion.swings.push_back(
                end * (isPunch ? Vector4(i % 2 == 0 ? 1 : -1) : Vector4(Normalized(Random::InsideUnitSphere()), 0)));
    } else if (isRelative) {
        // Tested before the turns, so a relative turn of 720 keeps both its rounds instead of
        // being shortened.
        motion.change = end;
    } else if (IsOneOf(kind, {Rotate, LocalRotate})) {
        for (int i = 0; i < 3; ++i)
            motion.change[i] = ShorterTurn(motion.start[i], end[i]);
    } else {
        motion.change = end - motion.start;
    }
    if (kind == TweenKind::Text) {
        motion.text = motion.moved.As<engine::Text>();
        motion.startText = motion.text->GetText();
    }
    return motion;
}

void TweenAnimation::Step(float part) {
    if (!m_motion)
        m_motion = Begin();
    const Motion& motion = *m_motion;
    if (!motion.moved)
        return;
    if (motion.text) {
        // At 0 the former text is put back, so a tween that returns to its beginning restores it.
        motion.text->SetText(part <= 0 ? motion.startText : Beginning(endText, motion.text->IsRich(), part));
        return;
    }
    // Not clamped here: a part below 0 or above 1 carries the value past its start or end.
    Vector4 offset = motion.change * part;
    if (!motion.swings.empty()) {
        // With 10 swings and a part of 0.25, swing is 2.5: the third vector at the top of its
        // sine, times 0.75. At a part of 1 the index would be 10, so it is held at 9, and the
        // offset is 0.
        const float swing = Clamp01(part) * static_cast<float>(motion.swings.size());
        const std::size_t last = motion.swings.size() - 1;
        offset = motion.swings[std::min(static_cast<std::size_t>(swing), last)] * std::sin(Repeat(swing, 1) * Pi) *
                 (1 - Clamp01(part));
    }
    motion.channel->write(*motion.moved, motion.start + offset);
}

}

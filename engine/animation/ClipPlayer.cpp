/*
 * Plays one named clip at a time on an object. Both forms of Play() end in Begin(), which sets the
 * clip, its name and the time and makes the pose look up its targets anew. Animate() then moves
 * the time on, writes the pose with full weight and reports the events that were passed. Stopping
 * only lets go of the clip, so the object keeps the last pose.
 */
#include "engine/animation/ClipPlayer.h"

namespace engine {

void ClipPlayer::NamedClip::Fields(FieldList& fields) {
    fields.Add("name", &NamedClip::name);
    fields.Add("clip", &NamedClip::clip);
    fields.Add("speed", &NamedClip::speed);
}

void ClipPlayer::Fields(FieldList& fields) {
    fields.Add("defaultClip", &ClipPlayer::defaultClip);
    fields.Add("playsOnCreation", &ClipPlayer::playsOnCreation);
    fields.Add("clips", &ClipPlayer::m_clips);
}

std::vector<ClipPlayer::NamedClip>::iterator ClipPlayer::Find(std::string_view name) {
    return std::ranges::find(m_clips, name, &NamedClip::name);
}

Ref<AnimationClip> ClipPlayer::FindClip(std::string_view name) const {
    const auto found = const_cast<ClipPlayer*>(this)->Find(name);
    return found == m_clips.end() ? nullptr : found->clip;
}

void ClipPlayer::AddClip(Ref<AnimationClip> clip, std::string_view name) {
    if (const auto known = Find(name); known != m_clips.end())
        known->clip = std::move(clip);
    else
        m_clips.push_back({std::string(name), std::move(clip)});
}

void ClipPlayer::RemoveClip(std::string_view name) {
    // Has to be asked before the entry goes. The player holds the clip itself and would otherwise
    // play on, at speed 1.
    if (IsPlaying(name))
        Stop();
    if (const auto known = Find(name); known != m_clips.end())
        m_clips.erase(known);
}

void ClipPlayer::SetSpeed(std::string_view name, float speed) {
    // A negative speed becomes 0, which holds the clip where it is.
    if (const auto known = Find(name); known != m_clips.end())
        known->speed = std::max(speed, 0.0f);
}

bool ClipPlayer::Play() {
    // Searched by clip, since the default may stand in the list under another name. That name is
    // what lets Animate() find its speed.
    const auto named = std::ranges::find(m_clips, defaultClip, &NamedClip::clip);
    if (!defaultClip)
        return !m_clips.empty() && Play(m_clips.front().name);
    return Begin(defaultClip, named == m_clips.end() ? defaultClip->Name() : named->name);
}

bool ClipPlayer::Play(std::string_view name) {
    return Begin(FindClip(name), name);
}

bool ClipPlayer::Begin(const Ref<AnimationClip>& clip, std::string_view name) {
    // Checked before anything changes: a start that fails leaves the current clip playing.
    if (!clip || !GetObject().IsActiveInScene())
        return false;
    m_playing = clip;
    m_playingName = name;
    m_seconds = 0;
    m_hasBegun = true;
    m_pose.Forget();
    return true;
}

void ClipPlayer::Enabled() {
    Animated::Enabled();
    // A clip begun by hand before this sets the mark too and is not replaced by the default.
    if (playsOnCreation && !std::exchange(m_hasBegun, true))
        Play();
}

void ClipPlayer::Disabled() {
    Animated::Disabled();
    // An object that comes back begins anew; the component alone goes on where it was.
    if (GetObject().IsActiveInScene())
        return;
    Stop();
    m_hasBegun = false;
}

void ClipPlayer::Animate(float seconds) {
    if (!m_playing)
        return;
    // A reference of its own keeps the clip alive for this step, even if m_playing is cleared on
    // the way.
    const Ref<AnimationClip> clip = m_playing;
    const auto named = Find(m_playingName);
    const double before = m_seconds;
    // The speed is looked up each time, so a change acts on a running clip: 0.1 seconds at speed 2
    // move it by 0.2.
    m_seconds += seconds * (named == m_clips.end() ? 1 : named->speed);
    std::vector<AnimationEvent> passed;
    clip->CollectEvents(before, m_seconds, passed);
    m_pose.Add(GetObject(), *clip, clip->PointAt(m_seconds), 1);
    m_pose.Write(GetObject());
    if (!clip->loops && m_seconds >= clip->Length())
        Stop();
    // Comes last, after Stop(), so that a clip begun in answer to an event is not ended by this
    // step.
    Tell(GetObject(), passed);
}

}

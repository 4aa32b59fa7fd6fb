#pragma once

#include "engine/animation/Animated.h"

namespace engine {

// Plays clips by name, one at a time, without states.
class ClipPlayer final : public Animated {
public:
    struct NamedClip {
        std::string name;
        Ref<AnimationClip> clip;
        float speed = 1;

        static void Fields(FieldList& fields);
    };

    // What Play() plays, and what it begins with when it is first enabled.
    Ref<AnimationClip> defaultClip;
    bool playsOnCreation = true;

    const std::vector<NamedClip>& Clips() const { return m_clips; }
    Ref<AnimationClip> FindClip(std::string_view name) const;
    // Takes the place of the one that has the name.
    void AddClip(Ref<AnimationClip> clip, std::string_view name);
    // Ends it when it plays.
    void RemoveClip(std::string_view name);
    void SetSpeed(std::string_view name, float speed);

    // From the start. False when there is no such clip or the object is inactive. The default clip need not have a
    // name.
    bool Play();
    bool Play(std::string_view name);
    void Stop() { m_playing = nullptr; }
    // False as soon as a clip that does not loop has ended. What it moved stays where it is.
    bool IsPlaying() const { return m_playing != nullptr; }
    bool IsPlaying(std::string_view name) const { return IsPlaying() && m_playingName == name; }
    // False once it has been at its end, also while it goes on from the start.
    bool IsInFirstRound() const { return IsPlaying() && m_seconds < m_playing->Length(); }

    void Enabled() override;
    void Disabled() override;
    static void Fields(FieldList& fields);

protected:
    void Animate(float seconds) override;

private:
    std::vector<NamedClip>::iterator Find(std::string_view name);
    bool Begin(const Ref<AnimationClip>& clip, std::string_view name);

    std::vector<NamedClip> m_clips;
    Ref<AnimationClip> m_playing;
    std::string m_playingName;
    double m_seconds = 0;
    bool m_hasBegun = false;
    Pose m_pose;
};

}

#pragma once

#include "engine/object/Fields.h"

namespace engine {

// One number of something at or below the animated object, over time.
struct AnimationCurve {
    // From the animated object, "spine/head"; empty for that object itself.
    std::string path;
    // What moves: "localPosition.x", "localRotation.w", "localEulerAngles.z", "localScale.y", or a described field of
    // `component`, "alpha" and "colour.a".
    std::string property;
    Curve curve;
    // The full name of its type; empty for the object's place.
    std::string component;

    static void Fields(FieldList& fields);
};

// Calls an operation of the animated object's components when its time is passed. Those that have none of this name
// stay silent, since models share clips.
struct AnimationEvent {
    float time = 0;
    std::string function;
    std::string text;

    static void Fields(FieldList& fields);
};

// A motion that any number of players can show. Its curves are complete before the first of them plays it; events can
// come later and hold for all.
class AnimationClip final : public Asset {
public:
    float frameRate = 30;
    bool loops = false;
    std::vector<AnimationEvent> events;

    // In seconds: that of the longest curve unless it was set.
    float Length() const;
    void SetLength(float seconds) { m_length = seconds; }

    const std::vector<AnimationCurve>& Curves() const { return m_curves; }
    // Replaces the one for the same property.
    void SetCurve(AnimationCurve curve);
    // Brings neighbouring rotation keys to one hemisphere, so that nothing turns the long way round, and lays smooth
    // curves through them. For clips whose keys were recorded.
    void JoinRotations();

    // The point of the clip that is shown so many seconds after the start.
    float PointAt(double seconds) const;
    // Adds what happens after `from` seconds since the start, until `to`, in order. A looping clip begins again.
    void CollectEvents(double from, double to, std::vector<AnimationEvent>& passed) const;

    // All share one.
    std::unique_ptr<Asset> MakeCopy() const override { return nullptr; }
    static void Fields(FieldList& fields);

private:
    // One that is over at once would go round for ever within a frame.
    bool Repeats() const;

    float m_length = 0;
    std::vector<AnimationCurve> m_curves;
};

}

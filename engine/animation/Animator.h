#pragma once

#include "engine/animation/Animated.h"
#include "engine/animation/AnimatorController.h"
#include "engine/render/Renderer.h"

namespace engine {

// The numbers are fixed: content and configuration store them.
enum class AnimatorCulling {
    Always,
    // What it does for long doesn't move it while nobody sees it, though its time goes on.
    StandUnseen,
    // Its time stops, too.
    StopUnseen,
};

struct AnimatorStateInfo {
    std::int32_t nameHash = 0;
    // Of its clip, in seconds.
    float length = 0;
    bool loops = false;
    // 1 after the first round; it goes on growing, also where a clip that does not loop has ended.
    float normalizedTime = 0;
};

// Plays the states of a controller on its object and what lies below. States are called by their hash, see
// AnimatorController::Hash. What a play call changes can be read at once; the object moves in the animation phase.
//
// It goes on where it was when only the component was off, and begins anew when the object was inactive.
class Animator final : public Animated {
public:
    AnimatorCulling culling = AnimatorCulling::Always;
    // Whether clips may move the object itself, and not only what lies below.
    bool movesRoot = true;

    const Ref<AnimatorController>& Controller() const { return m_controller; }
    // Begins with its first state.
    void SetController(Ref<AnimatorController> controller);
    float Speed() const { return m_speed; }
    void SetSpeed(float speed) { m_speed = std::max(speed, 0.0f); }

    bool HasState(std::int32_t hash) const { return m_controller && m_controller->FindState(hash).has_value(); }
    // Each of these is false, and changes nothing, when there is no such state.
    bool Play(std::int32_t hash, float normalizedTime = 0);
    bool PlayFromSecond(std::int32_t hash, float seconds);
    // Over a part of the running state's length.
    bool CrossFade(std::int32_t hash, float normalizedLength, float normalizedTime = 0);
    bool CrossFadeInSeconds(std::int32_t hash, float seconds, float normalizedTime = 0);
    // Stands still until the next of these calls.
    void Stop() { m_isStopped = true; }
    // Moves the object now, as if so much time had passed.
    void Evaluate(float seconds = 0);

    bool IsInTransition() const { return m_running.size() > 1; }
    // In a transition the one that it leaves, and the one that it goes to; else the next one is empty.
    AnimatorStateInfo CurrentState() const;
    AnimatorStateInfo NextState() const;

    float Number(std::string_view parameter) const;
    void SetNumber(std::string_view parameter, float value);
    // Stays until a transition takes it.
    void SetTrigger(std::string_view parameter) { m_triggers.emplace(parameter); }
    void ResetTrigger(std::string_view parameter);

    // Looks the moved objects up again, after some below were added or replaced.
    void Rebind();

    void Created() override;
    void Disabled() override;
    static void Fields(FieldList& fields);

protected:
    void Animate(float seconds) override;

private:
    struct Running {
        std::size_t state = 0;
        double normalizedTime = 0;
        // How far it has taken over from those before it.
        float share = 1;
        float fadeSeconds = 0;
    };

    bool Begin(std::int32_t hash, float normalizedTime, float fadeSeconds);
    void BeginAnew();
    Ref<AnimationClip> ClipOf(const Running& running) const;
    // A state without a length counts its rounds in seconds.
    double RoundOf(const Running& running) const;
    AnimatorStateInfo InfoOf(const Running& running) const;
    void Advance(float seconds, std::vector<AnimationEvent>& passed);
    void FollowTransitions();
    bool Holds(const AnimatorTransition& transition) const;
    bool HasSettled() const;
    void WritePose();
    bool IsSeen();

    Ref<AnimatorController> m_controller;
    float m_speed = 1;
    bool m_isStopped = false;
    // The last one is the newest; those before it fade away.
    std::vector<Running> m_running;
    std::map<std::string, float, std::less<>> m_numbers;
    std::set<std::string, std::less<>> m_triggers;
    Pose m_pose;
    std::vector<Ref<Renderer>> m_renderers;
    // Until what has begun repeats itself or has ended, it is shown even unseen: the next look may fall on it.
    bool m_isNew = true;
};

}

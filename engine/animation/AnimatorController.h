#pragma once

#include "engine/animation/AnimationClip.h"

namespace engine {

struct AnimatorState {
    std::string name;
    Ref<AnimationClip> clip;
    // What overrides call its clip: by default the clip's name, and without a clip that of the state.
    std::string placeholder;

    const std::string& Placeholder() const;
    static void Fields(FieldList& fields);
};

struct AnimatorCondition {
    enum class Kind { Above, Below, Trigger };

    std::string parameter;
    Kind kind = Kind::Trigger;
    float value = 0;

    static void Fields(FieldList& fields);
};

// Begins once all its conditions hold.
struct AnimatorTransition {
    // Empty: from every state but `to`; with a trigger from that one, too.
    std::string from, to;
    std::vector<AnimatorCondition> conditions;
    // The part of the state that has to be over, 1 for all of it; below 0 it does not wait.
    float exitTime = -1;
    float seconds = 0.1f;

    static void Fields(FieldList& fields);
};

// The states of an animator and the ways between them. The first state is that in which it begins.
class AnimatorController : public Asset {
public:
    std::vector<AnimatorState> states;
    std::vector<AnimatorTransition> transitions;

    // States are called by this number of their name.
    static std::int32_t Hash(std::string_view stateName);

    // Itself, or what stands below all overrides.
    virtual const AnimatorController& Base() const { return *this; }
    virtual Ref<AnimationClip> ClipOf(const AnimatorState& state) const { return state.clip; }
    // All that its states play, each once.
    std::vector<Ref<AnimationClip>> Clips() const;
    // By hash; none when there is no such state.
    std::optional<std::size_t> FindState(std::int32_t hash) const;

    static void Fields(FieldList& fields);
};

// Another controller with other clips. A state that runs goes on with its new clip from the same part.
class AnimatorOverride final : public AnimatorController {
public:
    explicit AnimatorOverride(Ref<AnimatorController> controller) : m_controller(std::move(controller)) {}

    // None gives the placeholder its own clip back.
    void Set(std::string_view placeholder, Ref<AnimationClip> clip);

    const AnimatorController& Base() const override;
    Ref<AnimationClip> ClipOf(const AnimatorState& state) const override;
    void VisitAssets(const AssetVisitor& visit) const override;
    std::unique_ptr<Asset> MakeCopy() const override { return std::make_unique<AnimatorOverride>(*this); }

private:
    Ref<AnimatorController> m_controller;
    std::map<std::string, Ref<AnimationClip>, std::less<>> m_clips;
};

}
